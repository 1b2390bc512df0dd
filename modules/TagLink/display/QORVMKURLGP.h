#pragma once
// The symbol of a hyperlink: three rings that come from its place towards the eye. They keep their distance on the
// screen. The place may lie within the object, so they stand before all of it.
#include "scene/QORDynamicGP.h"

class QORVMKURLGP : public QORDynamicGP {
  QOR_CLASS(QORVMKURLGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;
  static constexpr float Size = 1.75f;  // millimetres of screen

  QORVMKURLGP(const QORMathPointf& anchor, float objectRadius) : anchor(anchor), objectRadius(objectRadius) {}

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  QORMathPointf anchor;
  float objectRadius;
};
