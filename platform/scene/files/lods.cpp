#include "scene/files/lods.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <utility>

namespace {
struct Box {
  float low[3], size = 0;  // of its longest side
};

Box Measure(const QORLodGeometry& geometry) {
  Box box;
  for (int axis = 0; axis < 3; ++axis) {
    float low = geometry.vertices[std::size_t(axis)], high = low;
    for (std::size_t i = std::size_t(axis); i < geometry.vertices.size(); i += 3) {
      low = std::min(low, geometry.vertices[i]);
      high = std::max(high, geometry.vertices[i]);
    }
    box.low[axis] = low;
    box.size = std::max(box.size, high - low);
  }
  return box;
}

// Points within one cell of a grid become the first of them; triangles that lose a corner so go.
QORLodGeometry Cluster(const QORLodGeometry& from, const Box& box, float cell) {
  QORLodGeometry to;
  std::map<std::array<int, 3>, int> places;
  std::vector<int> moved;
  for (std::size_t i = 0; i < from.vertices.size(); i += 3) {
    std::array<int, 3> place;
    for (std::size_t axis = 0; axis < 3; ++axis) place[axis] = int((from.vertices[i + axis] - box.low[axis]) / cell);
    auto [known, isNew] = places.try_emplace(place, int(to.vertices.size()));
    moved.push_back(known->second);
    if (!isNew) continue;
    to.vertices.insert(to.vertices.end(), &from.vertices[i], &from.vertices[i] + 3);
    std::size_t normal = from.normals.size() == from.vertices.size() ? i : 0;
    if (!from.normals.empty()) to.normals.insert(to.normals.end(), &from.normals[normal], &from.normals[normal] + 3);
  }
  for (std::size_t i = 0; i + 2 < from.triangles.size(); i += 3) {
    int a = moved[std::size_t(from.triangles[i] / 3)], b = moved[std::size_t(from.triangles[i + 1] / 3)];
    int c = moved[std::size_t(from.triangles[i + 2] / 3)];
    if (a != b && b != c && a != c) to.triangles.insert(to.triangles.end(), {a, b, c});
  }
  to.triangleCount = int(to.triangles.size() / 3);
  return to;
}
}  // namespace

int MakeLods(const QORLodGeometry& geometry, int* count, const float* ratios, float sag, int relative, float*& sags,
             QORLodGeometry*& levels) {
  int wanted = std::exchange(*count, 0);
  sags = nullptr;
  levels = nullptr;
  if (geometry.triangles.size() < 3 || wanted < 1) return 0;
  Box box = Measure(geometry);
  float limit = sag > 0 ? relative ? sag * box.size : sag : box.size;
  sags = new float[std::size_t(wanted)];
  levels = new QORLodGeometry[std::size_t(wanted)];
  float cell = 0;  // grows from level to level
  for (int i = 0; i < wanted; ++i) {
    // A grid always leaves out more than a hundredth.
    int most =
        ratios[i] < 0.01f ? geometry.triangleCount : int(std::ceil((1 - ratios[i]) * float(geometry.triangleCount)));
    QORLodGeometry level = cell > 0 ? Cluster(geometry, box, cell) : geometry;
    while (level.triangleCount > most && cell < limit) {
      cell = cell > 0 ? cell * 1.3f : box.size / 512;
      level = Cluster(geometry, box, cell);
    }
    if (level.triangleCount == 0 || cell > limit) break;
    if (*count && level.triangleCount >= levels[*count - 1].triangleCount) continue;
    sags[*count] = cell;
    levels[(*count)++] = std::move(level);
  }
  return 1;
}

void ClearLods(int, float*& sags, QORLodGeometry*& levels) {
  delete[] std::exchange(sags, nullptr);
  delete[] std::exchange(levels, nullptr);
}
