#pragma once
#include "geometry/QORDistanceMin.h"

// Between two bodies; the parameters are those on the cells reached.
class QORDistanceMinTopo : public QORDistanceMin {
 public:
  using QORDistanceMin::QORDistanceMin;

  QORCell_var cell(int which) { return Reached(which).cell; }
};

QORDistanceMinTopo* CreateDistanceMinTopo(const QORGeoFactory_var& factory, const QORBody_var& first,
                                          const QORBody_var& second, int = 1);
