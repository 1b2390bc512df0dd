#pragma once
// A sphere around what is drawn: nothing, a ball, or all space. What keeps its size on the screen adds a margin in
// pixels.
#include "NumKit/QORMathPointf.h"

class QOR3DBoundingSphere {
 public:
  QOR3DBoundingSphere() = default;  // empty

  QOR3DBoundingSphere(const QORMathPointf& center, float radius, float pixels = 0)
      : center(center), radius(radius), pixels(pixels) {}

  static QOR3DBoundingSphere Infinite() { return {QORMathOf, InfiniteRadius}; }

  bool IsEmpty() const { return radius < 0; }

  bool IsInfinite() const { return radius >= InfiniteRadius; }

  void SetInfinite() { *this = Infinite(); }

  const QORMathPointf& GetCenter() const { return center; }

  float GetRadius() const { return radius < 0 ? 0 : radius; }

  float GetPixelSize() const { return pixels; }

  // The smallest sphere around both.
  friend QOR3DBoundingSphere operator+(const QOR3DBoundingSphere&, const QOR3DBoundingSphere&);

  QOR3DBoundingSphere& operator+=(const QOR3DBoundingSphere& other) { return *this = *this + other; }

 private:
  static constexpr float InfiniteRadius = 1e30f;
  QORMathPointf center;
  float radius = -1, pixels = 0;
};
