#pragma once
// Chooses what the compass moves when something is picked.
#include "system/component.h"

class QORPathElement;

class QORISelectMoveSelector : public QORBaseUnknown {
  QOR_INTERFACE(QORISelectMoveSelector, QORBaseUnknown, "30807826-e0c2-4e8d-a7a9-fa1839ce1bad", "ApplicationFrame")
  virtual int SelectMove(QORPathElement* picked, QORBaseUnknown*& moved) = 0;  // null: as usual; 0
};
QOR_HANDLE(QORISelectMoveSelector)
