#pragma once
#include "geometry/QORPoint.h"
QOR_DECLARE(QORCartesianPoint)

// A point that stands on nothing but its coordinates.
class QORCartesianPoint : public virtual QORPoint {
  QOR_INTERFACE(QORCartesianPoint, QORPoint, "e4bcf8e5-1eac-4d2f-8cf4-a7726a9fc9d7", "QORGeometricObjects")
};
QOR_HANDLE(QORCartesianPoint)
