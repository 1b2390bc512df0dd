// Shows the library of materials beside the part, and ends at once: the dialog lives on.
#include "FinishView/dialogs/QORMatLibraryDialog.h"
#include "commands/workshops/factory.h"

class QORMatApplyMaterialCmd : public QORCommand {
 public:
  QORMatApplyMaterialCmd() : QORCommand(nullptr, "QORMatApplyMaterialCmd", QORCommandShared) {}

  int Activate(QORCommand*, QORNotification*) override {
    if (auto* dialog = QORMatLibraryDialog::GetDialog()) dialog->SetVisibility(QORDialog::Shown);
    RequestDelayedDestruction();
    return 0;
  }

  int Cancel(QORCommand*, QORNotification*) override {
    RequestDelayedDestruction();
    return 0;
  }
};
QOR_COMMAND(QORMatApplyMaterialCmd)
