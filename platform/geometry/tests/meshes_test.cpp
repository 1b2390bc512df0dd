#include <cmath>

#include "geometry/QORBodyMesh.h"
#include "shapes.h"

namespace {
// By the divergence theorem: right only when every triangle turns outwards.
double Volume(const QORBodyMesh& mesh) {
  double six = 0;
  for (auto& face : mesh.faces)
    for (auto& [a, b, c] : face.triangles)
      six += (face.points[a] - QORMathO) * ((face.points[b] - QORMathO) ^ (face.points[c] - QORMathO));
  return six / 6;
}
}  // namespace

TEST_F(Geometry, MeshesKnowTheirCells) {
  auto mesh = GetBodyMesh(box, 0.1, 0.5);
  EXPECT_NEAR(Volume(*mesh), 48, 1e-9);
  ASSERT_EQ(mesh->faces.size(), 6u);
  ASSERT_EQ(mesh->edges.size(), 12u);
  ASSERT_EQ(mesh->vertices.size(), 8u);
  for (auto& face : mesh->faces) {
    EXPECT_TRUE(box->domain(1)->contains(face.cell));
    for (auto& point : face.points) EXPECT_TRUE(face.cell->box().IsContaining(point, 1e-9));
    for (auto& normal : face.normals) EXPECT_GT(normal * (face.cell->centre() - QORMathPoint(1, 2, 3)), 0);
  }
  for (auto& edge : mesh->edges) ExpectNear(edge.points[0], edge.cell->curve()->point(edge.cell->parameter(1)));
  EXPECT_EQ(GetBodyMesh(box, 0.1, 0.5), mesh);
}

TEST_F(Geometry, SagDecidesHowCloseAMeshLies) {
  QORBody_var cylinder = Cylinder(3, 10);
  for (double sag : {0.2, 0.01, 0.2}) {  // back to coarse: no finer triangles are left over
    auto mesh = GetBodyMesh(cylinder, sag, 1);
    double exact = QORPI * 90;
    EXPECT_LT(Volume(*mesh), exact);
    EXPECT_GT(Volume(*mesh), exact * (1 - 2 * sag / 3));
    double gap = 0;
    for (auto& [a, b, c] : mesh->faces[0].triangles)
      for (auto [i, j] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) {
        QORMathPoint middle = (mesh->faces[0].points[i] + mesh->faces[0].points[j]) / 2;
        gap = std::max(gap, 3 - std::hypot(middle.GetX(), middle.GetY()));
      }
    EXPECT_LE(gap, sag);
    EXPECT_GE(gap, sag / 10);
  }
  ExpectError<QORInputError>([&] { GetBodyMesh(cylinder, 0, 1); });
}
