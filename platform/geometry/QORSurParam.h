#pragma once
// Places and ranges on a surface.

struct QORSurLimits;

struct QORSurParam {
  QORSurParam(double u = 0, double v = 0) : u(u), v(v) {}

  QORSurParam(double a, double b, const QORSurLimits& limits);  // at the fractions a and b of the limits

  double u, v;
};

struct QORSurLimits {  // two opposite corners; empty when made without them
  QORSurLimits() = default;

  QORSurLimits(QORSurParam low, QORSurParam high) : low(low), high(high), empty(false) {}

  bool IsEmpty() const { return empty; }

  QORSurParam low, high;

 private:
  bool empty = true;
};

inline QORSurParam::QORSurParam(double a, double b, const QORSurLimits& limits)
    : u(limits.low.u + a * (limits.high.u - limits.low.u)), v(limits.low.v + b * (limits.high.v - limits.low.v)) {}
