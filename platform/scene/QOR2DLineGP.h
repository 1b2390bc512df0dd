#pragma once
// Segments in a plane, each between two points of its own.
#include "scene/QOR2DPolylineGP.h"

class QOR2DLineGP : public QOR2DPolylineGP {
  QOR_CLASS(QOR2DLineGP, QOR2DPolylineGP)
  static constexpr bool CreatedByName = false;

  QOR2DLineGP(const float* coordinates, int pointCount, int = 1, int = 0) : QOR2DPolylineGP(coordinates, pointCount) {}

  QOR2DLineGP(const QORMathPoint2Df& from, const QORMathPoint2Df& to) : QOR2DPolylineGP({from, to}) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override { render.DrawSegments(points); }
};
