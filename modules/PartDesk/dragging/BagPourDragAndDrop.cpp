#include "PartDesk/dragging/BagPourDragAndDrop.h"

#include "features/QORISpecObject.h"

QOR_REGISTER(BagPourDragAndDrop, Implementation, "RidadudovaZavuzazUI", "QORNull")
QOR_DISPLAYS(BagPourDragAndDrop, QORI3DGeoVisu)

BagPourDragAndDrop::BagPourDragAndDrop(const QOR4x4Matrix& place, QOR3DRep* dragged) : bag(qor::Take(new QOR3DBagRep)) {
  SetMatrix(place);
  Add(dragged);
}

void BagPourDragAndDrop::Add(QOR3DRep* dragged) {
  if (!dragged) return;
  dragged->ComputeBoundingElement(1);
  bag->AddChild(dragged);
}

// The dragged representation lives on: the next preview shows it elsewhere.
BagPourDragAndDrop::~BagPourDragAndDrop() {
  destroyed = 1;
  UnreferenceRep();
  bag->RemoveAllChildren();
  bag->Destroy();
  bag->LeaveParents();
}

QORRep* BagPourDragAndDrop::BuildRep() {
  bag->AddRef();
  return bag;
}
