#pragma once
// What a drag moves: the representations of all elements that go together.
#include "PartDesk/dragging/BagPourDragAndDrop.h"

class BagForMove3D : public BagPourDragAndDrop {
  QOR_CLASS(BagForMove3D, BagPourDragAndDrop)

  explicit BagForMove3D(QOR3DRep* first = nullptr) : BagPourDragAndDrop({}, first) {}
};
QOR_DECLARE(BagForMove3D)
