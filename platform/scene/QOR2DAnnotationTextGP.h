#pragma once
// A text at a point of a plane.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "scene/QOR3DAnnotationTextGP.h"

class QOR2DAnnotationTextGP : public QOR3DAnnotationTextGP {
  QOR_CLASS(QOR2DAnnotationTextGP, QOR3DAnnotationTextGP)
  static constexpr bool CreatedByName = false;

  QOR2DAnnotationTextGP(const QORMathPoint2Df& at, const QORUnicodeString& text, int anchor = 0, float size = 0,
                        int framed = 0)
      : QOR3DAnnotationTextGP({at.x, at.y}, text, anchor, size, framed) {}
};
