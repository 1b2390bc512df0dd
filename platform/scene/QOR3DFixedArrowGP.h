#pragma once
// An arrow that starts in a point and keeps its length on the screen, in pixels.
#include "NumKit/QORMathDirectionf.h"
#include "scene/QORDynamicGP.h"

class QOR3DFixedArrowGP : public QORDynamicGP {
  QOR_CLASS(QOR3DFixedArrowGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  QOR3DFixedArrowGP(const QORMathPointf& from, const QORMathDirectionf& direction, float pixels)
      : from(from), direction(direction), pixels(pixels) {}

  void ImmediateDraw(QORRender&, const QORViewpoint&) override;

 private:
  QORMathPointf from;
  QORMathDirectionf direction;
  float pixels;
};
