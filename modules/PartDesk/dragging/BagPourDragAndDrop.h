#pragma once
// The preview of what is dragged: its representation, moved to where it would land.
#include "scene/QOR3DBagRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/representations/QOR4x4Matrix.h"

class BagPourDragAndDrop : public QORExtIVisu {
  QOR_CLASS(BagPourDragAndDrop, QORExtIVisu)

  explicit BagPourDragAndDrop(const QOR4x4Matrix& place = {}, QOR3DRep* dragged = nullptr);
  ~BagPourDragAndDrop() override;

  void Add(QOR3DRep* dragged);  // nothing for null

  void SetMatrix(const QOR4x4Matrix& place) { bag->SetMatrix(place); }

  QORRep* BuildRep() override;

  int IsNull() const override { return destroyed; }

 private:
  QOR3DBagRep_var bag;
  int destroyed = 0;
};
