#pragma once
#include "geometry/QORCell.h"
#include "geometry/QORPCurve.h"
class QORMathPoint;
QOR_DECLARE(QOREdge)
QOR_DECLARE(QORFace)

// An edge on the border of a face; the material of the face lies to its left when it is run in its orientation.
struct QORFaceBorder;

class QORFace : public virtual QORCell {
  QOR_INTERFACE(QORFace, QORCell, "e7c72c6c-9c5d-4001-931e-a07e08328da1", "QORTopologicalObjects")

  virtual int orientation() { return 1; }  // its normal is that of its surface

  virtual QORMathPoint centre() = 0;                // a point inside the face
  virtual QORSurLimits limits() = 0;                // the parameters that the face covers on its surface
  virtual QORListVal<QORFaceBorder> borders() = 0;  // loop after loop, the outer one first, in connection order
};
QOR_HANDLE(QORFace)
