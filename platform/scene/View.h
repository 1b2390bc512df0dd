#pragma once
// How a viewpoint lays space on a picture. Pixels count from the lower left corner; their middles lie at halves.
#include <cmath>

#include "NumKit/QORMathPointf.h"
#include "NumKit/QORMathVectorf.h"

namespace qor {
// Coordinates that are no numbers lie nowhere: such points are neither drawn nor do they make room for themselves.
inline bool HasPlace(const QORMathPointf& p) { return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z); }

struct View {
  QORMathPointf eye;  // seen in the middle of the picture
  QORMathVectorf right{1, 0, 0}, up{0, 1, 0}, sight{0, 0, -1};
  float scale = 1;  // pixels for a model unit; in perspective, at the distance 1 from the eye
  float centerX = 0, centerY = 0;
  bool perspective = false;

  // Right, up and along the sight, from the eye.
  QORMathPointf ToEye(const QORMathPointf& p) const {
    QORMathVectorf v = p - eye;
    return {v * right, v * up, v * sight};
  }

  // Pixels, and a depth that grows away from the viewer and changes evenly over a flat face.
  QORMathPointf ToPicture(const QORMathPointf& inEye) const {
    float zoom = perspective ? scale / inEye.z : scale;
    return {centerX + inEye.x * zoom, centerY + inEye.y * zoom, perspective ? -1 / inEye.z : inEye.z};
  }

  float GetPixelSize(const QORMathPointf& at) const;  // model units for one pixel there
  // What lies behind a pixel: a point and the direction away from the viewer.
  void GetRay(float x, float y, QORMathPointf& origin, QORMathVectorf& direction) const;
};
}  // namespace qor
