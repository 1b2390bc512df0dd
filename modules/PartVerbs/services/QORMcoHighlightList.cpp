#include "PartVerbs/services/QORMcoHighlightList.h"

#include "PartVerbs/services/highlighted_set.h"

// The change is told once for all objects, as each time everything is drawn anew.
int QORMcoHighlightList::Set(const QORListValQORBaseUnknown_var& objects) {
  Clear();
  held = objects;
  if (QORHSO* highlighted = QORMcoHighlightedSet()) {
    for (const QORBaseUnknown_var& object : held) highlighted->AddElement(object, 0);
    highlighted->DispatchChange();
  }
  return held.Size();
}

void QORMcoHighlightList::Clear() {
  if (!held.Size()) return;
  if (QORHSO* highlighted = QORMcoHighlightedSet()) {
    for (int i = held.Size(); i >= 1; --i) highlighted->RemoveElement(held[i], 0);
    highlighted->DispatchChange();
  }
  held.RemoveAll();
}
