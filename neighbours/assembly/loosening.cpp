// Asks people before a drop takes a component away from what belongs to it.
#include "PartKernel/interfaces/QORICst.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/boxes.h"
#include "commands/history/turn.h"
#include "features/documents/QORDocument.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/left_behind.h"
#include "neighbours/assembly/losses.h"
#include "neighbours/kinematics/QORISiJoint.h"
#include "panels/main_window.h"
#include "products/services.h"
#include "products/successors.h"
#include "system/at_load.h"
#include "system/catalogs.h"

using products::Feature;

// Hyperlinks follow a component as far as their own product shows it, and what is drawn on others as far as an assembly
// has both.
static QORListValQORBaseUnknown_var ListLeftBehind(const QORIProduct_var& component, const QORIProduct_var& holder) {
  QORListValQORBaseUnknown_var left;
  for (const auto& link : qor::LinksTo(QORISpecObject_var(QORAsmGetBlocOfProd(component)), "QORIVMKURLLink"))
    if (!PrdTestCycle(VMKGiveDocRootProduct(QORDocument::Of(link->GetOwner())), holder, 1))
      left.AppendOnce(link->GetOwner());
  for (Feature* way : products::ListWaysLost(*products::RecordOf(component), *products::RecordOf(holder)))
    left.Append(neighbours::ListBehind(*way));
  return left;
}

// A component that is dragged into another product is a copy there. Who cuts or deletes it expects that it leaves
// others; who moves it is asked, and loses nothing by dropping it where it is.
static bool AgreesToLoosen(const QORListValQORBaseUnknown_var& selected, const QORPathElement* destination) {
  QORListValQORBaseUnknown_var holding;
  const QORIProduct_var target = destination ? qor::Take(destination->Search(QORIProduct::ClassId())) : nullptr;
  for (const QORBaseUnknown_var& one : selected) {
    auto* path = dynamic_cast<QORPathElement*>(one->GetImpl());
    QORIProduct_var product = path ? QORBaseUnknown_var(path->GetLeafElement()) : one;
    QORIProduct_var holder = product ? PrdFindAssemblyFor(product, target) : nullptr;
    if (!holder) continue;
    QORIProduct_var father = product->FatherOf();
    if (father && father->ReferenceOf() == holder->ReferenceOf()) {  // also where that is shown once more
      qor::TellUser(QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Already"));
      return false;
    }
    for (const char* kind : {QORICst::ClassName(), QORISiJoint::ClassName()})
      holding.Append(neighbours::ListLeadingTo(QORAsmGetBlocOfProd(product), kind));
    holding.Append(ListLeftBehind(product, holder));
  }
  holding.RemoveDuplicates();  // one constraint can join two that move
  const QORUnicodeString names = neighbours::ListNames(holding);
  return names.IsEmpty() ||
         qor::ShowBox("MoveQuestion", QORDlgNotify::Question | QORDlgNotify::YesNo,
                      QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Question", &names, 1),
                      QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Title")) == QORDlgNotify::Agreed;
}

QOR_AT_LOAD { QORCCP_Actor::AddCutCheck(AgreesToLoosen); };
