#pragma once
#include "geometry/operators/QORCloneManager.h"

// Copies and moves in one go.
class QORTransfoManager : public QORCloneManager {
 public:
  QORTransfoManager(const QORMathTransformation& transformation, const QORGeoFactory_var& factory, int type = 0)
      : QORCloneManager(transformation, factory, type) {}
};
