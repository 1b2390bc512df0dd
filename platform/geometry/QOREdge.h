#pragma once
#include "geometry/QORCell.h"
#include "geometry/QOREdgeCurve.h"
QOR_DECLARE(QORFace)
QOR_DECLARE(QORVertex)
QOR_DECLARE(QOREdge)

class QOREdge : public virtual QORCell {
  QOR_INTERFACE(QOREdge, QORCell, "16200671-67ec-49d9-8e68-3abb716f8fc9", "QORTopologicalObjects")

  virtual QORVertex_var vertex(int which) = 0;  // 1 or 2; a closed edge answers the same one for both, else empty
  virtual QOREdgeCurve_var curve() = 0;

  virtual int orientationOnCurve() { return 1; }

  virtual double parameter(int which) = 0;  // of vertex 1 or 2 on the edge's curve
  // 1 when the faces meet at an angle somewhere along the edge, 0 when they are tangent.
  virtual int sharpness(const QORFace_var& face1, const QORFace_var& face2, int = 0, int = 0) = 0;
};
QOR_HANDLE(QOREdge)

struct QORFaceBorder {
  QOREdge_var edge;
  QORPCurve_var curve;  // on the face's surface
  double start, end;    // parameters on it at the two ends, in the sense of the edge
  short orientation;    // 1 when the loop runs along the edge, -1 against it
  int loop;             // from 1
};
