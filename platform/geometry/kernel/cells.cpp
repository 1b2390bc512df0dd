#include "geometry/kernel/cells.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBndLib.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepTools.hxx>
#include <BRepTopAdaptor_FClass2d.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <GeomLib.hxx>
#include <IntTools_Context.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <unordered_set>

#include "NumKit/QORMathBox.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKCell, Implementation, "QORTopologicalObjects")
QOR_REGISTER(QORZRKVertex, Implementation, "QORTopologicalObjects")
QOR_ANSWERS(QORZRKVertex, QORVertex)
QOR_REGISTER(QORZRKEdge, Implementation, "QORTopologicalObjects")
QOR_ANSWERS(QORZRKEdge, QOREdge)
QOR_REGISTER(QORZRKFace, Implementation, "QORTopologicalObjects")
QOR_ANSWERS(QORZRKFace, QORFace)
QOR_REGISTER(QORZRKVolume, Implementation, "QORTopologicalObjects")
QOR_ANSWERS(QORZRKVolume, QORCell)

QORZRKCell::~QORZRKCell() {
  if (container) container->ForgetCell(shape);
}

std::vector<QORZRKObject*> QORZRKCell::Uses() const {
  std::vector<QORZRKObject*> used;
  for (auto& border : borders) used.push_back(border.cell);
  auto sorted = used;
  std::ranges::sort(sorted);
  if (std::ranges::adjacent_find(sorted) == sorted.end()) return used;
  std::unordered_set<const QORZRKObject*> met;  // of an edge within a face, for one
  std::erase_if(used, [&](auto* cell) { return !met.insert(cell).second; });
  return used;
}

QORListValQORCell_var QORZRKCell::boundary() {
  QORListValQORCell_var cells;
  for (auto* cell : QORZRKCell::Uses()) cells.Append(HandleOf<QORCell>(static_cast<QORZRKCell*>(cell)));
  return cells;
}

QORListVal<QORBoundedCell> QORZRKCell::bounded(const QORBody_var& body) {
  auto* holder = Behind<QORZRKBody>(body);
  if (!holder) RaiseInput("No body to look in");
  QORListVal<QORBoundedCell> cells;
  for (auto& use : holder->UsesOf(this)) cells.Append({HandleOf<QORCell>(use.by), use.side});
  return cells;
}

QORListValQORDomain_var QORZRKCell::boundingDomains() {
  QORListValQORDomain_var domains;
  for (std::size_t from = 0, to; from < borders.size(); from = to) {
    std::vector<QORZRKDomain::Member> members;
    for (to = from; to < borders.size() && borders[to].loop == borders[from].loop; ++to)
      members.push_back({borders[to].cell, borders[to].side});
    int dimension = members[0].cell->GetDimension();
    domains.Append(HandleOf<QORDomain>(+Owned(new QORZRKDomain(dimension, std::move(members)))));
  }
  return domains;
}

QORMathBox QORZRKCell::box() { return BoxOf(shape); }

int QORZRKCell::check() { return CountErrors(shape); }

QORPoint_var QORZRKVertex::nextPoint(const QORPoint_var& previous) {
  if (point->points.empty()) return previous ? QORPoint_var() : HandleOf<QORPoint>(+point);
  std::vector<QORPoint_var> points;  // without those that were removed
  std::copy_if(point->points.begin(), point->points.end(), std::back_inserter(points), [](auto& p) { return bool(p); });
  auto next = points.begin();
  if (previous) {
    next = std::find(points.begin(), points.end(), previous);
    if (next != points.end()) ++next;
  }
  return next == points.end() ? QORPoint_var() : *next;
}

// The vertex that merely closes an edge bounds nothing.
static std::vector<QORZRKCell::Border> EndsOf(QORZRKVertex* first, QORZRKVertex* last) {
  if (first == last) return {};
  return {{first, 1, 1}, {last, -1, 2}};
}

QORZRKEdge::QORZRKEdge(const TopoDS_Edge& edge, QORZRKEdgeCurve* carrier, QORZRKVertex* first, QORZRKVertex* last)
    : Answers(edge, EndsOf(first, last)), carrier(carrier), ends{first, last} {}

void QORZRKEdge::Replace(QORZRKVertex* end, QORZRKVertex* by) {
  TopoDS_Shape edge = shape;
  if (!edge.Free()) RaiseInput("The edge belongs to a complete body");
  Ref<QORZRKVertex> kept(end);
  for (auto* used : Uses()) --used->users;
  for (int i : {0, 1}) {
    if (ends[i] != end) continue;
    auto orientation = i ? TopAbs_REVERSED : TopAbs_FORWARD;
    BRep_Builder builder;
    builder.Remove(edge, end->shape.Oriented(orientation));
    builder.Add(edge, by->shape.Oriented(orientation));
    ends[i] = by;
  }
  borders = EndsOf(ends[0], ends[1]);
  for (auto* used : Uses()) ++used->users;
}

QORVertex_var QORZRKEdge::vertex(int which) {
  return which == 1 || which == 2 ? HandleOf<QORVertex>(+ends[which - 1]) : QORVertex_var();
}

std::vector<QORZRKObject*> QORZRKEdge::Uses() const {
  std::vector<QORZRKObject*> used{carrier, ends[0]};
  if (!IsClosed()) used.push_back(ends[1]);
  return used;
}

namespace {
// One face along an edge: its normal there, turned so that faces that continue each other agree.
class Flank {
 public:
  Flank(const QORZRKEdge& edge, const QORFace_var& handle) {
    auto* face = Behind<QORZRKFace>(handle);
    if (!face) RaiseInput("No face beside the edge");
    for (auto& border : face->Borders())
      if (border.cell == &edge) sense = border.side;
    if (!sense) RaiseForeignCell();
    auto orientation = sense > 0 ? TopAbs_FORWARD : TopAbs_REVERSED;
    surface = face->carrier->surface;
    image = BRep_Tool::CurveOnSurface(TopoDS::Edge(edge.shape.Oriented(orientation)), face->Shape(), first, last);
    if (image.IsNull()) RaiseOperator("An edge without a curve on its face");
  }

  gp_Vec NormalAt(double share) const {
    gp_Dir normal;
    GeomLib::NormEstim(surface, image->Value(first + share * (last - first)), Precision::Confusion(), normal);
    return gp_Vec(normal) * sense;
  }

 private:
  int sense = 0;
  Handle(Geom_Surface) surface;
  Handle(Geom2d_Curve) image;
  double first, last;
};
}  // namespace

int QORZRKEdge::sharpness(const QORFace_var& face1, const QORFace_var& face2, int, int) {
  return Run([&] {
    Flank one(*this, face1), other(*this, face2);
    for (double share : {0.02, 0.26, 0.5, 0.74, 0.98})  // not at the very ends, where a surface may have a pole
      if (one.NormalAt(share).Angle(-other.NormalAt(share)) > SmoothAngle) return 1;
    return 0;
  });
}

QORSurLimits QORZRKFace::limits() {
  if (!range)
    Run([&] {
      double u1, u2, v1, v2;
      BRepTools::UVBounds(Shape(), u1, u2, v1, v2);
      range.emplace(QORSurParam(u1, v1), QORSurParam(u2, v2));
    });
  return *range;
}

// The kernel's search overlooks narrow faces. A little off the middle of one of its edges there is always a point.
static gp_Pnt PointBesideBorder(const QORZRKFace& face) {
  BRepTopAdaptor_FClass2d classifier(face.Shape(), Precision::PConfusion());
  for (double step = 0.25; step > 1e-6; step /= 4)
    for (auto& border : face.Borders()) {
      double first, last;
      Handle(Geom2d_Curve) image =
          BRep_Tool::CurveOnSurface(TopoDS::Edge(border.cell->shape), face.Shape(), first, last);
      gp_Pnt2d middle;
      gp_Vec2d along;
      image->D1((first + last) / 2, middle, along);
      for (int side : {1, -1}) {
        gp_Pnt2d place = middle.Translated(along.GetNormal() * (side * step * (last - first)));
        if (classifier.Perform(place) == TopAbs_IN) return face.carrier->surface->Value(place.X(), place.Y());
      }
    }
  RaiseOperator("No point inside the face");
}

QORMathPoint QORZRKFace::centre() {
  return Run([&] {
    QORSurLimits range = limits();
    gp_Pnt2d middle((range.low.u + range.high.u) / 2, (range.low.v + range.high.v) / 2);
    if (BRepTopAdaptor_FClass2d(Shape(), Precision::PConfusion()).Perform(middle) == TopAbs_IN)
      return Math(carrier->surface->Value(middle.X(), middle.Y()));
    gp_Pnt inside;
    int failure = 1;
    Shielded([&] {
      gp_Pnt2d parameters;
      failure = BOPTools_AlgoTools3D::PointInFace(Shape(), inside, parameters, new IntTools_Context);
    });
    return Math(failure ? PointBesideBorder(*this) : inside);
  });
}

QORListVal<QORFaceBorder> QORZRKFace::borders() {
  return Run([&] {
    QORListVal<QORFaceBorder> all;
    for (auto& border : Borders()) {
      auto* edge = static_cast<QORZRKEdge*>(+border.cell);
      auto oriented = TopoDS::Edge(edge->shape.Oriented(border.side > 0 ? TopAbs_FORWARD : TopAbs_REVERSED));
      double first, last;
      Handle(Geom2d_Curve) image = BRep_Tool::CurveOnSurface(oriented, Shape(), first, last);
      QORPCurve_var curve = edge->carrier->ImageOn(HandleOf<QORSurface>(+carrier), image);
      all.Append({HandleOf<QOREdge>(edge), curve, first, last, border.side, border.loop});
    }
    return all;
  });
}

std::vector<QORZRKObject*> QORZRKFace::Uses() const {
  auto used = QORZRKCell::Uses();
  used.push_back(carrier);
  return used;
}

namespace qor::kernel {
// Cells between straight or ruled borders lie within the box of these borders; only other faces add to it.
static bool Bulges(const TopoDS_Face& face) {
  switch (GeomAdaptor_Surface(BRep_Tool::Surface(face)).GetType()) {
    case GeomAbs_Plane:
    case GeomAbs_Cylinder:
    case GeomAbs_Cone:
    case GeomAbs_SurfaceOfExtrusion:
      return false;
    default:
      return true;
  }
}

QORMathBox BoxOf(const TopoDS_Shape& shape) {
  return Run([&] {
    Bnd_Box bounds;
    for (auto& vertex : PartsOf(shape, TopAbs_VERTEX)) bounds.Add(BRep_Tool::Pnt(TopoDS::Vertex(vertex)));
    for (auto& edge : PartsOf(shape, TopAbs_EDGE)) {
      double first, last;
      Handle(Geom_Curve) curve = BRep_Tool::Curve(TopoDS::Edge(edge), first, last);
      if (!curve.IsNull()) BndLib_Add3dCurve::AddOptimal(GeomAdaptor_Curve(curve), first, last, 0, bounds);
    }
    for (auto& face : PartsOf(shape, TopAbs_FACE))
      if (Bulges(TopoDS::Face(face))) BRepBndLib::AddOptimal(face, bounds, false, false);
    bounds.SetGap(0);
    return Math(bounds);
  });
}

static int CountFaultyParts(const TopoDS_Shape& shape) {
  BRepCheck_Analyzer analyzer(shape);
  if (analyzer.IsValid()) return 0;
  int errors = 0;
  for (auto kind : {TopAbs_SOLID, TopAbs_SHELL, TopAbs_FACE, TopAbs_WIRE, TopAbs_EDGE, TopAbs_VERTEX})
    for (auto& part : PartsOf(shape, kind)) errors += !analyzer.IsValid(part);
  return std::max(errors, 1);
}

int CountErrors(const TopoDS_Shape& shape) {
  int errors = 0;
  Run([&] { Shielded([&] { errors = CountFaultyParts(shape); }); });
  return errors;
}
}  // namespace qor::kernel
