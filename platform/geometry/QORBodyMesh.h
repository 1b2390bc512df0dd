#pragma once
// What is drawn of a body: triangles, lines and points, each with the cell it shows.
#include <array>
#include <memory>
#include <vector>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "geometry/QORBody.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORVertex.h"

struct QORBodyMesh {
  struct Figure {
    std::vector<QORMathPoint> points;
    std::vector<QORMathDirection> normals;      // of a face: one for each point, out of the material
    std::vector<std::array<int, 3>> triangles;  // positions in points, from 0; counterclockwise seen from outside
  };

  // Meshes share the figures of what looks the same, such as copies in one place.
  struct Face {
    QORFace_var cell;
    std::shared_ptr<const Figure> figure;
  };

  struct Edge {
    QOREdge_var cell;
    std::shared_ptr<const Figure> figure;
  };

  struct Vertex {
    QORVertex_var cell;
    QORMathPoint point;
  };

  std::vector<Face> faces;
  std::vector<Edge> edges;
  std::vector<Vertex> vertices;
  bool isWhole = true;  // false: there is a face of which only the edges could be drawn
};

// sag: how far the triangles may lie off the body, in millimetres; angle: the most that neighbouring normals may
// differ, in radians. The body keeps the last mesh.
std::shared_ptr<const QORBodyMesh> GetBodyMesh(const QORBody_var& body, double sag, double angle);
