#pragma once
#include "geometry/QORSurface.h"
QOR_DECLARE(QORBSplineSurface)

class QORBSplineSurface : public virtual QORSurface {
  QOR_INTERFACE(QORBSplineSurface, QORSurface, "940d5db6-10bb-4e60-994c-1bc5bc811aa3", "QORGeometricObjects")
};
QOR_HANDLE(QORBSplineSurface)
