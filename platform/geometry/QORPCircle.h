#pragma once
#include "geometry/QORPCurve.h"
QOR_DECLARE(QORPCircle)

class QORPCircle : public virtual QORPCurve {
  QOR_INTERFACE(QORPCircle, QORPCurve, "e1776555-491f-4b7c-8de5-7c70633ff0de", "QORGeometricObjects")

  virtual QORSurParam centre() = 0;
  virtual double radius() = 0;
};
QOR_HANDLE(QORPCircle)
