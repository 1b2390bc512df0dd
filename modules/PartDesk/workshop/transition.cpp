// The way between products and parts: whoever goes to the other workshop works in what is selected there, or in what is
// around it.
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/workshop/QORMmuWorkshopServices.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/QORExtIWorkbenchTransition.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIPathAccess.h"
#include "features/QORIProperty.h"
#include "products/QORIProduct.h"
#include "products/services.h"

// Makes an object the one worked in, in its own workshop.
class QORPrtCmdTransition : public QORCommand {
 public:
  explicit QORPrtCmdTransition(const QORPathElement& path)
      : QORCommand(nullptr, "QORPrtCmdTransition", QORCommandExclusive), path(path) {}

  int Activate(QORCommand*, QORNotification*) override {
    RequestDelayedDestruction();
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    if (!editor) return 0;
    editor->SetActivePath(path);
    // The user may have gone to another workshop without leaving the object.
    QORIUIActivate_var active = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
    if (active) QORApplicationFrame::GetFrame()->SetCurrentWorkshop(active->GetWorkshop());
    return 0;
  }

 private:
  QORPathElement path;
};

class QORPrtTransition : public QORExtIWorkbenchTransition {
  QOR_CLASS(QORPrtTransition, QORExtIWorkbenchTransition)

  QORPrtTransition() { documentType = "Part"; }

  int DoTransition(const QORString& fromWorkshop, const QORString& fromWorkbench, const QORString& toWorkshop,
                   const QORString& toWorkbench) override;
};
QOR_REGISTER(QORPrtTransition, DataExtension, "RidadudovaZavuzazUI", "PrtWks_trans")
QOR_ANSWERS(QORPrtTransition, QORIWorkbenchTransition)

static bool GoTo(const QORPathElement_var& path) {
  if (!path) return false;
  new QORPrtCmdTransition(*path.operator->());  // it starts by itself
  return true;
}

static QORPathElement_var UpTo(const char* interfaceName, const QORPathElement& path) {
  return qor::Take(path.GetSubPath(interfaceName));
}

// In place of a product that stands for a part document already, nothing can be added.
static QORPathElement_var AddPartBelow(const QORPathElement& selected) {
  QORIProduct_var product = QORBaseUnknown_var(selected.GetLeafElement());
  QORIProperty_var properties = product;
  if (!product || (properties && properties->is_property_defined("FromQORPart"))) return nullptr;
  QORIProduct_var added = PrdAddNewPart(PrdFindAssemblyFor(nullptr, product));
  QORIPathAccess_var place = added;
  if (!place) return nullptr;
  QORPathElement_var path = qor::Take(place->GetPathElement());
  if (QORILinkableObject_var part = added->ContentOf(0)) path->AddChildElement(part);
  return path;
}

int QORPrtTransition::DoTransition(const QORString& fromWorkshop, const QORString& fromWorkbench,
                                   const QORString& toWorkshop, const QORString& toWorkbench) {
  auto leaveToFrame = [&] {
    return QORExtIWorkbenchTransition::DoTransition(fromWorkshop, fromWorkbench, toWorkshop, toWorkbench);
  };
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return leaveToFrame();
  if (toWorkshop == "PrtWks" && !(fromWorkbench == toWorkbench)) {
    QORMmuWorkshopServices services(editor);
    services.StorePreviousWorkbench(fromWorkbench);
    services.StoreAssociatedWorkbench(toWorkbench);
  }
  if (toWorkshop == "PRDWorkshop")
    return GoTo(UpTo(QORIProduct::ClassName(), editor->GetUIActiveObject())) ? 1 : leaveToFrame();
  const bool isFromPart = fromWorkshop == toWorkshop && qor::FindSelectedElsewhere();
  if ((fromWorkshop == "PRDWorkshop" || isFromPart) && editor->GetCSO()->GetSize() == 1)
    if (auto* selected = dynamic_cast<QORPathElement*>((*editor->GetCSO())[1]->GetImpl()))
      if (GoTo(UpTo(QORIPrtPart::ClassName(), *selected)) || GoTo(AddPartBelow(*selected))) return 1;
  return leaveToFrame();
}
