#pragma once
// While it lives, the user can neither undo nor redo in the document that was being edited when it was made.
#include "commands/frame/QORFrmEditor.h"

namespace markers {
class NoUndo {
 public:
  NoUndo() { Allow(0); }

  NoUndo(const NoUndo&) = delete;

  ~NoUndo() { Allow(1); }

 private:
  void Allow(int on) {
    if (editor) editor->GetNoEngine()->SetAvailable(on);
  }

  QORFrmEditor_var editor{QORFrmEditor::GetCurrentEditor()};
};
}  // namespace markers
