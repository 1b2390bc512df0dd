#pragma once
// Symbols that keep their size on the screen.
#include "scene/QORGraphicPrimitive.h"

class QOR3DMarkerGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR3DMarkerGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;

  // Rings are two circles around the point. Every other number is a dot.
  enum Symbol { Dot = 0, Cross, SlantedCross, Rings, Circle, Disc, Square, Star };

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
