#pragma once
// Triangles that follow each other in one colour become one primitive, in strips and fans as far as they can.
#include <cstdint>

#include "CellImport/facets/QORNavMapping.h"
#include "scene/QOR3DFaceGP.h"

QOR3DFaceGP* FaceOf(const QORLodGeometry& geometry, bool isFlat);

class FacetGroups {
 public:
  using Triangle = QORNavMapping::Triangle;
  using Point = QORNavMapping::Point;

  FacetGroups(std::vector<Triangle>& triangles, std::vector<Point>& points, const std::vector<QORMathVectorf>& normals);

  bool Next();  // false behind the last one
  QORGraphicAttributeSet GetAttributes(int type) const;
  QOR3DFaceGP* MakePrimitive();

 private:
  enum State { Free = 0, InFan = 1, InStrip = 2, Single = 3 };

  struct Edge {
    std::uint64_t ends;  // as the triangle runs along it
    int triangle;
  };

  static std::uint64_t Key(int from, int to) { return std::uint64_t(from) << 32 | std::uint32_t(to); }

  bool IsFlat(const Triangle& triangle, const QORMathVectorf& normal) const;
  void NumberVertices();
  // The free triangle that runs along the edge the other way, and its third corner.
  int FindNeighbour(int from, int to, int& third) const;
  bool MakeStrip(int triangle);
  bool MakeFan(int triangle);
  void Append(std::vector<int>& indices, const std::vector<int>& corners) const;

  std::vector<Triangle>& triangles;
  std::vector<Point>& points;
  const std::vector<QORMathVectorf>& normals;
  std::vector<Edge> edges;
  std::size_t first = 0, last = 0;
  bool isFlat = false;
  QORLodGeometry geometry;
};
