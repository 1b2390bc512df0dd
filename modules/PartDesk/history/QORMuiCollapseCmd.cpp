// Closes nodes of the specification tree: that of the object which the user works in, or those of its children.
#include <memory>

#include "PartDesk/services/QORMMUIServices.h"
#include "commands/workshops/factory.h"
#include "tree/QORINavigNodeCtrl.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNavigBox.h"

class QORMuiCollapseCmd : public QORCommand {
 public:
  explicit QORMuiCollapseCmd(QORString* argument)
      : QORCommand(nullptr, "QORMuiCollapseCmd", QORCommandExclusive), level(argument ? *argument : QORString()) {}

  int Activate(QORCommand*, QORNotification*) override;

 private:
  QORListValQORBaseUnknown_var ListObjects() const;

  QORString level;
};
QOR_COMMAND(QORMuiCollapseCmd, QORString*)

QORListValQORBaseUnknown_var QORMuiCollapseCmd::ListObjects() const {
  QORBaseUnknown_var active = QORMMUIServices::UIActiveObject();
  if (level == "Level1" && active) return {active};
  QORINavigateObject_var father = level == "Level2" ? active : QORBaseUnknown_var();
  std::unique_ptr<QORListValQORBaseUnknown_var> children(father ? father->GetChildren() : nullptr);
  return children ? *children : QORListValQORBaseUnknown_var();
}

int QORMuiCollapseCmd::Activate(QORCommand*, QORNotification*) {
  RequestDelayedDestruction();
  QORNavigBox* tree = QORNavigBox::GetCurrentNavigBox();
  if (!tree) return 0;
  for (auto& object : ListObjects())
    for (QORINavigNodeCtrl_var node : tree->GetController()->GetAssociatedElements(object)) {
      if (!node) continue;
      node->Undereference();
      node->SetClosed(1);
    }
  tree->GetContainer()->Refresh();
  return 0;
}
