#pragma once
#include "geometry/QORSurface.h"
QOR_DECLARE(QORBoundedSurface)

// A piece of another surface, which underlying answers.
class QORBoundedSurface : public virtual QORSurface {
  QOR_INTERFACE(QORBoundedSurface, QORSurface, "daffb995-18f4-406d-afe6-d36156b63eab", "QORGeometricObjects")
};
QOR_HANDLE(QORBoundedSurface)
