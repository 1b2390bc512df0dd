#pragma once
// Segments, each between two points of its own.
#include "scene/QORGraphicPrimitive.h"

class QOR3DLineGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR3DLineGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;

  QOR3DLineGP(const QORMathPointf& from, const QORMathPointf& to) : points{from, to} {}

  QOR3DLineGP(const float* coordinates, int pointCount, int = 1, int = 0);  // three numbers for each point

  const std::vector<QORMathPointf>& GetPoints() const { return points; }

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override { render.DrawSegments(points); }

  QORMathBox GetBox() const override;

 protected:
  std::vector<QORMathPointf> points;
};
