#pragma once
#include "geometry/QORCurve.h"
#include "geometry/QORPCurve.h"
QOR_DECLARE(QOREdgeCurve)

// The curve of one edge in space, with its images on the surfaces beside it. That of a straight or round edge answers
// QORLine or QORCircle as well.
class QOREdgeCurve : public virtual QORCurve {
  QOR_INTERFACE(QOREdgeCurve, QORCurve, "4d2e4492-7145-4bcd-99bd-b88d518b4edb", "QORGeometricObjects")

  virtual QORListValQORGeometry_var curves() = 0;                     // this one first, then a p-curve for each face
  virtual QORCrvParam toReference(const QORCrvParam& parameter) = 0;  // on the space curve
  // Walks the p-curves on one surface: null gives the first, an empty answer ends the walk.
  virtual QORPCurve_var nextPCurve(const QORSurface_var& surface, const QORPCurve_var& previous) = 0;
};
QOR_HANDLE(QOREdgeCurve)
