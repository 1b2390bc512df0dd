#pragma once
// Triangles that share one normal.
#include "scene/QOR3DFaceGP.h"

class QOR3DPlanarFaceGP : public QOR3DFaceGP {
  QOR_CLASS(QOR3DPlanarFaceGP, QOR3DFaceGP)
  static constexpr bool CreatedByName = false;

  QOR3DPlanarFaceGP(const float* vertices, int vertexFloats, const float* normal, const int* triangles,
                    int triangleCount, const int* strips = nullptr, int stripCount = 0,
                    const int* stripLengths = nullptr, const int* fans = nullptr, int fanCount = 0,
                    const int* fanLengths = nullptr, const float* texture = nullptr, int = 3, char = 5)
      : QOR3DFaceGP(vertices, vertexFloats, normal, 3, triangles, triangleCount, strips, stripCount, stripLengths, fans,
                    fanCount, fanLengths, texture) {}
};
