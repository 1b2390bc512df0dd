#pragma once
// Points joined one after the other.
#include "scene/QOR3DLineGP.h"

class QOR3DPolylineGP : public QOR3DLineGP {
  QOR_CLASS(QOR3DPolylineGP, QOR3DLineGP)
  static constexpr bool CreatedByName = false;

  QOR3DPolylineGP(const float* coordinates, int pointCount, int = 1) : QOR3DLineGP(coordinates, pointCount) {}

  explicit QOR3DPolylineGP(const std::vector<QORMathPointf>& given)
      : QOR3DLineGP(given.empty() ? nullptr : &given[0].x, int(given.size())) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override { render.DrawPolyline(points); }
};
