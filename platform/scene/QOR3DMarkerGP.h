#pragma once
// Symbols that keep their size on the screen: 1 cross, 2 slanted cross, 3 two circles around the point, 4 circle, 5
// disc, 6 square, 7 star; every other number is a dot.
#include "scene/QORGraphicPrimitive.h"

class QOR3DMarkerGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR3DMarkerGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;

  QOR3DMarkerGP(const QORMathPointf& at, int symbol) : points{at}, symbol(symbol) {}

  QOR3DMarkerGP(const float* coordinates, int pointCount, int symbol);  // three numbers for each point

  Kind GetKind() const override { return Kind::Point; }

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override {
    for (auto& point : points) render.DrawMarker(point, symbol);
  }

  QORMathBox GetBox() const override;

 private:
  std::vector<QORMathPointf> points;
  int symbol;
};
