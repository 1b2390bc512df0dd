// Parts polygons into triangles.
#include <cmath>
#include <cstdio>

#include "CellImport/facets/QORNavMapping.h"
#include "geometry/filling.h"

static constexpr float Tiny = 1e-6f;

int QORNavMapping::AddPolygon(RGBAColor color, int count, const int* corners, const int* cornerNormals, int value) {
  if (count < 3) {
    std::fputs(" --- Invalid polygon\n", stderr);
    return 0;
  }
  if (count == 3) {
    AddFacet(color, value, 1, corners, cornerNormals, NormalOf(corners[0], corners[1], corners[2]));
    return 1;
  }
  if (count == 4) return AddQuadrilateral(color, corners, cornerNormals, value);
  std::vector<QORMathPointf> places;
  for (int i = 0; i < count; ++i) places.push_back(points[std::size_t(corners[i])].position);
  const auto [parts, area] = qor::FillPolygon(places);
  if (parts.empty()) std::fputs(" --- Flat polygon detected.\n", stderr);
  const QORMathDirectionf normal{QORMathVectorf(area)};
  for (const auto& part : parts) {
    int triangle[3], triangleNormals[3];
    for (int i = 0; i < 3; ++i) {
      triangle[i] = corners[part[i]];
      triangleNormals[i] = cornerNormals ? cornerNormals[part[i]] : -1;
    }
    AddFacet(color, value, 1, triangle, triangleNormals, normal);
  }
  return int(parts.size());
}

// Along its shorter diagonal, but for one that leaves it: a corner that points inwards lies on the inner one. So does
// one on a straight edge. Two corners may lie in one place, so the normal is that of all turns.
int QORNavMapping::AddQuadrilateral(RGBAColor color, const int* corners, const int* cornerNormals, int value) {
  auto at = [&](int i) { return points[std::size_t(corners[i & 3])].position; };
  QORMathVectorf turns[4], sum(0, 0, 0);
  for (int i = 0; i < 4; ++i) {
    turns[i] = (at(i) - at(i + 3)) ^ (at(i + 1) - at(i));
    sum = sum + turns[i];
  }
  bool fromSecond = at(1).DistanceTo(at(3)) < at(0).DistanceTo(at(2));
  for (int i = 0; i < 4; ++i)
    if (turns[i] * sum < Tiny * (sum * sum)) fromSecond = i & 1;
  constexpr int split[2][6] = {{0, 1, 2, 0, 2, 3}, {1, 2, 3, 1, 3, 0}};
  int parts[6], partNormals[6];
  for (int i = 0; i < 6; ++i) {
    parts[i] = corners[split[fromSecond][i]];
    partNormals[i] = cornerNormals ? cornerNormals[split[fromSecond][i]] : -1;
  }
  AddFacet(color, value, 2, parts, partNormals, QORMathDirectionf(sum));
  return 2;
}

int QORNavMapping::InsidePolygon(int count, const int* corners, const QORMathDirectionf& normal,
                                 const QORMathPointf& point) const {
  auto towards = [&](int i) {
    return QORMathVectorf(QORMathDirectionf(points[std::size_t(corners[i])].position - point));
  };
  double turn = 0;
  for (int i = 0; i < count; ++i) {
    double angle = AngleBetween(towards((i + count - 1) % count), towards(i), QORMathVectorf(normal));
    if (std::abs(angle - M_PI) < Tiny) return 1;
    turn += angle >= M_PI ? angle - 2 * M_PI : angle;
  }
  return std::abs(turn) > 1;
}
