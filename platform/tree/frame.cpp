// What the application frame needs of trees, entered when this library is loaded.
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/workshops/factory.h"
#include "system/at_load.h"
#include "tree/QORNavigBox.h"

namespace {
QORNavigBox* MakeTree(QORFrmWindow* window) {
  QORDialog* frame = window->GetViewerFrame();
  auto* box = new QORNavigBox(frame, "tree");
  if (!frame) box->SetFather(window);
  if (auto* shows = dynamic_cast<QORFrmGraphAnd3DWindow*>(window))
    box->GetContainer()->AddRoot(shows->GetShownObject());
  if (QORFrmEditor* editor = window->GetEditor()) {
    box->FollowSelection(editor->GetCSO());
    box->FollowWork(editor);
  }
  return box;
}

QOR_AT_LOAD { QORFrmWindow::GetMakers().tree = MakeTree; };
}  // namespace

QORNavigBox* QORNavigBox::GetCurrentNavigBox() {
  auto* layout = QORFrmLayout::GetCurrentLayout();
  auto* window = layout ? layout->GetCurrentWindow() : nullptr;
  return window ? window->GetNavigBox() : nullptr;
}

// Brings what is highlighted into the middle of the tree, or the object worked in when nothing is.
class QORCenterGraphCommand : public QORCommand {
 public:
  QORCenterGraphCommand() : QORCommand(nullptr, "QORCenterGraphCommand") {
    RequestDelayedDestruction();
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    QORNavigBox* tree = QORNavigBox::GetCurrentNavigBox();
    if (!editor || !tree) return;
    QORPathElement path = editor->GetUIActiveObject();
    if (editor->GetHSO()->GetSize())
      if (auto* first = dynamic_cast<QORPathElement*>((*editor->GetHSO())[1]->GetImpl())) path = *first;
    tree->Center(path);
  }
};
QOR_COMMAND(QORCenterGraphCommand)
