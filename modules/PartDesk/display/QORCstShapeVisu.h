#pragma once
// Shows the constraints that lie below a shape, as one group. The display of the shape makes it when it is first asked
// for, and owns it.
#include "scene/displays/QORExtIVisu.h"

class QORCstShapeVisu : public QORExtIVisu {
  QOR_CLASS(QORCstShapeVisu, QORExtIVisu)
  static constexpr bool CreatedByName = false;

  explicit QORCstShapeVisu(QORBaseUnknown* shape) : shape(shape) {}

  QORRep* BuildRep() override;

 private:
  QORBaseUnknown* shape;  // outlives this
};
