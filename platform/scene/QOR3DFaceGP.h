#pragma once
// Triangles with a normal for each point, or one for all.
#include "scene/QORGraphicPrimitive.h"

class QOR3DFaceGP : public QORGraphicPrimitive {
  QOR_CLASS(QOR3DFaceGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;
  // Indices are offsets into the coordinates: the number of the point times 3. Single triangles have three of them;
  // strips and fans stand one after the other, each with its number of indices. Texture and the last two have no
  // effect.
  QOR3DFaceGP(const float* vertices, int vertexFloats, const float* normals, int normalFloats, const int* triangles,
              int triangleCount, const int* strips = nullptr, int stripCount = 0, const int* stripLengths = nullptr,
              const int* fans = nullptr, int fanCount = 0, const int* fanLengths = nullptr,
              const float* texture = nullptr, int = 3, char = 5);

  // Three positions in points for each triangle.
  QOR3DFaceGP(std::vector<QORMathPointf> points, std::vector<QORMathVectorf> normals, std::vector<int> corners)
      : points(std::move(points)), normals(std::move(normals)), corners(std::move(corners)) {}

  const std::vector<QORMathPointf>& GetPoints() const { return points; }

  const std::vector<QORMathVectorf>& GetNormals() const { return normals; }  // one for all when the face is flat

  const QORMathVectorf& GetNormal(int point) const {
    return normals.size() == points.size() ? normals[std::size_t(point)] : normals.front();
  }

  const std::vector<int>& GetCorners() const { return corners; }

  Kind GetKind() const override { return Kind::Face; }

  void ImmediateDraw(QORRender& render, const QORViewpoint&) override {
    render.DrawTriangles(points, normals, corners);
  }

  QORMathBox GetBox() const override;

 private:
  std::vector<QORMathPointf> points;
  std::vector<QORMathVectorf> normals;
  std::vector<int> corners;
};
