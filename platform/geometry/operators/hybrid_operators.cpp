#include "geometry/hybrid_operators.h"
#include "geometry/kernel/kernel.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Section.hxx>
#include <BRepAlgo_NormalProjection.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepBuilderAPI_Transform.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRepGProp.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepTopAdaptor_FClass2d.hxx>
#include <BRep_Tool.hxx>
#include <GProp_GProps.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <IntCurvesFace_ShapeIntersector.hxx>
#include <TopoDS.hxx>
#include <gp_Lin.hxx>

#include "geometry/operators/origins.h"
#include "geometry/operators/profile.h"
#include "geometry/operators/wires.h"

using namespace qor::kernel;

void QORHybWireAssembly::perform() {
  Wires edges;
  for (auto& wire : wires)
    for (auto& domain : OperandOf(wire).domains) {
      if (domain->dimension != 1) RaiseInput("Only wires can be assembled");
      for (auto& member : domain->members)
        edges.Add(TopoDS::Edge(member.cell->shape.Oriented(member.orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD)),
                  {member.cell});
    }
  result = edges.Build(factory, JournalOr(journal));
}

static void Cross(BRepAlgoAPI_Section& section, const TopoDS_Shape& shape, const TopoDS_Shape& other) {
  section.Init1(shape);
  section.Init2(other);
  section.Approximation(true);
  section.ComputePCurveOn1(true);
  section.ComputePCurveOn2(true);
  Shielded([&] { section.Build(); });
  if (!section.IsDone()) RaiseOperator("The bodies could not be crossed");
}

void QORHybIntersect::perform() {
  auto &one = OperandOf(first), &other = OperandOf(second);
  auto section = MakeAlgorithm<BRepAlgoAPI_Section>(one.shape, other.shape, false);
  Cross(*section, one.shape, other.shape);
  Wires edges;
  for (auto& edge : PartsOf(section->Shape(), TopAbs_EDGE)) {
    TopoDS_Shape faces[2];
    section->HasAncestorFaceOn1(edge, faces[0]);
    section->HasAncestorFaceOn2(edge, faces[1]);
    std::vector<QORZRKCell*> sources;
    if (auto* cell = one.container->FindCell(faces[0])) sources.push_back(cell);
    if (auto* cell = other.container->FindCell(faces[1])) sources.push_back(cell);
    edges.Add(TopoDS::Edge(edge), std::move(sources));
  }
  result = edges.Build(factory, JournalOr(journal));
}

void QORShellFromClosedWire::perform() {
  auto& profile = OperandOf(wire);
  SweptProfile swept = SweptShapeOf(profile);
  result = MakeResult(factory, swept.shape);
  for (auto& domain : OperandOf(result).domains)
    if (domain->dimension == 2)
      continue;
    else {
      result->remove();
      RaiseOperator("The wire bounds no flat face");
    }
  auto* told = JournalOr(journal);
  if (!told) return;
  Origins pieces;
  for (auto& edge : profile.Table()[1])
    for (auto& piece : swept.PiecesOf(*edge)) pieces.Tell(JournalModification, edge, piece);
  pieces.Write(*told, OperandOf(result));
  for (auto& face : OperandOf(result).Table()[2]) {
    QORListValQORGeometry_var around;
    for (auto& edge : face->boundary()) around.Append(edge);
    told->Report(JournalCreation, around, {HandleOf<QORGeometry>(static_cast<QORCell*>(+face))});
  }
}

namespace {
// Looks at a support along a direction, or square to its faces when there is none.
class Sight {
 public:
  Sight(const TopoDS_Shape& support, const std::optional<QORMathDirection>& along) : support(support) {
    if (along) direction = gp_Dir(Kernel(QORMathVector(*along)));
  }

  struct Place {
    gp_Pnt point;
    TopoDS_Face face;
    double u, v, distance;
  };

  // What is seen from a point: one place, or the same one on several faces that meet there.
  std::vector<Place> From(const gp_Pnt& eye) const {
    std::vector<Place> places = direction ? Hits(eye) : Feet(eye);
    auto nearer = [](const Place& a, const Place& b) { return a.distance < b.distance; };
    auto nearest = std::min_element(places.begin(), places.end(), nearer);
    if (nearest == places.end()) return {};
    gp_Pnt seen = nearest->point;
    std::erase_if(places, [&](auto& place) { return place.point.Distance(seen) > Resolution; });
    return places;
  }

  // The images of an edge that nothing else of the support hides.
  std::vector<TopoDS_Edge> ImagesOf(const TopoDS_Edge& edge) const {
    std::vector<TopoDS_Edge> images = direction ? Shadows(edge) : Projections(edge);
    std::erase_if(images, [&](auto& image) { return IsHidden(image, edge); });
    return images;
  }

 private:
  std::vector<Place> Hits(const gp_Pnt& eye) const {
    IntCurvesFace_ShapeIntersector search;
    search.Load(support, Precision::Confusion());
    search.Perform(gp_Lin(eye, *direction), -Precision::Infinite(), Precision::Infinite());
    std::vector<Place> places;
    for (int i = 1; i <= search.NbPnt(); ++i)
      places.push_back(
          {search.Pnt(i), search.Face(i), search.UParameter(i), search.VParameter(i), std::abs(search.WParameter(i))});
    return places;
  }

  std::vector<Place> Feet(const gp_Pnt& eye) const {
    std::vector<Place> places;
    for (auto& part : PartsOf(support, TopAbs_FACE)) {
      TopoDS_Face face = TopoDS::Face(part);
      BRepTopAdaptor_FClass2d borders(face, Precision::Confusion());
      GeomAPI_ProjectPointOnSurf search(eye, BRep_Tool::Surface(face));
      for (int i = 1; i <= search.NbPoints(); ++i) {
        Place place{search.Point(i), face, 0, 0, search.Distance(i)};
        search.Parameters(i, place.u, place.v);
        if (borders.Perform({place.u, place.v}) != TopAbs_OUT) places.push_back(place);
      }
    }
    return places;
  }

  std::vector<TopoDS_Edge> Projections(const TopoDS_Edge& edge) const {
    auto projection = MakeAlgorithm<BRepAlgo_NormalProjection>(support);
    projection->SetParams(1e-5, 1e-6, GeomAbs_C2, 14, 64);
    projection->Add(edge);
    Shielded([&] { projection->Build(); });
    std::vector<TopoDS_Edge> images;
    for (auto& image : PartsOf(projection->Projection(), TopAbs_EDGE)) images.push_back(TopoDS::Edge(image));
    return images;
  }

  // Where the support crosses the wall that the edge raises along the direction, both ways.
  std::vector<TopoDS_Edge> Shadows(const TopoDS_Edge& edge) const {
    Bnd_Box bounds;
    BRepBndLib::Add(support, bounds);
    BRepBndLib::Add(edge, bounds);
    gp_Vec reach = gp_Vec(*direction) * (std::sqrt(bounds.SquareExtent()) + 1);
    gp_Trsf back;
    back.SetTranslation(-reach);
    TopoDS_Shape wall = BRepPrimAPI_MakePrism(BRepBuilderAPI_Transform(edge, back, true).Shape(), reach * 2).Shape();
    GProp_GProps area;
    BRepGProp::SurfaceProperties(wall, area);
    if (area.Mass() < Precision::Confusion()) return {};  // it runs along the direction
    auto section = MakeAlgorithm<BRepAlgoAPI_Section>(support, wall, false);
    Cross(*section, support, wall);
    std::vector<TopoDS_Edge> images;
    for (auto& image : PartsOf(section->Shape(), TopAbs_EDGE)) images.push_back(TopoDS::Edge(image));
    return images;
  }

  // Looks back from the middle of the image to the edge, and from there to the nearest place.
  bool IsHidden(const TopoDS_Edge& image, const TopoDS_Edge& edge) const {
    BRepAdaptor_Curve curve(image);
    gp_Pnt middle = curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2);
    gp_Dir back = direction ? *direction : NormalAt(middle);
    BRepExtrema_DistShapeShape way(BRepBuilderAPI_MakeEdge(gp_Lin(middle, back), -ModelSize, ModelSize).Edge(), edge);
    if (!way.IsDone() || !way.NbSolution()) return false;
    gp_Pnt eye = way.PointOnShape2(1);
    auto seen = From(eye);
    return !seen.empty() && seen[0].distance < eye.Distance(middle) - Resolution;
  }

  gp_Dir NormalAt(const gp_Pnt& point) const {
    Place place = Feet(point).at(0);
    for (auto& other : Feet(point))
      if (other.distance < place.distance) place = other;
    BRepAdaptor_Surface surface(place.face);
    gp_Pnt there;
    gp_Vec u, v;
    surface.D1(place.u, place.v, there, u, v);
    return u ^ v;
  }

  TopoDS_Shape support;
  std::optional<gp_Dir> direction;
};
}  // namespace

void QORHybProject::perform() {
  auto &source = OperandOf(body), &onto = OperandOf(support);
  Sight sight(onto.shape, direction);
  Wires images;
  for (auto& domain : source.domains)
    for (auto& member : domain->members) {
      if (domain->dimension == 0) {
        auto places = sight.From(BRep_Tool::Pnt(TopoDS::Vertex(member.cell->shape)));
        if (places.empty()) continue;
        QORVertex_var image = MakeCell(factory, BRepBuilderAPI_MakeVertex(places[0].point).Vertex());
        for (auto& place : places) {
          QORSurface_var surface = qor::kernel::SurfaceOf(factory, BRep_Tool::Surface(place.face));
          AddPoint(image, factory->createPointOnSurface(surface, {place.u, place.v}));
        }
        images.Add(image, member.cell);
      } else if (domain->dimension == 1) {
        for (auto& image : sight.ImagesOf(TopoDS::Edge(member.cell->shape))) images.Add(image, {member.cell});
      }
    }
  result = images.Build(factory, JournalOr(journal));
}

template <class Operator, class... Given>
static Operator* Made(const QORGeoFactory_var& factory, const QORBody_var& body, const Given&... given) {
  return factory && body ? new Operator(factory, body, given...) : nullptr;
}

QORHybWireAssembly* CreateHybWireAssembly(const QORGeoFactory_var& factory, const QORListValQORBody_var& wires,
                                          QORZRKJournalList* journal) {
  return factory ? new QORHybWireAssembly(factory, wires, journal) : nullptr;
}

QORHybProject* CreateHybProject(const QORGeoFactory_var& factory, const QORBody_var& body, const QORBody_var& support,
                                const QORMathDirection* direction, QORZRKJournalList* journal) {
  return support ? Made<QORHybProject>(factory, body, support, direction, journal) : nullptr;
}

QORHybIntersect* CreateHybIntersect(const QORGeoFactory_var& factory, const QORBody_var& first,
                                    const QORBody_var& second, QORZRKJournalList* journal) {
  return second ? Made<QORHybIntersect>(factory, first, second, journal) : nullptr;
}

QORShellFromClosedWire* CreateShellFromClosedWire(const QORGeoFactory_var& factory, const QORBody_var& wire,
                                                  QORZRKJournalList* journal) {
  return Made<QORShellFromClosedWire>(factory, wire, journal);
}

QORFrFTopologicalSweep* CreateFrFTopologicalSweep(const QORGeoFactory_var& factory, const QORBody_var& profile,
                                                  const QORBody_var& guide, QORZRKJournalList* journal, int, int) {
  return guide ? Made<QORFrFTopologicalSweep>(factory, profile, guide, journal) : nullptr;
}
