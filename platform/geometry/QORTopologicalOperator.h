#pragma once
#include "geometry/QORFace.h"
#include "geometry/QORSurParam.h"
#include "geometry/QORVertex.h"

class QORTopologicalOperator {
 public:
  static int CalculatePosition(const QORSurParam& parameter,
                               const QORFace_var& face);  // 1 inside, 0 border, -1 outside
};
