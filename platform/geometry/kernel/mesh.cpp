#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <GCPnts_TangentialDeflection.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomLib.hxx>
#include <Poly_PolygonOnTriangulation.hxx>
#include <Poly_Triangulation.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

// Normals and turning of the triangles follow the side on which the face has no material.
static QORBodyMesh::Face MeshOf(QORZRKFace& face, int outwards) {
  QORBodyMesh::Face mesh{HandleOf<QORFace>(&face), {}, {}, {}};
  TopLoc_Location location;
  Handle(Poly_Triangulation) triangles = BRep_Tool::Triangulation(face.Shape(), location);
  if (triangles.IsNull()) RaiseOperator("A face that cannot be drawn");
  for (int i = 1; i <= triangles->NbNodes(); ++i) {
    gp_Dir normal;
    GeomLib::NormEstim(face.carrier->surface, triangles->UVNode(i), Precision::Confusion(), normal);
    mesh.points.push_back(Math(triangles->Node(i).Transformed(location)));
    mesh.normals.push_back(outwards * Math(normal));
  }
  for (int i = 1; i <= triangles->NbTriangles(); ++i) {
    int a, b, c;
    triangles->Triangle(i).Get(a, b, c);
    if (outwards < 0) std::swap(b, c);
    mesh.triangles.push_back({a - 1, b - 1, c - 1});
  }
  return mesh;
}

// An edge runs along the triangles of a face beside it, else it would sink into them.
static QORBodyMesh::Edge MeshOf(QORZRKEdge& edge, double sag, double angle) {
  QORBodyMesh::Edge mesh{HandleOf<QOREdge>(&edge), {}};
  Handle(Poly_PolygonOnTriangulation) along;
  Handle(Poly_Triangulation) triangles;
  TopLoc_Location location;
  BRep_Tool::PolygonOnTriangulation(edge.Shape(), along, triangles, location);
  if (!along.IsNull()) {
    for (int i = 1; i <= along->NbNodes(); ++i)
      mesh.points.push_back(Math(triangles->Node(along->Node(i)).Transformed(location)));
    return mesh;
  }
  auto& range = edge.carrier->range;
  GCPnts_TangentialDeflection steps(GeomAdaptor_Curve(edge.carrier->curve), range.low, range.high, angle, sag, 2);
  for (int i = 1; i <= steps.NbPoints(); ++i) mesh.points.push_back(Math(steps.Value(i)));
  return mesh;
}

static std::shared_ptr<const QORBodyMesh> MeshOf(QORZRKBody& body, double sag, double angle) {
  auto mesh = std::make_shared<QORBodyMesh>();
  // The kernel keeps its triangles in the faces, which other bodies share: none may be left from or for another mesh.
  BRepTools::Clean(body.shape);
  BRepMesh_IncrementalMesh(body.shape, sag, false, angle);
  for (auto& cell : body.table[2]) {
    auto uses = body.UsesOf(cell);
    mesh->faces.push_back(MeshOf(static_cast<QORZRKFace&>(*cell), !uses.empty() && uses[0].side == 1 ? -1 : 1));
  }
  for (auto& cell : body.table[1]) mesh->edges.push_back(MeshOf(static_cast<QORZRKEdge&>(*cell), sag, angle));
  BRepTools::Clean(body.shape);
  for (auto& cell : body.table[0]) {
    auto& vertex = static_cast<QORZRKVertex&>(*cell);
    mesh->vertices.push_back({HandleOf<QORVertex>(&vertex), vertex.point->GetPoint()});
  }
  return mesh;
}

std::shared_ptr<const QORBodyMesh> GetBodyMesh(const QORBody_var& handle, double sag, double angle) {
  auto* body = Behind<QORZRKBody>(handle);
  if (!body || body->open) RaiseInput("No body to draw");
  if (!(sag > 0) || !(angle > 0)) RaiseInput("A mesh without a tolerance");
  if (!body->mesh || body->meshSag != sag || body->meshAngle != angle) {
    body->mesh = Run([&] { return MeshOf(*body, sag, angle); });
    body->meshSag = sag;
    body->meshAngle = angle;
  }
  return body->mesh;
}
