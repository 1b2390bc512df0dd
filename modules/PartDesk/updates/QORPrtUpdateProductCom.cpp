// The update of the product that people work in. What fails in a part is told as in that part's own window. One panel
// lists the imports of all parts that cannot follow.
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartKernel/constraints/feature/holding_nothing.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "products/services.h"
#include "products/updates.h"
#include "system/catalogs.h"
#include "system/errors.h"

namespace {
class UpdateInWindow : public products::ProductUpdate {
 public:
  explicit UpdateInWindow(const QORIProduct_var& product) : product(product) {
    QORError* error = qor::Guard([&] {
      QORMMUILinkStatusPanel::Together together;
      Run(product);
    });
    failures.Restore();
    QORMMUILinkStatusPanel::ShowFailuresOf(parts);
    if (error) qor::Raise(error);
  }

 private:
  void UpdatePart(const QORISpecObject_var& part) override {
    UpdateFeature(part);
    parts.AppendOnce(part);
    failures.Note({part});
  }

  void NoteUpdated(const QORISpecObject_var& assembly) override { LogUpdate(assembly, QORBaseUnknown_var(product)); }

  const QORIProduct_var product;
  Features parts;  // that were updated
  LinkFailures failures;
};

// Constraints whose face or component is gone wait for people, not for an update.
void TellHoldingNothing(const QORIProduct_var& product) {
  QORListValQORBaseUnknown_var broken;
  for (const QORIProduct_var assembly : PrdListForUpdate(product))  // parts tell of their own
    for (const QORICst_var constraint : assembly ? QORIBloc_var(assembly)->ListCsts() : QORListValQORBaseUnknown_var())
      if (constraint && qor::HoldsNothing(constraint)) broken.Append(constraint);
  const QORUnicodeString names = qor::NameConstraints(broken, QORFrmEditor::GetCurrentEditor()->GetDocument());
  if (!names.IsEmpty())
    qor::TellTogether([names] { return QORMsgCatalog::BuildMessage("PartVerbs", "Delete.HoldingNothing", &names, 1); });
}
}  // namespace

class QORPrtUpdateProductCom : public QORCommand {
 public:
  QORPrtUpdateProductCom() : QORCommand(nullptr, "QORPrtUpdateProductCom") {
    RequestDelayedDestruction();
    const QORIProduct_var active = QORAsmGetUIActivePrd();
    UpdateInWindow{active};
    TellHoldingNothing(active);
  }
};
QOR_COMMAND(QORPrtUpdateProductCom)
