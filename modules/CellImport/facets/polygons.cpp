// Parts polygons into triangles.
#include <cmath>
#include <cstdio>
#include <numeric>

#include "CellImport/facets/QORNavMapping.h"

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
  QORMathDirectionf normal(1, 0, 0);
  if (!FindNormal(count, corners, normal)) {
    std::fputs(" --- Flat polygon detected.\n", stderr);
    return 0;
  }
  std::vector<int> outline(std::size_t(count), 0), parts;
  std::iota(outline.begin(), outline.end(), 0);
  while (outline.size() > 2) {
    int ear = 0;
    if (!FindEar(outline, corners, normal, ear)) {
      std::fputs(parts.empty() ? " --- Triangulation of a Polygon does not succeed\n"
                               : " --- Triangulation of a Polygon partially succeed\n",
                 stderr);
      return 0;
    }
    std::size_t size = outline.size(), at = std::size_t(ear);
    parts.insert(parts.end(), {outline[at], outline[(at + 1) % size], outline[(at + 2) % size]});
    outline.erase(outline.begin() + long((at + 1) % size));
  }
  std::vector<int> triangles, triangleNormals;
  for (int corner : parts) {
    triangles.push_back(corners[corner]);
    triangleNormals.push_back(cornerNormals ? cornerNormals[corner] : -1);
  }
  AddFacet(color, value, count - 2, triangles.data(), triangleNormals.data(),
           NormalOf(triangles[0], triangles[1], triangles[2]));
  return count - 2;
}

// Along its shorter diagonal, but for one that leaves it: a corner that points inwards lies on the inner one. So does
// one on a straight edge, else a triangle without area would tell the normal.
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
  AddFacet(color, value, 2, parts, partNormals, NormalOf(parts[0], parts[1], parts[2]));
  return 2;
}

// Square to the sharpest corner, on the side from which the outline runs counterclockwise: there the inside lies on the
// left of its longest edge.
bool QORNavMapping::FindNormal(int count, const int* corners, QORMathDirectionf& normal) const {
  auto at = [&](int i) { return points[std::size_t(corners[i])].position; };
  float sharpest = Tiny, longest = Tiny;
  bool isFound = false;
  for (int i = 1; i <= count - 2; ++i) {
    QORMathVectorf cross = (at(i) - at(i - 1)) ^ (at(i + 1) - at(i));
    if (cross * cross <= sharpest) continue;
    sharpest = cross * cross;
    normal = QORMathDirectionf(cross);
    isFound = true;
  }
  if (!isFound) return false;
  int edge = -1;
  for (int i = 0; i + 1 < count; ++i) {
    QORMathVectorf along = at(i + 1) - at(i);
    if (along * along <= longest) continue;
    longest = along * along;
    edge = i;
  }
  if (edge < 0) return true;
  QORMathVectorf along = at(edge + 1) - at(edge);
  float step = std::min(0.01f * along.Norm(), 0.001f);
  QORMathVectorf inwards = QORMathVectorf(normal) ^ QORMathVectorf(QORMathDirectionf(along));
  if (!InsidePolygon(count, corners, normal, at(edge) + along / 2 + step * inwards)) normal = -normal;
  return true;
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

// A triangle of three neighbours that holds none of the other corners.
bool QORNavMapping::FindEar(const std::vector<int>& outline, const int* corners, const QORMathDirectionf& normal,
                            int& ear) const {
  int size = int(outline.size());
  auto number = [&](int i) { return corners[outline[std::size_t(i % size)]]; };
  auto at = [&](int i) { return points[std::size_t(number(i))].position; };
  auto towards = [&](int from, int to) { return QORMathVectorf(QORMathDirectionf(at(to) - at(from))); };
  for (ear = 0; ear < size; ++ear) {
    if (QORMathVectorf(normal) * (towards(ear, ear + 1) ^ towards(ear, ear + 2)) < Tiny) continue;
    const int triangle[] = {number(ear), number(ear + 1), number(ear + 2)};
    bool isFree = true;
    for (int i = ear + 3; isFree && i < ear + size; ++i) isFree = !InsidePolygon(3, triangle, normal, at(i));
    if (isFree) return true;
  }
  return false;
}
