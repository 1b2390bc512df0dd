#pragma once
// Turns figures that lie on a picture into pixels. Of several things at one pixel the nearest is seen.
#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "scene/View.h"

namespace qor {
class Raster {
 public:
  Raster(int width, int height)
      : width(width),
        height(height),
        depths(std::size_t(width) * height, Farthest),
        slacks(depths.size()),
        lined(depths.size()) {}

  void Clear() {
    covered.clear();
    level = 0;
    if (!std::exchange(used, false)) return;
    std::fill(depths.begin(), depths.end(), Farthest);
    std::fill(lined.begin(), lined.end(), false);
  }

  // From now on figures are also told where they are hidden, except by each other.
  void SeeThrough() { covered.assign(depths.size(), false); }

  // In between nothing hides what is drawn but itself, and later it hides all else.
  void BeginLayer() {
    below = std::exchange(depths, std::vector(depths.size(), Farthest));
    std::fill(slacks.begin(), slacks.end(), 0.f);
  }

  void EndLayer() {
    for (std::size_t i = 0; i < depths.size(); ++i) depths[i] = depths[i] < Farthest ? -Farthest : below[i];
    below.clear();
  }

  const std::vector<float>& GetDepths() const { return depths; }

  const int width, height;

  // Of what is drawn from now on: lines and dots cover those of a lower level in the same place. While a picture is
  // drawn, it only rises.
  int level = 0;

  // How much the depth of lines and dots in the same place may differ, and whether those that come later are seen even
  // if they lie behind this one by that.
  struct Leeway {
    float room;
    bool givesWay;
  };

  // Each function calls put(place of the pixel, share…) for what is seen of the figure, and keeps its depth.
  template <class Put>
  void Dot(int x, int y, float depth, Leeway leeway, Put&& put, float reach = 1) {
    if (!Has(x, y)) return;
    std::size_t place = std::size_t(y) * width + x;
    const bool isOverLower = lined[place] && lined[place] <= level;
    if (depth > depths[place] + reach * slacks[place] + (isOverLower ? leeway.room : 0)) {
      if (ShowsHidden(place)) put(place);
      return;
    }
    if (!put(place)) return;
    (covered.empty() ? lined : covered)[place] = char(level + 1);
    depths[place] = depth;
    // Of two lines at one pixel the nearer one is seen, whichever was drawn first, unless that gives way.
    slacks[place] = std::max(slacks[place] / 16, leeway.givesWay ? leeway.room : 0);
    used = true;
  }

  bool Has(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

  // Whether a dot at this pixel would be seen.
  bool IsFree(int x, int y, float depth) const {
    std::size_t place = std::size_t(y) * width + x;
    return depth <= depths[place] + slacks[place];
  }

  // Step is called for each pixel along the line and tells whether it belongs to it.
  template <class Step, class Put>
  void Line(QORMathPointf a, QORMathPointf b, int thickness, Leeway leeway, Step&& step, Put&& put) {
    if (!HasPlace(a) || !HasPlace(b) || !Clip(a, b, float(thickness))) return;
    int steps = std::max(1, int(std::ceil(std::max(std::abs(b.x - a.x), std::abs(b.y - a.y)))));
    const float reach = thickness > 1 ? 2 : 1;
    leeway.room += std::min(std::abs(b.z - a.z) / float(steps), 8 * leeway.room);  // another meets the pixel elsewhere
    for (int i = 0; i <= steps; ++i) {
      if (!step()) continue;
      float share = float(i) / float(steps);
      QORMathPointf p(a.x + share * (b.x - a.x), a.y + share * (b.y - a.y), a.z + share * (b.z - a.z));
      int x = int(std::floor(p.x)) - (thickness - 1) / 2, y = int(std::floor(p.y)) - (thickness - 1) / 2;
      for (int row = 0; row < thickness; ++row)
        for (int column = 0; column < thickness; ++column) Dot(x + column, y + row, p.z, leeway, put, reach);
    }
  }

  // A value at each corner is told for each pixel, evenly spread. Lines along the face are seen: a thin one passes
  // within half a pixel of the middle of its pixels, so it may lie behind the face by as much as that changes the depth
  // there, at most by the limit for its depth; a thick one by twice as much. Where the face is hidden, putHidden is
  // called. Put is also told the depth.
  template <class LimitAt, class Put, class PutHidden>
  void Triangle(const QORMathPointf (&p)[3], const float (&values)[3], LimitAt&& limitAt, Put&& put,
                PutHidden&& putHidden) {
    if (!std::all_of(p, p + 3, HasPlace)) return;
    double ux = double(p[1].x) - p[0].x, uy = double(p[1].y) - p[0].y;
    double vx = double(p[2].x) - p[0].x, vy = double(p[2].y) - p[0].y, area = ux * vy - uy * vx;
    if (area == 0) return;
    used = true;

    struct Slope {
      double start, x, y;

      double At(double dx, double dy) const { return start + x * dx + y * dy; }
    };

    auto slope = [&](double a, double b, double c) {
      return Slope{a, ((b - a) * vy - (c - a) * uy) / area, ((c - a) * ux - (b - a) * vx) / area};
    };
    Slope depth = slope(p[0].z, p[1].z, p[2].z), value = slope(values[0], values[1], values[2]);
    auto [nearest, farthest] = std::minmax({p[0].z, p[1].z, p[2].z});
    auto slackAt = [&, change = float(std::abs(depth.x) + std::abs(depth.y)) / 2](float z) {
      const float limit = limitAt(z);
      return std::min(change, limit) + limit / 8;
    };
    float slack = slackAt(p[0].z);
    // Mostly it is the same all over, but not on a face that begins right before the eye.
    const auto [low, high] = std::minmax({limitAt(nearest), limitAt(farthest)});
    const bool varies = high > 2 * low;
    auto [least, most] = std::minmax({values[0], values[1], values[2]});

    const QORMathPointf* order[3] = {&p[0], &p[1], &p[2]};
    std::sort(order, order + 3, [](auto* a, auto* b) { return a->y < b->y; });
    const Side whole(*order[0], *order[2]), lower(*order[0], *order[1]), upper(*order[1], *order[2]);
    for (int y = FirstPixel(order[0]->y, height), end = FirstPixel(order[2]->y, height); y < end; ++y) {
      double x1 = whole.At(y + 0.5), x2 = (y + 0.5 >= order[1]->y ? upper : lower).At(y + 0.5);
      int x = FirstPixel(std::min(x1, x2), width), last = FirstPixel(std::max(x1, x2), width);
      if (x >= last) continue;
      double dx = x + 0.5 - p[0].x, dy = y + 0.5 - p[0].y, depthHere = depth.At(dx, dy), valueHere = value.At(dx, dy);
      for (std::size_t place = std::size_t(y) * width + x; x < last; ++x, ++place) {
        float z = std::clamp(float(depthHere), nearest, farthest), v = std::clamp(float(valueHere), least, most);
        depthHere += depth.x;
        valueHere += value.x;
        if (varies) slack = slackAt(z);
        if (z > depths[place] - (HasLineBefore(place) ? slack : 0)) {
          if (ShowsHidden(place)) putHidden(place, v);
          continue;
        }
        if (!put(place, v, z)) continue;
        if (!covered.empty()) covered[place] = true;
        depths[place] = z;
        slacks[place] = slack;
      }
    }
  }

 private:
  bool ShowsHidden(std::size_t place) const { return !covered.empty() && !covered[place]; }

  // Faces that come later pass below the lines that lie on them.
  bool HasLineBefore(std::size_t place) const { return lined[place] && (covered.empty() || !covered[place]); }

  static constexpr float Farthest = 3e38f;

  // Two triangles with a common side compute the same crossings, so no pixel between them is left out.
  struct Side {
    Side(const QORMathPointf& low, const QORMathPointf& high)
        : x(low.x), y(low.y), slope(high.y > low.y ? (double(high.x) - low.x) / (double(high.y) - low.y) : 0) {}

    double At(double height) const { return x + (height - y) * slope; }

    double x, y, slope;
  };

  // The first one of a row or column whose middle does not lie before the place. It is counted from the end, as numbers
  // are cut towards 0.
  static int FirstPixel(double place, int size) {
    return size - int(std::min(std::max(size + 0.5 - place, 0.), double(size)));
  }

  bool Clip(QORMathPointf& a, QORMathPointf& b, float margin) const {
    double from = 0, to = 1, dx = double(b.x) - a.x, dy = double(b.y) - a.y;
    auto cut = [&](double along, double room) {  // along * share <= room
      if (along > 0) to = std::min(to, room / along);
      if (along < 0) from = std::max(from, room / along);
      return along != 0 || room >= 0;
    };
    if (!cut(-dx, a.x + margin) || !cut(dx, width + margin - a.x) || !cut(-dy, a.y + margin) ||
        !cut(dy, height + margin - a.y) || from > to)
      return false;
    auto at = [&](double share) {
      return QORMathPointf(float(a.x + share * dx), float(a.y + share * dy), float(a.z + share * (double(b.z) - a.z)));
    };
    QORMathPointf begin = from > 0 ? at(from) : a, end = to < 1 ? at(to) : b;
    a = begin;
    b = end;
    return true;
  }

  std::vector<float> depths, slacks, below;
  std::vector<char> lined;    // where a line or dot is seen: its level, from 1
  std::vector<char> covered;  // by what is told where it is hidden; empty: nothing is
  bool used = false;          // since it was clear
};
}  // namespace qor
