#include "PartVerbs/services/QORMcoHighlight.h"

#include <utility>

#include "PartVerbs/services/highlighted_set.h"

void QORMcoHighlight::Set(QORBaseUnknown* object) {
  Clear();
  if (!object) return;
  object->AddRef();
  held = object;
  if (QORHSO* highlighted = QORMcoHighlightedSet()) highlighted->AddElement(object);
}

int QORMcoHighlight::Clear() {
  if (!held) return 0;
  if (QORHSO* highlighted = QORMcoHighlightedSet()) highlighted->RemoveElement(held);
  return int(std::exchange(held, nullptr)->Release());
}
