#pragma once
// Points of a plane joined one after the other.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "scene/QOR3DPolylineGP.h"

class QOR2DPolylineGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR2DPolylineGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;
  QOR2DPolylineGP(const float* coordinates, int pointCount, int = 1);  // two numbers for each point
  explicit QOR2DPolylineGP(const std::vector<QORMathPoint2Df>& given, int closed = 0);

  const std::vector<QORMathPointf>& GetPoints() const { return points; }

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override { render.DrawPolyline(points, closed); }

  QORMathBox GetBox() const override;

 protected:
  std::vector<QORMathPointf> points;
  int closed = 0;
};
