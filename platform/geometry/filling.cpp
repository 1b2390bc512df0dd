// Cuts ears: a corner that points outwards goes, with the triangle between it and its neighbours, when no other corner
// lies there. All triangles turn the same way, and their sides cancel out up to the outline, so together they cover
// just what lies within, in whatever order the corners go.
//
// Holes are joined to the outline first, so that one ring runs around all. Corners between two rings are there twice.
#include "geometry/filling.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <ranges>
#include <span>

#include "NumKit/QORMathPlane.h"

namespace {
struct Corner {
  double x, y;
  int number = 0;  // for the caller
  int before = 0, after = 0;
  bool isInRing = false;  // before it is joined to it, and when it was cut off
};

bool AreAtOnePlace(const Corner& a, const Corner& b) { return a.x == b.x && a.y == b.y; }

// Twice the area of the triangle, positive when it runs counterclockwise; 0 when rounding could have made all of it.
double Turn(const Corner& a, const Corner& b, const Corner& c) {
  constexpr double rounding = 1e-12;
  double left = (b.x - a.x) * (c.y - b.y), right = (b.y - a.y) * (c.x - b.x), turn = left - right;
  return std::abs(turn) <= rounding * (std::abs(left) + std::abs(right)) ? 0 : turn;
}

struct Triangle {
  const Corner &a, &b, &c;

  bool Covers(const Corner& point) const {
    return Turn(a, b, point) >= 0 && Turn(b, c, point) >= 0 && Turn(c, a, point) >= 0;
  }

  bool IsCorner(const Corner& point) const {
    return AreAtOnePlace(a, point) || AreAtOnePlace(b, point) || AreAtOnePlace(c, point);
  }

  // How far it reaches up and down between two verticals.
  std::pair<double, double> HeightsWithin(double left, double right) const {
    std::pair heights(HUGE_VAL, -HUGE_VAL);
    for (auto [from, to] : {std::pair(&a, &b), std::pair(&b, &c), std::pair(&c, &a)}) {
      if (from->x > to->x) std::swap(from, to);
      if (to->x < left || from->x > right) continue;
      double slope = to->x > from->x ? (to->y - from->y) / (to->x - from->x) : 0;
      double first = from->x < left ? from->y + slope * (left - from->x) : from->y,
             last = to->x > right ? to->y - slope * (to->x - right) : to->y;
      heights = {std::min({heights.first, first, last}), std::max({heights.second, first, last})};
    }
    return heights;
  }
};

// Tells whether one of some corners lies in a triangle. They stand in upright strips, each sorted by height.
class Strips {
 public:
  Strips(const std::vector<Corner>& corners, std::vector<int> entered) : corners(corners), sorted(std::move(entered)) {
    // Rather long ones: finding the place in a strip takes longer than looking at some more corners.
    length = 4 * std::size_t(std::sqrt(double(sorted.size()))) + 1;
    std::ranges::sort(sorted, {}, [&](int i) { return corners[i].x; });
    for (std::size_t start = 0; start < sorted.size(); start += length) {
      auto strip = At(start);
      ends.push_back({corners[strip.front()].x, corners[strip.back()].x});
      std::ranges::sort(strip, {}, [&](int i) { return corners[i].y; });
    }
    for (int i : sorted) heights.push_back(corners[i].y);
  }

  bool AnyIn(const Triangle& triangle) {
    double left = std::min({triangle.a.x, triangle.b.x, triangle.c.x}),
           right = std::max({triangle.a.x, triangle.b.x, triangle.c.x});
    auto first = std::ranges::lower_bound(ends, left, {}, &std::pair<double, double>::second);
    for (auto at = first; at != ends.end() && at->first <= right; ++at) {
      auto [low, high] = triangle.HeightsWithin(at->first, at->second);
      std::size_t start = std::size_t(at - ends.begin()) * length, end = std::min(start + length, sorted.size());
      auto from = std::lower_bound(heights.begin() + start, heights.begin() + end, low);
      for (std::size_t i = from - heights.begin(); i < end && heights[i] <= high; ++i) {
        const Corner& corner = corners[sorted[i]];
        if (corner.isInRing && triangle.Covers(corner) && !triangle.IsCorner(corner)) return true;
      }
    }
    return false;
  }

 private:
  std::span<int> At(std::size_t start) {
    return std::span(sorted).subspan(start, std::min(length, sorted.size() - start));
  }

  const std::vector<Corner>& corners;
  std::vector<int> sorted;
  std::vector<double> heights;  // of those
  std::size_t length;
  std::vector<std::pair<double, double>> ends;  // of each strip, from left to right
};

class Ring {
 public:
  explicit Ring(const std::vector<std::vector<QORMathPoint2D>>& outlines) {
    std::vector<int> holes;  // the leftmost corner of each
    std::size_t count = 0;
    for (const auto& outline : outlines) count += outline.size() + 2;  // with the bridge to it
    corners.reserve(count);
    for (int firstNumber = 0; const auto& outline : outlines) {
      const int first = int(corners.size());
      AddCorners(outline, firstNumber);
      const int size = int(corners.size()) - first;
      firstNumber += int(outline.size());
      pieces.push_back({first});
      for (int i = 0; !first && i < size; ++i) pieces.back().Reach(corners[i].y);
      if (first && size)
        holes.push_back(std::ranges::min(std::views::iota(first, first + size), {}, [&](int i) { return Place(i); }));
    }
    // So what is left of a hole belongs to the ring by then.
    std::ranges::sort(holes, {}, [&](int i) { return Place(i); });
    for (int hole : holes) Join(hole);
  }

  // After a cut the corners beside it are looked at again, and all others only when that leads to nothing more.
  qor::Filling Fill() {
    std::vector<int> notOutwards;
    for (int i = 0; i < int(corners.size()); ++i)
      if (TurnAt(i) <= 0) notOutwards.push_back(i);
    Strips others(corners, std::move(notOutwards));
    std::deque<int> waiting;
    int start = 0;
    bool isStuck = false;
    auto cut = [&](int i) {
      Cut(i);
      start = corners[i].before;
      int next = corners[i].after;
      if (!waiting.empty() && waiting.front() == next) waiting.pop_front();  // else thin triangles make a fan
      waiting.insert(waiting.end(), {next, start});
      isStuck = false;
    };
    while (corners.size() > 2 && corners[corners[start].after].after != start) {
      if (waiting.empty()) {
        if (isStuck) cut(FindLeastEvil(start));
        ForRing(start, [&](int i) { waiting.push_back(i); });
        isStuck = true;
      }
      int at = waiting.front();
      waiting.pop_front();
      if (!corners[at].isInRing) continue;
      if (TurnAt(at) > 0 && !others.AnyIn(TriangleAt(at))) cut(at);
    }
    return std::move(filling);
  }

 private:
  // One that repeats the corner before it bounds nothing. Thousands of them would each need a search of their own.
  void AddCorners(const std::vector<QORMathPoint2D>& outline, int number) {
    const int first = int(corners.size());
    for (const QORMathPoint2D& at : outline) {
      const Corner corner{at.GetX(), at.GetY(), number++};
      if (int(corners.size()) == first || !AreAtOnePlace(corners.back(), corner)) corners.push_back(corner);
    }
    const int size = int(corners.size()) - first;
    for (int i = 0; i < size; ++i) {
      Corner& corner = corners[first + i];
      corner.before = first + (i + size - 1) % size;
      corner.after = first + (i + 1) % size;
      corner.isInRing = !first;
    }
  }

  std::pair<double, double> Place(int i) const { return {corners[i].x, corners[i].y}; }

  Triangle TriangleAt(int i) const { return {corners[corners[i].before], corners[i], corners[corners[i].after]}; }

  double TurnAt(int i) const {
    Triangle at = TriangleAt(i);
    return Turn(at.a, at.b, at.c);
  }

  template <class Visit>
  void ForRing(int start, Visit visit) {
    int at = start;
    do {
      int next = corners[at].after;
      visit(at);
      at = next;
    } while (at != start);
  }

  // Whether the way from a corner to a point begins within the outline.
  bool Opens(int i, const Corner& point) const {
    Triangle at = TriangleAt(i);
    bool isLeftOfNext = Turn(at.b, at.c, point) > 0, isLeftOfLast = Turn(at.a, at.b, point) > 0;
    return TurnAt(i) > 0 ? isLeftOfNext && isLeftOfLast : isLeftOfNext || isLeftOfLast;
  }

  // The corner of the ring that a hole is joined to. Seen from the hole, the nearest side on its left has an end that
  // is in sight, unless corners stand before it: then that of them is which lies closest to the line of sight.
  int FindInSight(const Corner& hole) {
    int found = -1;
    Corner hit{-HUGE_VAL, hole.y};
    ForRingBetween(hole.y, hole.y, [&](int i) {
      const Corner &from = corners[i], &to = corners[from.after];
      if (from.y < hole.y || to.y > hole.y || from.y == to.y) return;  // it looks the other way
      double x = from.x + (hole.y - from.y) / (to.y - from.y) * (to.x - from.x);
      if (x > hole.x || x <= hit.x) return;
      hit.x = x;
      found = from.x < to.x ? i : from.after;
    });
    if (found < 0) return found;
    auto slope = [&](const Corner& corner) {
      return AreAtOnePlace(corner, hole) ? 0 : std::abs(corner.y - hole.y) / (hole.x - corner.x);
    };
    Corner end = corners[found];
    Triangle sight = end.y < hole.y ? Triangle{hole, hit, end} : Triangle{hole, end, hit};
    double least = slope(end);
    ForRingBetween(std::min(hole.y, end.y), std::max(hole.y, end.y), [&](int i) {
      const Corner& corner = corners[i];
      if (corner.x < end.x || corner.x > hole.x || !sight.Covers(corner)) return;
      if (!Opens(i, AreAtOnePlace(corner, hole) ? corners[hole.after] : hole)) return;
      double own = slope(corner);
      if (own > least || (own == least && corner.x <= corners[found].x)) return;
      least = own;
      found = i;
    });
    return found;
  }

  void Join(int hole) {
    int at = FindInSight(corners[hole]);
    if (at < 0) {
      filling.isExact = false;
      return;
    }
    Piece& own = PieceOf(hole);
    ForRing(hole, [&](int i) {
      corners[i].isInRing = true;
      own.Reach(corners[i].y);
    });
    int back = int(corners.size());  // the other ends of the bridge: first that at the hole
    corners.push_back(corners[hole]);
    corners.push_back(corners[at]);
    corners[corners[hole].before].after = back;
    corners[corners[at].after].before = back + 1;
    corners[back].after = back + 1;
    corners[back + 1].before = back;
    corners[at].after = hole;
    corners[hole].before = at;
    PieceOf(at).Reach(corners[hole].y);  // its side leads there now
    pieces.push_back({back});
    for (int i : {back, back + 1, corners[back + 1].after}) pieces.back().Reach(corners[i].y);
  }

  // Corners with neighbouring numbers, up to the next piece. Most are far from what is looked for.
  struct Piece {
    void Reach(double y) {
      low = std::min(low, y);
      high = std::max(high, y);
    }

    int first;
    double low = HUGE_VAL, high = -HUGE_VAL;  // of the sides that begin there; none before it is joined to the ring
  };

  Piece& PieceOf(int corner) { return *std::prev(std::ranges::upper_bound(pieces, corner, {}, &Piece::first)); }

  // Visits the corners whose sides may come between these heights, in their order.
  template <class Visit>
  void ForRingBetween(double low, double high, Visit visit) {
    for (std::size_t k = 0; k < pieces.size(); ++k) {
      if (pieces[k].high < low || pieces[k].low > high) continue;
      int end = k + 1 < pieces.size() ? pieces[k + 1].first : int(corners.size());
      for (int i = pieces[k].first; i < end; ++i) visit(i);
    }
  }

  void Cut(int i) {
    auto [a, b, c] = TriangleAt(i);
    if (Turn(a, b, c) > 0) filling.triangles.push_back({a.number, b.number, c.number});
    corners[i].isInRing = false;
    corners[b.before].after = b.after;
    corners[b.after].before = b.before;
  }

  // There is no ear. What is left may have no area; else the outline crosses itself, and pieces of it run the wrong
  // way.
  int FindLeastEvil(int start) {
    int flat = -1, outwards = -1;
    ForRing(start, [&](int i) {
      double turn = TurnAt(i);
      if (turn == 0) flat = i;
      if (turn > 0) outwards = i;
    });
    if (flat >= 0) return flat;
    filling.isExact = false;
    if (outwards >= 0) return outwards;
    ForRing(start, [&](int i) { std::swap(corners[i].before, corners[i].after); });
    return start;
  }

  std::vector<Corner> corners;
  std::vector<Piece> pieces;
  qor::Filling filling;
};
}  // namespace

qor::Filling qor::FillOutlines(const std::vector<std::vector<QORMathPoint2D>>& outlines) {
  return Ring(outlines).Fill();
}

qor::FilledPolygon qor::FillPolygon(const std::vector<QORMathPointf>& corners) {
  std::vector<QORMathVector> places(corners.size(), QORMathVector(0, 0, 0));
  for (std::size_t i = 0; i < corners.size(); ++i) (corners[i] - corners[0]).GetValue(places[i]);
  FilledPolygon filled{{}, QORMathVector(0, 0, 0)};
  for (std::size_t i = 2; i < places.size(); ++i) filled.area = filled.area + (places[i - 1] ^ places[i]);
  if (double size = filled.area.SquareNorm(); !(size > 0) || std::isinf(size)) return filled;
  if (corners.size() == 3) {  // most are, and need no search
    filled.triangles = {{0, 1, 2}};
    return filled;
  }
  const QORMathPlane plane(QORMathO, filled.area);
  std::vector<QORMathPoint2D> outline;
  for (const QORMathVector& at : places)
    outline.emplace_back(at * plane.GetFirstDirection(), at * plane.GetSecondDirection());
  filled.triangles = FillOutlines({outline}).triangles;
  return filled;
}
