#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Curve2d.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepGProp.hxx>
#include <BRepGProp_Domain.hxx>
#include <BRepGProp_Face.hxx>
#include <BRepGProp_Sinert.hxx>
#include <BRepGProp_Vinert.hxx>
#include <BRep_Tool.hxx>
#include <GCPnts_AbscissaPoint.hxx>
#include <GProp_GProps.hxx>
#include <GeomAdaptor_Curve.hxx>

#include "geometry/QORMassProperties1D.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/places.h"

using namespace qor::kernel;

namespace qor::kernel {
double VolumeOf(QORZRKBody& body) {
  if (body.volume) return *body.volume;
  double volume = 0;
  for (auto& solid : PartsOf(body.shape, TopAbs_SOLID)) {
    GProp_GProps one;
    BRepGProp::VolumeProperties(solid, one);
    volume += one.Mass();
  }
  body.volume = volume;
  return volume;
}

// The kernel sums up a face at a fixed number of places. That is exact up to lines and conics, but not up to the curves
// in which most round faces meet. Nor is it where a surface has poles: a circle that passes one is no circle as seen in
// the angles of a ball.
static bool HasExactBorder(const TopoDS_Face& face) {
  const GeomAbs_SurfaceType kind = BRepAdaptor_Surface(face, false).GetType();
  const bool hasPoles = kind == GeomAbs_Cone || kind == GeomAbs_Sphere || kind == GeomAbs_Torus;
  return std::ranges::all_of(PartsOf(face, TopAbs_EDGE), [&](const TopoDS_Shape& part) {
    const TopoDS_Edge& edge = TopoDS::Edge(part);
    if (BRep_Tool::Degenerated(edge)) return true;
    return hasPoles ? BRepAdaptor_Curve2d(edge, face).GetType() == GeomAbs_Line
                    : BRepAdaptor_Curve(edge).GetType() <= GeomAbs_Parabola;
  });
}

// Inertias of things far from the origin would lose digits, so they are summed up about a point nearby.
template <class Integral>
static void Sum(const TopoDS_Face& face, GProp_GProps& all, const gp_Pnt& nearby) {
  constexpr double Precision = 1e-8;
  BRepGProp_Face surface(face);
  BRepGProp_Domain border(face);
  all.Add(HasExactBorder(face) ? Integral(surface, border, nearby) : Integral(surface, border, nearby, Precision));
}

static QORMassValues Measure(const QORZRKBody& body) {
  auto walls = PartsOf(body.shape, TopAbs_FACE), corners = PartsOf(body.shape, TopAbs_VERTEX);
  gp_Pnt nearby = corners.empty() ? gp_Pnt() : BRep_Tool::Pnt(TopoDS::Vertex(corners.front()));
  GProp_GProps solids(nearby), faces(nearby);
  for (auto& wall : walls) Sum<BRepGProp_Sinert>(TopoDS::Face(wall), faces, nearby);
  for (auto& solid : PartsOf(body.shape, TopAbs_SOLID))
    for (TopExp_Explorer wall(solid, TopAbs_FACE); wall.More(); wall.Next())
      if (wall.Current().Orientation() <= TopAbs_REVERSED)  // not one that lies within
        Sum<BRepGProp_Vinert>(TopoDS::Face(wall.Current()), solids, nearby);
  if (!(faces.Mass() > 0)) RaiseOperator("The body has no faces");
  auto& heavy = body.Table()[3].empty() ? faces : solids;
  const gp_Mat inertia = heavy.MatrixOfInertia();
  auto column = [&](int i) { return Math(gp_Vec(inertia.Column(i))); };
  return {solids.Mass(), faces.Mass(), Math(heavy.CentreOfMass()), {column(1), column(2), column(3)}};
}

const QORMassValues& MassOf(QORZRKBody& body) {
  if (!body.mass) body.mass = Run([&] { return std::make_shared<const QORMassValues>(Measure(body)); });
  return *body.mass;
}
}  // namespace qor::kernel

void QORMassProperties3D::perform() { values = MassOf(OperandOf(body)); }

QORMassProperties3D* QORDynCreateMassProperties3D(const QORBody_var& body) {
  return body ? new QORMassProperties3D(body) : nullptr;
}

double QORMassProperties1D::GetLengthFromParams(double from, double to) {
  return qor::kernel::Run([&] {
    return GCPnts_AbscissaPoint::Length(GeomAdaptor_Curve(CurveOf(curve)), std::min(from, to), std::max(from, to),
                                        Precision::Confusion());
  });
}

double QORMassProperties1D::GetParamFromLength(double length, double start) {
  return qor::kernel::Run([&] {
    QORCrvLimits range = RangeOf(curve);  // the kernel measures all of the curve, which may be endless
    GeomAdaptor_Curve adaptor(CurveOf(curve), range.low, range.high);
    GCPnts_AbscissaPoint place(Precision::Confusion(), adaptor, length, start);
    if (!place.IsDone()) RaiseOperator("The curve has no such length");
    return place.Parameter();
  });
}

QORMassProperties1D* QORDynCreateMassProperties1D(const QORCurve_var& curve) {
  return curve ? new QORMassProperties1D(curve) : nullptr;
}
