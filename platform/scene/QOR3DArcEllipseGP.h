#pragma once
// An arc of an ellipse, given by the two half axes; angles in radians run from the first to the second.
#include "scene/QORGraphicPrimitive.h"

class QOR3DArcEllipseGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR3DArcEllipseGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;

  QOR3DArcEllipseGP(const QORMathPointf& center, const QORMathVectorf& first, const QORMathVectorf& second, float start,
                    float end)
      : center(center), first(first), second(second), start(start), end(end) {}

  std::vector<QORMathPointf> GetPoints() const;

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override { render.DrawPolyline(GetPoints()); }

  QORMathBox GetBox() const override;

 private:
  QORMathPointf center;
  QORMathVectorf first, second;
  float start, end;
};
