#pragma once
// Places on a body of one wire as shares of its length, in the order of the wire.
#include "geometry/QORBody.h"
#include "geometry/QOREdge.h"
class QORMathPoint;

struct StaticGlobalRatio {
  static QORMathPoint QORMathPointFromGR(const QORBody_var& wire, double ratio);
  static double QORGRFromMathPoint(const QORBody_var& wire, const QORMathPoint& point);  // of the nearest place
  // The edge there, and the share of its own length from its first vertex on.
  static void QORLocaleFromGR(const QORBody_var& wire, double ratio, QOREdge_var& edge, double& local);
};
