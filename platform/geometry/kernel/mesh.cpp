#include <BRepMesh_IncrementalMesh.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GCPnts_TangentialDeflection.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <Geom_Plane.hxx>
#include <Poly_PolygonOnTriangulation.hxx>
#include <Poly_Triangulation.hxx>
#include <TopoDS_Compound.hxx>
#include <algorithm>
#include <span>
#include <unordered_set>

#include "geometry/filling.h"
#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/round_faces.h"

using namespace qor::kernel;

// A face that the kernel cannot fill stays empty.
static void Draw(QORZRKFace& face) {
  TopLoc_Location location;
  Handle(Poly_Triangulation) triangles = BRep_Tool::Triangulation(face.Shape(), location);
  if (triangles.IsNull()) return;
  auto& drawn = *face.drawn->figure;
  std::vector<int> tips;
  for (int i = 1; i <= triangles->NbNodes(); ++i) {
    drawn.points.push_back(Math(triangles->Node(i).Transformed(location)));
    if (!AddNormal(drawn, face.carrier->surface, triangles->UVNode(i))) tips.push_back(i - 1);
  }
  for (int i = 1; i <= triangles->NbTriangles(); ++i) {
    int a, b, c;
    triangles->Triangle(i).Get(a, b, c);
    drawn.triangles.push_back({a - 1, b - 1, c - 1});
  }
  DirectTips(drawn, tips);
}

// An edge runs along the triangles of a curved face beside it, else it would sink into them. Beside a round one it is
// drawn as finely as the kernel does it for triangles.
static void Draw(QORZRKEdge& edge, const Fineness& fineness, bool isBesideRound) {
  Handle(Poly_PolygonOnTriangulation) along;
  Handle(Poly_Triangulation) triangles;
  TopLoc_Location location;
  BRep_Tool::PolygonOnTriangulation(edge.Shape(), along, triangles, location);
  auto& points = edge.drawn->figure->points;
  if (!along.IsNull()) {
    for (int i = 1; i <= along->NbNodes(); ++i)
      points.push_back(Math(triangles->Node(along->Node(i)).Transformed(location)));
    return;
  }
  auto& range = edge.carrier->range;
  GeomAdaptor_Curve curve(edge.carrier->curve);
  double share = isBesideRound ? 0.5 : 1;
  GCPnts_TangentialDeflection steps(curve, range.low, range.high, share * fineness.angle, share * fineness.sag, 2);
  for (int i = 1; i <= steps.NbPoints(); ++i) points.push_back(Math(steps.Value(i)));
}

// A face gets the points of its borders, as its edges are drawn. Answers where each border ends.
static std::vector<std::size_t> PutBorders(QORZRKFace& face) {
  auto& points = face.drawn->figure->points;
  std::vector<std::size_t> ends;
  for (const auto& border : face.Borders()) {
    auto& along = border.cell->drawn->figure->points;  // all but the last, where the next edge begins
    if (border.side < 0)
      points.insert(points.end(), along.rbegin(), along.rend() - 1);
    else
      points.insert(points.end(), along.begin(), along.end() - 1);
    ends.resize(std::size_t(border.loop), 0);
    ends.back() = points.size();
  }
  return ends;
}

static void FillFlat(QORZRKFace& face, const std::vector<std::size_t>& ends) {
  auto plane = Handle(Geom_Plane)::DownCast(face.carrier->surface);
  auto& drawn = *face.drawn->figure;
  QORMathPoint origin = Math(plane->Location());
  QORMathDirection first = Math(plane->Position().XDirection()), second = Math(plane->Position().YDirection());
  std::vector<std::vector<QORMathPoint2D>> outlines;
  std::size_t at = 0;
  for (std::size_t end : ends)
    for (outlines.emplace_back().reserve(end - at); at < end; ++at)
      outlines.back().emplace_back((drawn.points[at] - origin) * first, (drawn.points[at] - origin) * second);
  qor::Filling filling = qor::FillOutlines(outlines);
  drawn.triangles = std::move(filling.triangles);
  if (!filling.isExact) {  // the chords of round edges cross others where the face is thin, or ends in a sharp tip
    qor::FilledArea area = qor::FillCrossing(outlines);
    drawn.triangles = std::move(area.triangles);
    drawn.points.clear();
    for (const QORMathPoint2D& at : area.points)
      drawn.points.push_back(origin + at.GetX() * first + at.GetY() * second);
  }
  drawn.normals.assign(drawn.points.size(), first ^ second);
}

// Flat and round faces are filled from their edges, which is much quicker than the kernel is when there are many of
// them. False when those of a round face make no plain outlines.
static bool Fill(QORZRKFace& face) {
  auto ends = PutBorders(face);
  if (!IsRound(face)) {
    FillFlat(face, ends);
  } else if (!FillRound(face, ends)) {
    *face.drawn = {};
    return false;
  }
  return true;
}

// Cells keep what was drawn of them, so a body that differs in a few faces from the former one is drawn quickly. A body
// may hold a cell and its copy, which are drawn once.
template <class Cell>
static std::vector<Cell*> Outdated(QORZRKBody& body, int dimension, const Fineness& fineness) {
  std::vector<Cell*> cells;
  std::unordered_set<const Drawing*> begun;
  for (auto& one : body.Table()[dimension]) {
    auto* cell = static_cast<Cell*>(+one);
    if (!cell->drawn) cell->drawn = std::make_shared<Drawing>();
    if (cell->drawn->fineness == fineness || !begun.insert(cell->drawn.get()).second) continue;
    *cell->drawn = {};
    cells.push_back(cell);
  }
  return cells;
}

namespace {
// The kernel keeps triangles in the faces. They go with this: none may be left for another fineness.
class Triangulation {
 public:
  Triangulation(std::span<QORZRKFace*> faces, const Fineness& fineness) {
    BRep_Builder builder;
    builder.MakeCompound(shape);
    for (auto* face : faces) builder.Add(shape, face->shape);
    if (!faces.empty()) Triangulate(fineness);
    for (auto* face : faces) Draw(*face);
  }

  ~Triangulation() { BRepTools::Clean(shape); }

 private:
  // Where this fails, all else that there is of the body is drawn.
  void Triangulate(const Fineness& fineness) {
    try {
      Shielded([&] { BRepMesh_IncrementalMesh(shape, fineness.sag, false, fineness.angle); });
    } catch (const Standard_Failure&) {
    }
  }

  TopoDS_Compound shape;
};
}  // namespace

static bool IsFlat(const QORZRKFace& face) { return face.carrier->surface->IsKind(STANDARD_TYPE(Geom_Plane)); }

static void DrawCells(QORZRKBody& body, const Fineness& fineness) {
  auto faces = Outdated<QORZRKFace>(body, 2, fineness);
  auto edges = Outdated<QORZRKEdge>(body, 1, fineness);
  auto curved = std::ranges::partition(faces, [](auto* face) { return IsRound(*face) || IsFlat(*face); });
  std::unordered_set<const QORZRKCell*> besideRound;
  for (auto* face : faces)
    if (IsRound(*face))
      for (auto& border : face->Borders()) besideRound.insert(border.cell);
  {
    Triangulation triangles(curved, fineness);
    for (auto* edge : edges) Draw(*edge, fineness, besideRound.contains(edge));
  }
  auto others = std::ranges::partition(
      faces.begin(), curved.begin(), Fill, [](auto* face) -> auto& { return *face; });
  Triangulation triangles(others, fineness);
  for (auto* face : faces) face->drawn->fineness = fineness;
  for (auto* edge : edges) edge->drawn->fineness = fineness;
}

// Normals and turning of the triangles follow the side on which the face has no material.
static void Turn(Drawing& drawn) {
  drawn.isInwards = !drawn.isInwards;
  if (drawn.figure.use_count() > 1) drawn.figure = std::make_shared<QORBodyMesh::Figure>(*drawn.figure);
  for (auto& normal : drawn.figure->normals) normal = -normal;
  for (auto& triangle : drawn.figure->triangles) std::swap(triangle[1], triangle[2]);
}

static std::shared_ptr<const QORBodyMesh> MeshOf(QORZRKBody& body, const Fineness& fineness) {
  DrawCells(body, fineness);
  auto mesh = std::make_shared<QORBodyMesh>();
  for (auto& cell : body.Table()[2]) {
    auto uses = body.UsesOf(cell);
    bool isInwards = !uses.empty() && uses[0].side == 1;
    if (cell->drawn->isInwards != isInwards) Turn(*cell->drawn);
    auto& face = static_cast<QORZRKFace&>(*cell);
    mesh->faces.push_back({HandleOf<QORFace>(&face), cell->drawn->figure});
    // A flat one without triangles is thinner than can be seen.
    if (cell->drawn->figure->triangles.empty() && !IsFlat(face)) mesh->isWhole = false;
  }
  for (auto& cell : body.Table()[1]) {
    mesh->edges.push_back({HandleOf<QOREdge>(static_cast<QORZRKEdge*>(+cell)), cell->drawn->figure});
  }
  for (auto& cell : body.Table()[0]) {
    auto& vertex = static_cast<QORZRKVertex&>(*cell);
    mesh->vertices.push_back({HandleOf<QORVertex>(&vertex), vertex.point->GetPoint()});
  }
  return mesh;
}

std::shared_ptr<const QORBodyMesh> GetBodyMesh(const QORBody_var& handle, double sag, double angle) {
  auto* body = Behind<QORZRKBody>(handle);
  if (!body || body->open) RaiseInput("No body to draw");
  if (!(sag > 0) || !(angle > 0)) RaiseInput("A mesh without a tolerance");
  Fineness fineness{sag, angle};
  auto mesh = body->mesh.lock();
  if (!mesh || body->meshFineness != fineness) {
    mesh = Run([&] { return MeshOf(*body, fineness); });
    body->mesh = mesh;
    body->meshFineness = fineness;
  }
  return mesh;
}
