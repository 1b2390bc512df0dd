#include "PartVerbs/services/QORMcoHighlightList.h"

#include <utility>

#include "commands/frame/QORFrmEditor.h"

// The change is told once for all objects, as each time everything is drawn anew.
static void ChangeHighlighted(const QORListValQORBaseUnknown_var& objects,
                              int (QORSO::*change)(QORBaseUnknown*, int notify)) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  for (const QORBaseUnknown_var& object : objects) (editor->GetHSO()->*change)(object, 0);
  editor->GetHSO()->DispatchChange();
}

int QORMcoHighlightList::Set(const QORListValQORBaseUnknown_var& objects) {
  Clear();
  held = objects;
  ChangeHighlighted(held, &QORSO::AddElement);
  return held.Size();
}

void QORMcoHighlightList::Clear() {
  if (held.Size()) ChangeHighlighted(std::exchange(held, {}), &QORSO::RemoveElement);
}
