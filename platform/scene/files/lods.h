#pragma once
// Triangles as plain arrays, and coarser versions of them.
#include <vector>

// Indices are offsets into the coordinates: the number of the point times 3.
struct QORLodGeometry {
  std::vector<float> vertices, normals;
  int triangleCount = 0;
  std::vector<int> triangles;
  int stripCount = 0;
  std::vector<int> stripLengths, strips;
  int fanCount = 0;
  std::vector<int> fanLengths, fans;
};

// Makes a level for each ratio, the share of triangles to leave out, as long as it is coarser than the one before and
// lies within the sag: a length, or with relative 1 a share of the size; 0: any. Count goes in with the number of
// ratios and comes out with that of the levels. 1 when done, 0 without triangles.
int MakeLods(const QORLodGeometry& geometry, int* count, const float* ratios, float sag, int relative, float*& sags,
             QORLodGeometry*& levels);
void ClearLods(int count, float*& sags, QORLodGeometry*& levels);
