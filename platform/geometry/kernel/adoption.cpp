// Kernel shapes become cells, each of them one object of the container.
#include <BRepLib.hxx>
#include <BRepTools_WireExplorer.hxx>
#include <BRep_Tool.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Wire.hxx>
#include <array>
#include <deque>
#include <memory_resource>
#include <unordered_map>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/outer_wire.h"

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

// The kernel's own walk takes long to prepare. Most wires are short and pass each vertex once, so that only one edge
// can follow another. Of other wires not all edges are answered.
static std::vector<TopoDS_Edge> FollowEnds(const std::vector<TopoDS_Edge>& wire) {
  constexpr std::size_t Short = 12;
  if (wire.size() > Short) return {};
  std::array<TopoDS_Vertex, Short> starts, ends;
  for (std::size_t i = 0; i < wire.size(); ++i) TopExp::Vertices(wire[i], starts[i], ends[i], true);
  std::vector<TopoDS_Edge> run;
  std::size_t at = 0;
  do {
    run.push_back(wire[at]);
    auto follows = [&end = ends[at]](auto& start) { return start.IsSame(end); };
    if (std::ranges::count_if(starts, follows) != 1) return {};
    at = std::size_t(std::ranges::find_if(starts, follows) - starts.begin());
  } while (at && run.size() < wire.size());
  return at ? std::vector<TopoDS_Edge>() : run;
}

static std::vector<TopoDS_Edge> EdgesOf(const TopoDS_Wire& wire, const TopoDS_Face& face) {
  std::vector<TopoDS_Edge> listed;
  for (TopoDS_Iterator part(wire); part.More(); part.Next()) listed.push_back(TopoDS::Edge(part.Value()));
  if (listed.size() < 2) return listed;
  std::vector<TopoDS_Edge> run = FollowEnds(listed);
  if (run.size() == listed.size()) return run;
  run.clear();
  for (BRepTools_WireExplorer walk(wire, face); walk.More(); walk.Next()) run.push_back(walk.Current());
  return run.size() == listed.size() ? run : listed;  // the kernel cannot run through each wire
}

// The edges around a face as the kernel runs through them, the outer wire first.
static std::vector<TopoDS_Edge> EdgesAround(const TopoDS_Face& face) {
  std::vector<TopoDS_Edge> edges;
  auto append = [&](const TopoDS_Wire& wire) { std::ranges::copy(EdgesOf(wire, face), std::back_inserter(edges)); };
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
  const Handle(Geom_Surface) surface = BRep_Tool::Surface(face);
  const bool isFlat = surface->IsKind(STANDARD_TYPE(Geom_Plane));  // then there are no seams
  for (auto& edge : around) BRepLib::BuildCurve3d(edge);  // also of seams: they may have one on the surface only
  for (auto& edge : around)
    if (!BRep_Tool::Degenerated(edge) && (isFlat || !IsSeam(edge, face, around)))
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
  return new QORZRKFace(face, container.SurfaceOn(surface), std::move(borders));
}

static QORZRKCell* NewVolume(const TopoDS_Solid& solid, QORZRKContainer& container) {
  std::vector<QORZRKCell::Border> borders;
  std::pmr::monotonic_buffer_resource memory;  // one block for many faces
  std::pmr::unordered_map<QORZRKCell*, std::size_t> places(&memory);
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
