#include "PartVerbs/services/QORMcoHighlight.h"

#include <utility>

#include "commands/frame/QORFrmEditor.h"

static QORHSO* HighlightedSet() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetHSO() : nullptr;
}

void QORMcoHighlight::Set(QORBaseUnknown* object) {
  Clear();
  if (!object) return;
  object->AddRef();
  held = object;
  if (QORHSO* highlighted = HighlightedSet()) highlighted->AddElement(object);
}

int QORMcoHighlight::Clear() {
  if (!held) return 0;
  if (QORHSO* highlighted = HighlightedSet()) highlighted->RemoveElement(held);
  return int(std::exchange(held, nullptr)->Release());
}
