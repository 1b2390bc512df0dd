#include "scene/files/lods.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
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

// What stands in each cell of a grid. Large meshes ask for millions, where the maps of the standard library are slow.
class Cells {
 public:
  explicit Cells(std::size_t most) : slots(std::bit_ceil(2 * most + 1)) {}

  // Below zero until it is set, which has to be done before another one is asked for.
  int& operator[](std::uint64_t cell) {
    std::size_t at = (cell * 0x9E3779B97F4A7C15ull) >> 20 & (slots.size() - 1);
    while (slots[at].number >= 0 && slots[at].cell != cell) at = (at + 1) & (slots.size() - 1);
    slots[at].cell = cell;
    return slots[at].number;
  }

 private:
  struct Slot {
    std::uint64_t cell = 0;
    int number = -1;
  };

  std::vector<Slot> slots;
};

// Points within one cell of a grid become the first of them; triangles that lose a corner so go.
QORLodGeometry Cluster(const QORLodGeometry& from, const Box& box, float cell) {
  QORLodGeometry to;
  Cells places(from.vertices.size() / 3);
  std::vector<int> moved;
  moved.reserve(from.vertices.size() / 3);
  to.vertices.reserve(from.vertices.size());
  to.normals.reserve(from.normals.size());
  to.triangles.reserve(from.triangles.size());
  for (std::size_t i = 0; i < from.vertices.size(); i += 3) {
    std::uint64_t place = 0;  // at most 512 cells along each axis
    for (std::size_t axis = 0; axis < 3; ++axis)
      place = place << 16 | std::uint64_t((from.vertices[i + axis] - box.low[axis]) / cell);
    int& known = places[place];
    bool isNew = known < 0;
    if (isNew) known = int(to.vertices.size());
    moved.push_back(known);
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

// Of each triangle, how far its nearest corners lie apart along one of the axes: no smaller cell holds two of them.
std::vector<float> MeasureGaps(const QORLodGeometry& geometry) {
  auto gap = [&](int a, int b) {
    float widest = 0;
    for (int axis = 0; axis < 3; ++axis)
      widest = std::max(widest,
                        std::abs(geometry.vertices[std::size_t(a + axis)] - geometry.vertices[std::size_t(b + axis)]));
    return widest;
  };
  std::vector<float> gaps;
  for (std::size_t i = 0; i + 2 < geometry.triangles.size(); i += 3) {
    const int* corners = &geometry.triangles[i];
    gaps.push_back(std::min({gap(corners[0], corners[1]), gap(corners[1], corners[2]), gap(corners[2], corners[0])}));
  }
  std::ranges::sort(gaps);
  return gaps;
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
  const std::vector<float> gaps = MeasureGaps(geometry);
  auto leavesMore = [&](float cell, int most) {  // known without trying
    return gaps.end() - std::ranges::upper_bound(gaps, cell * 1.001f) > most;
  };
  float cell = 0;  // grows from level to level
  QORLodGeometry level = geometry;
  for (int i = 0; i < wanted; ++i) {
    // A grid always leaves out more than a hundredth.
    int most =
        ratios[i] < 0.01f ? geometry.triangleCount : int(std::ceil((1 - ratios[i]) * float(geometry.triangleCount)));
    while (level.triangleCount > most && cell < limit) {
      cell = cell > 0 ? cell * 1.3f : box.size / 512;
      if (cell < limit && leavesMore(cell, most)) continue;
      level = Cluster(geometry, box, cell);
    }
    if (level.triangleCount == 0 || cell > limit) break;
    if (*count && level.triangleCount >= levels[*count - 1].triangleCount) continue;
    sags[*count] = cell;
    levels[(*count)++] = level;
  }
  return 1;
}

void ClearLods(int, float*& sags, QORLodGeometry*& levels) {
  delete[] std::exchange(sags, nullptr);
  delete[] std::exchange(levels, nullptr);
}
