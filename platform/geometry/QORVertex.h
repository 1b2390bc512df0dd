#pragma once
#include "geometry/QORCell.h"
#include "geometry/QORPoint.h"
QOR_DECLARE(QORVertex)

class QORVertex : public virtual QORCell {
  QOR_INTERFACE(QORVertex, QORCell, "4bf200ec-30b1-4b16-8fc3-5eecb6ffc612", "QORTopologicalObjects")

  // Walks the points that the vertex was made from: null gives the first, an empty answer ends the walk.
  virtual QORPoint_var nextPoint(const QORPoint_var& previous) = 0;
};
QOR_HANDLE(QORVertex)
