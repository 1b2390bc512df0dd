#pragma once
// A box around what is drawn in a plane: nothing, a rectangle, or the whole plane.
#include <algorithm>

#include "NumKit/plane/QORMathPoint2Df.h"

class QOR2DBoundingBox {
 public:
  QOR2DBoundingBox() = default;  // empty

  QOR2DBoundingBox(float xmin, float xmax, float ymin, float ymax) : low(xmin, ymin), high(xmax, ymax) {}

  static QOR2DBoundingBox Infinite() { return {-Far, Far, -Far, Far}; }

  bool IsEmpty() const { return low.x > high.x; }

  bool IsInfinite() const { return high.x >= Far; }

  void SetInfinite() { *this = Infinite(); }

  const QORMathPoint2Df& GetLow() const { return low; }

  const QORMathPoint2Df& GetHigh() const { return high; }

  friend QOR2DBoundingBox operator+(const QOR2DBoundingBox& a, const QOR2DBoundingBox& b) {
    return {std::min(a.low.x, b.low.x), std::max(a.high.x, b.high.x), std::min(a.low.y, b.low.y),
            std::max(a.high.y, b.high.y)};
  }

 private:
  static constexpr float Far = 1e30f;
  QORMathPoint2Df low{Far, Far}, high{-Far, -Far};
};
