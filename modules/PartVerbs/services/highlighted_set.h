#pragma once
#include "commands/frame/QORFrmEditor.h"

// What is highlighted in the current editor; null without one.
inline QORHSO* QORMcoHighlightedSet() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetHSO() : nullptr;
}
