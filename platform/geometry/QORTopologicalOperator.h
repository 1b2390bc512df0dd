#pragma once
#include "geometry/QORFace.h"
#include "geometry/QORSurParam.h"
#include "geometry/QORVertex.h"

class QORTopologicalOperator {
 public:
  // The second vertex gives way to the first in all edges that end in it; no complete body may hold these.
  static void MergeVertices(const QORVertex_var& kept, const QORVertex_var& merged);
  static int CalculatePosition(const QORSurParam& parameter,
                               const QORFace_var& face);  // 1 inside, 0 border, -1 outside
};
