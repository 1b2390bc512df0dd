#include "CellImport/facets/FacetGroup.h"

#include <algorithm>

#include "scene/QOR3DPlanarFaceGP.h"

FacetGroups::FacetGroups(std::vector<Triangle>& triangles, std::vector<Point>& points,
                         const std::vector<QORMathVectorf>& normals)
    : triangles(triangles), points(points), normals(normals) {
  edges.reserve(3 * triangles.size());
  for (std::size_t i = 0; i < triangles.size(); ++i)
    for (int corner = 0; corner < 3; ++corner)
      edges.push_back({Key(triangles[i].points[corner], triangles[i].points[(corner + 1) % 3]), int(i)});
  std::ranges::sort(
      edges, [](const Edge& a, const Edge& b) { return a.ends != b.ends ? a.ends < b.ends : a.triangle > b.triangle; });
}

// ---- groups

bool FacetGroups::IsFlat(const Triangle& triangle, const QORMathVectorf& normal) const {
  auto isNear = [&](const QORMathVectorf& other) { return (other - normal) * (other - normal) <= 1e-4f; };
  return isNear(triangle.normal) && std::ranges::all_of(triangle.normals, [&](int corner) {
           return corner < 0 || isNear(normals[std::size_t(corner)]);
         });
}

// A flat run ends where a triangle leaves its plane, unless it is so short that it had better go on as one.
bool FacetGroups::Next() {
  constexpr std::size_t shortest = 5;
  first = last;
  if (first == triangles.size()) return false;
  const QORMathVectorf normal = triangles[first].normal;
  isFlat = true;
  for (; last < triangles.size() && triangles[last].color == triangles[first].color; ++last) {
    if (!isFlat || IsFlat(triangles[last], normal)) continue;
    if (last - first > shortest) break;
    isFlat = false;
  }
  return true;
}

QORGraphicAttributeSet FacetGroups::GetAttributes(int type) const {
  const RGBAColor& color = triangles[first].color;
  QORGraphicAttributeSet set;
  set.SetColorRGBA(color.red, color.green, color.blue, color.alpha);
  set.SetTransparent(color.alpha < 128);
  set.SetType(type >= 0 && type < 4 ? type : 0);
  return set;
}

// ---- vertices

void FacetGroups::NumberVertices() {
  for (std::size_t i = first; i < last; ++i) {
    triangles[i].state = Free;
    for (int corner : triangles[i].points) points[std::size_t(corner)].number = -1;
  }
  int count = 0;
  for (std::size_t i = first; i < last; ++i)
    for (int corner : triangles[i].points) {
      Point& point = points[std::size_t(corner)];
      if (point.number >= 0) continue;
      point.number = count++;
      geometry.vertices.insert(geometry.vertices.end(), {point.position.x, point.position.y, point.position.z});
      geometry.normals.insert(geometry.normals.end(), {point.normal.x, point.normal.y, point.normal.z});
    }
}

void FacetGroups::Append(std::vector<int>& indices, const std::vector<int>& corners) const {
  for (int corner : corners) indices.push_back(3 * points[std::size_t(corner)].number);
}

// ---- strips and fans. Each triangle keeps the side that was outside.

int FacetGroups::FindNeighbour(int from, int to, int& third) const {
  std::uint64_t back = Key(to, from);
  auto edge = std::ranges::lower_bound(edges, back, {}, &Edge::ends);
  if (edge == edges.end() || edge->ends != back || triangles[std::size_t(edge->triangle)].state != Free) return -1;
  for (int corner : triangles[std::size_t(edge->triangle)].points)
    if (corner != from && corner != to) third = corner;
  return edge->triangle;
}

bool FacetGroups::MakeStrip(int triangle) {
  constexpr std::size_t fewest = 4;
  const int* own = triangles[std::size_t(triangle)].points;
  for (int start = 0; start < 3; ++start) {
    std::vector<int> corners{own[start], own[(start + 1) % 3], own[(start + 2) % 3]}, taken{triangle};
    triangles[std::size_t(triangle)].state = InStrip;
    for (int next, third = 0;;) {
      int before = corners[corners.size() - 2], end = corners.back();
      // Every second triangle of a strip runs the other way.
      next = taken.size() % 2 ? FindNeighbour(before, end, third) : FindNeighbour(end, before, third);
      if (next < 0) break;
      triangles[std::size_t(next)].state = InStrip;
      taken.push_back(next);
      corners.push_back(third);
    }
    if (taken.size() >= fewest) {
      ++geometry.stripCount;
      geometry.stripLengths.push_back(int(corners.size()));
      Append(geometry.strips, corners);
      return true;
    }
    for (int given : taken) triangles[std::size_t(given)].state = Free;
  }
  return false;
}

bool FacetGroups::MakeFan(int triangle) {
  constexpr std::size_t fewest = 3;
  const int* own = triangles[std::size_t(triangle)].points;
  for (int start = 0; start < 3; ++start) {
    std::vector<int> corners{own[start], own[(start + 1) % 3], own[(start + 2) % 3]}, taken{triangle};
    triangles[std::size_t(triangle)].state = InFan;
    for (int next, third = 0; (next = FindNeighbour(corners.back(), corners[0], third)) >= 0;) {
      triangles[std::size_t(next)].state = InFan;
      taken.push_back(next);
      corners.push_back(third);
    }
    if (taken.size() >= fewest) {
      ++geometry.fanCount;
      geometry.fanLengths.push_back(int(corners.size()));
      Append(geometry.fans, corners);
      return true;
    }
    for (int given : taken) triangles[std::size_t(given)].state = Free;
  }
  return false;
}

// ---- the primitive

QOR3DFaceGP* FaceOf(const QORLodGeometry& g, bool isFlat) {
  const float *vertices = g.vertices.data(), *normals = g.normals.data();
  int size = int(g.vertices.size());
  if (isFlat)
    return new QOR3DPlanarFaceGP(vertices, size, normals, g.triangles.data(), g.triangleCount, g.strips.data(),
                                 g.stripCount, g.stripLengths.data(), g.fans.data(), g.fanCount, g.fanLengths.data());
  return new QOR3DFaceGP(vertices, size, normals, int(g.normals.size()), g.triangles.data(), g.triangleCount,
                         g.strips.data(), g.stripCount, g.stripLengths.data(), g.fans.data(), g.fanCount,
                         g.fanLengths.data());
}

QOR3DFaceGP* FacetGroups::MakePrimitive() {
  geometry = {};
  NumberVertices();
  for (bool (FacetGroups::*make)(int) : {&FacetGroups::MakeStrip, &FacetGroups::MakeFan})
    for (std::size_t i = first; i < last; ++i)
      if (triangles[i].state == Free) (this->*make)(int(i));
  for (std::size_t i = first; i < last; ++i) {
    if (triangles[i].state != Free) continue;
    triangles[i].state = Single;
    const int* corners = triangles[i].points;
    Append(geometry.triangles, {corners[0], corners[1], corners[2]});
    ++geometry.triangleCount;
  }
  if (isFlat) {
    const QORMathVectorf& normal = triangles[first].normal;
    geometry.normals = {normal.x, normal.y, normal.z};
  }
  return FaceOf(geometry, isFlat);
}
