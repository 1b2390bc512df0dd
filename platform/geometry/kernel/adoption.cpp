// Kernel shapes become cells, each of them one object of the container.
#include <BRepLib.hxx>
#include <BRepTools.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_Tool.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Wire.hxx>
#include <deque>
#include <limits>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QORZRKCell* QORZRKContainer::FindCell(const TopoDS_Shape& shape) const {
  auto* found = cells.Seek(shape);
  return found ? *found : nullptr;
}

QORZRKSurface* QORZRKContainer::FindSurface(const Handle(Geom_Surface) & surface) const {
  auto found = surfaces.find(surface.get());
  return found == surfaces.end() ? nullptr : found->second;
}

// A piece of a surface, as merged faces have, is of the same kind as the whole.
static QORZRKSurface* NewSurface(const Handle(Geom_Surface) & surface) {
  switch (GeomAdaptor_Surface(surface).GetType()) {
    case GeomAbs_Plane:
      return new QORZRKPlane(surface);
    case GeomAbs_Cylinder:
      return new QORZRKCylinder(surface);
    case GeomAbs_Cone:
      return new QORZRKCone(surface);
    case GeomAbs_Sphere:
      return new QORZRKSphere(surface);
    case GeomAbs_Torus:
      return new QORZRKTorus(surface);
    case GeomAbs_SurfaceOfRevolution:
      return new QORZRKRevolutionSurface(surface);
    case GeomAbs_SurfaceOfExtrusion:
      return new QORZRKTabulatedCylinder(surface);
    case GeomAbs_BezierSurface:
    case GeomAbs_BSplineSurface:
      return new QORZRKBSplineSurface(surface);
    default:
      return new QORZRKFreeSurface(surface);
  }
}

QORZRKSurface* QORZRKContainer::SurfaceOn(const Handle(Geom_Surface) & surface) {
  auto* known = FindSurface(surface);
  if (known && !known->alive) Enter(*known);
  return known ? known : AddSurface(NewSurface(surface));
}

QORZRKSurface* QORZRKContainer::AddSurface(QORZRKSurface* surface) {
  surfaces[surface->surface.get()] = surface;
  return Add(surface);
}

static QORZRKCell* NewVertex(const TopoDS_Vertex& vertex, QORZRKContainer& container) {
  return new QORZRKVertex(vertex, container.Add(new QORZRKMacroPoint(Math(BRep_Tool::Pnt(vertex)))));
}

static QORZRKCell* NewEdge(const TopoDS_Edge& edge, QORZRKContainer& container) {
  TopoDS_Vertex first, last;
  TopExp::Vertices(edge, first, last);
  if (first.IsNull() || last.IsNull()) RaiseOperator("An edge without ends");
  return new QORZRKEdge(edge, container.Add(NewEdgeCurve(edge)), static_cast<QORZRKVertex*>(container.CellOn(first)),
                        static_cast<QORZRKVertex*>(container.CellOn(last)));
}

// Endless unless it is made of lines and circles.
static double LengthOf(const TopoDS_Shape& wire) {
  double length = 0;
  for (TopoDS_Iterator part(wire); part.More(); part.Next()) {
    if (part.Value().ShapeType() != TopAbs_EDGE) return std::numeric_limits<double>::infinity();
    TopLoc_Location place;
    double first, last;
    auto& curve = BRep_Tool::Curve(TopoDS::Edge(part.Value()), place, first, last);
    auto* circle = dynamic_cast<const Geom_Circle*>(curve.get());
    if (!circle && !dynamic_cast<const Geom_Line*>(curve.get())) return std::numeric_limits<double>::infinity();
    length += (last - first) * (circle ? circle->Radius() : 1);
  }
  return length;
}

// The kernel's own search measures what every wire covers. In a plane, one that is shorter than the way across another
// does not lie around that, and a plate may have hundreds of bores.
static TopoDS_Wire OuterWireOf(const TopoDS_Face& face) {
  const bool isFlat = BRep_Tool::Surface(face)->DynamicType() == STANDARD_TYPE(Geom_Plane);
  if (!isFlat || face.NbChildren() == 1) return BRepTools::OuterWire(face);
  TopoDS_Wire outer;
  gp_XY low, high;
  for (TopExp_Explorer walk(face, TopAbs_WIRE); walk.More(); walk.Next()) {
    if (!outer.IsNull() && LengthOf(walk.Current()) < (high - low).Modulus()) continue;
    auto& wire = TopoDS::Wire(walk.Current());
    double u1, u2, v1, v2;
    BRepTools::UVBounds(face, wire, u1, u2, v1, v2);
    if (!outer.IsNull() && (u1 > low.X() || u2 < high.X() || v1 > low.Y() || v2 < high.Y())) continue;
    outer = wire;
    low = {u1, v1};
    high = {u2, v2};
  }
  return outer;
}

// The edges around a face as the kernel runs through them, the outer wire first.
static std::vector<TopoDS_Edge> EdgesAround(const TopoDS_Face& face) {
  std::vector<TopoDS_Edge> edges;
  auto append = [&](const TopoDS_Wire& wire) {
    std::size_t before = edges.size(), count = std::size_t(wire.NbChildren());
    if (count > 1)
      for (BRepTools_WireExplorer walk(wire, face); walk.More(); walk.Next()) edges.push_back(walk.Current());
    if (edges.size() - before == count) return;
    edges.resize(before);  // a single edge, or a wire that the kernel cannot run through: as it lists them
    for (TopoDS_Iterator part(wire); part.More(); part.Next()) edges.push_back(TopoDS::Edge(part.Value()));
  };
  TopoDS_Wire outer = OuterWireOf(face);
  if (!outer.IsNull()) append(outer);
  for (TopExp_Explorer wire(face, TopAbs_WIRE); wire.More(); wire.Next())
    if (!wire.Current().IsSame(outer)) append(TopoDS::Wire(wire.Current()));
  return edges;
}

// A seam closes its surface: the face has it on both sides.
static bool IsSeam(const TopoDS_Edge& edge, const TopoDS_Face& face, const std::vector<TopoDS_Edge>& around) {
  return BRep_Tool::IsClosed(edge, face) &&
         std::count_if(around.begin(), around.end(), [&](auto& other) { return other.IsSame(edge); }) == 2;
}

static QORZRKCell* NewFace(const TopoDS_Face& face, QORZRKContainer& container) {
  std::deque<QORZRKCell::Border> left;  // from which the first ones are taken
  std::vector<QORZRKCell::Border> borders;
  auto around = EdgesAround(face);
  for (auto& edge : around) BRepLib::BuildCurve3d(edge);  // also of seams: they may have one on the surface only
  for (auto& edge : around)
    if (!BRep_Tool::Degenerated(edge) && !IsSeam(edge, face, around))
      left.push_back({container.CellOn(edge), short(edge.Orientation() == TopAbs_REVERSED ? -1 : 1), 0});

  // Without seams a wire of the kernel falls apart into several loops.
  auto end = [](const QORZRKCell::Border& border, bool last) {
    return +static_cast<QORZRKEdge*>(+border.cell)->ends[(border.side > 0) == last];
  };
  for (int loop = 1; !left.empty(); ++loop) {
    auto next = left.begin();
    const QORZRKVertex* start = end(*next, false);
    while (next != left.end()) {
      next->loop = loop;
      borders.push_back(*next);
      next = left.erase(next);
      const QORZRKVertex* reached = end(borders.back(), true);
      if (reached == start) break;
      auto follows = [&](auto& border) { return end(border, false) == reached; };
      auto found = std::find_if(next, left.end(), follows);
      next = found != left.end() ? found : std::find_if(left.begin(), left.end(), follows);
    }
  }
  return new QORZRKFace(face, container.SurfaceOn(BRep_Tool::Surface(face)), std::move(borders));
}

static QORZRKCell* NewVolume(const TopoDS_Solid& solid, QORZRKContainer& container) {
  std::vector<QORZRKCell::Border> borders;
  std::unordered_map<QORZRKCell*, std::size_t> places;
  int shells = 0;
  for (TopoDS_Iterator shell(solid); shell.More(); shell.Next()) {
    ++shells;
    for (TopExp_Explorer face(shell.Value(), TopAbs_FACE); face.More(); face.Next()) {
      auto orientation = face.Current().Orientation();
      short side = orientation == TopAbs_FORWARD ? -1 : orientation == TopAbs_REVERSED ? 1 : 2;
      auto* cell = container.CellOn(face.Current());
      auto [place, first] = places.emplace(cell, borders.size());
      if (first)
        borders.push_back({cell, side, shells});
      else
        borders[place->second].side = 2;  // material on both sides
    }
  }
  return new QORZRKVolume(solid, std::move(borders));
}

QORZRKCell* QORZRKContainer::CellOn(const TopoDS_Shape& oriented) {
  auto* known = FindCell(oriented);
  if (known && !known->alive) Enter(*known);
  if (known) return known;
  TopoDS_Shape shape = oriented.Oriented(TopAbs_FORWARD);
  auto make = [&]() -> QORZRKCell* {
    switch (shape.ShapeType()) {
      case TopAbs_VERTEX:
        return NewVertex(TopoDS::Vertex(shape), *this);
      case TopAbs_EDGE:
        return NewEdge(TopoDS::Edge(shape), *this);
      case TopAbs_FACE:
        return NewFace(TopoDS::Face(shape), *this);
      case TopAbs_SOLID:
        return NewVolume(TopoDS::Solid(shape), *this);
      default:
        RaiseInput("No cell of the kernel");
    }
  };
  auto* cell = Add(make());
  cells.Bind(shape, cell);
  return cell;
}

QORZRKBody* QORZRKContainer::BodyOn(const TopoDS_Shape& shape) {
  if (shape.IsNull()) RaiseOperator("No shape to make a body of");
  auto* body = Add(new QORZRKBody);
  try {
    Run([&] { body->Complete(shape); });
  } catch (QORError*) {
    Remove(*body);
    throw;
  }
  return body;
}
