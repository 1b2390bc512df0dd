#pragma once
// Places and ranges on a curve.
#include <algorithm>

class QORCrvLimits {  // empty when made without values
 public:
  QORCrvLimits() = default;

  QORCrvLimits(double a, double b) : low(std::min(a, b)), high(std::max(a, b)), empty(false) {}

  bool IsEmpty() const { return empty; }

  double low = 0, high = 0;

 private:
  bool empty = true;
};

// Made from a ratio between two parameters, it remembers the ratio: space curves then take it as a share of the length,
// while everything that reads a number gets the share of the parameters.
class QORCrvParam {
 public:
  QORCrvParam(double value = 0) : first(value), last(value) {}

  QORCrvParam(double ratio, double first, double last) : ratio(ratio), first(first), last(last), shared(true) {}

  QORCrvParam(double ratio, const QORCrvLimits& limits) : QORCrvParam(ratio, limits.low, limits.high) {}

  double value() const { return shared ? first + ratio * (last - first) : first; }

  bool isRatio() const { return shared; }

  double GetRatio() const { return ratio; }

  double GetFirst() const { return first; }

  double GetLast() const { return last; }

 private:
  double ratio = 0, first, last;
  bool shared = false;
};
