#pragma once
// Whether a constraint of a part holds, and what it measures: from the geometry alone where that is enough, else by the
// solver. A distance in millimetres, an angle in degrees, or -1 when nothing was measured.
#include "PartKernel/interfaces/QORICst.h"

class QORMfCstStatusProvider {
 public:
  // True when all elements are there and people may join them by this type.
  static QORCstStatus IsFalseBrokenOrFalseUsr(const QORICst_var& constraint);
  static QORCstStatus ReferenceStatus(const QORICst_var& constraint);  // false: it has moved from its place
  static QORCstStatus ChamferStatus(const QORICst_var& constraint);
  static QORCstStatus CasesNotSupportedByTheSolver(const QORICst_var& constraint, double& oDistanceOrAngle);
  static QORCstStatus UsingTheSolver(const QORICst_var& constraint, double& oDistanceOrAngle);
};
