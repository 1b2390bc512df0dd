#include "neighbours/sketch/settling/rings.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace neighbours {
// Their places; none for what has no two.
static std::vector<int> EndsOf(const Picture::Element& element) {
  auto& places = element.places;
  if (element.shape == Drawn::Line) return {places[0], places[2]};
  return element.shape == Drawn::Arc ? std::vector{places[2], places[4]} : std::vector<int>();
}

// -1: no ring begins with that element.
static int FindLast(const Picture& picture, std::size_t first) {
  const std::vector<int> ends = EndsOf(picture.elements[first]);
  for (std::size_t i = 0; i < ends.size(); ++i) {
    int open = ends[1 - i];
    for (std::size_t next = first + 1; next < picture.elements.size(); ++next) {
      const std::vector<int> others = EndsOf(picture.elements[next]);
      auto joint = std::ranges::find(others, open);
      if (joint == others.end()) break;
      open = joint == others.begin() ? others[1] : others[0];
      if (open == ends[i]) return int(next);
    }
  }
  return -1;
}

// By element: the first one of its ring, or -1.
static std::vector<int> FindRings(const Picture& picture) {
  std::vector<int> rings(picture.elements.size(), -1);
  for (std::size_t i = 0; i < rings.size(); ++i)
    if (rings[i] < 0)
      for (int member = FindLast(picture, i); member >= int(i); --member) rings[std::size_t(member)] = int(i);
  return rings;
}

// Whether both lines leave a corner that they share in one direction.
static bool RunAlong(const Picture& picture, std::size_t one, std::size_t other) {
  const std::vector<int> ends = EndsOf(picture.elements[one]), others = EndsOf(picture.elements[other]);
  for (int i : {0, 1})
    for (int k : {0, 1}) {
      if (ends[std::size_t(i)] != others[std::size_t(k)]) continue;
      const Drawn line = picture.Look(int(one)), along = picture.Look(int(other));
      const QORMathVector2D way = line.At(1 - i) - line.At(i), its = along.At(1 - k) - along.At(k);
      if (way * its > 0 && std::abs(way ^ its) < 1e-6 * (way * its)) return true;
    }
  return false;
}

static void JoinNeighbours(const Picture& picture, const std::set<int>& steady, std::vector<int>& rings) {
  auto join = [&](std::size_t one, std::size_t other) {
    std::ranges::replace(rings, int(rings[one]), int(rings[other]));
  };
  std::map<std::set<int>, std::size_t> sides;  // by their ends
  for (std::size_t i = 0; i < rings.size(); ++i) {
    if (rings[i] < 0) continue;
    const std::vector<int> ends = EndsOf(picture.elements[i]);
    join(i, sides.try_emplace({ends.begin(), ends.end()}, i).first->second);
  }
  for (int one : steady)
    for (int other : steady) {
      const auto i = std::size_t(one), k = std::size_t(other);
      if (rings[i] >= 0 && rings[k] >= 0 && rings[i] != rings[k] && RunAlong(picture, i, k)) join(i, k);
    }
}

std::vector<int> PartRings(Picture& picture, const std::vector<int>& elements, const std::set<int>* steady) {
  std::vector<int> rings = FindRings(picture);
  if (steady) JoinNeighbours(picture, *steady, rings);
  std::set<int> involved;
  for (int element : elements) involved.insert(rings[std::size_t(element)]);
  involved.erase(-1);

  std::map<int, std::map<int, int>> places;  // by corner and ring: the first one keeps its place
  std::vector<int> made;
  for (std::size_t i = 0; i < rings.size(); ++i)
    for (int end : involved.contains(rings[i]) ? EndsOf(picture.elements[i]) : std::vector<int>()) {
      auto& known = places[end];
      auto [place, isNew] = known.try_emplace(rings[i], known.empty() ? end : int(picture.numbers.size()));
      if (place->second == end) continue;
      if (isNew) {
        made.push_back(place->second);
        const double x = picture.numbers[std::size_t(end)], y = picture.numbers[std::size_t(end) + 1];
        picture.numbers.insert(picture.numbers.end(), {x, y});
      }
      std::ranges::replace(picture.elements[i].places, end, place->second);
      std::ranges::replace(picture.elements[i].places, end + 1, place->second + 1);
    }
  return made;
}
}  // namespace neighbours
