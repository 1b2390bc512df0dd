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

// Makes one level for each ratio, the share of triangles to leave out; levels that leave out nothing more than the one
// before are not made, except that there is always a first one for triangles that can be drawn. The sag is the largest
// deviation allowed, a share of the size when relative is 1; 0: any. Count goes in with the number of ratios and comes
// out with that of the levels. 1 when done.
int MakeLods(const QORLodGeometry& geometry, int* count, const float* ratios, float sag, int relative, float*& sags,
             QORLodGeometry*& levels);
void ClearLods(int count, float*& sags, QORLodGeometry*& levels);
