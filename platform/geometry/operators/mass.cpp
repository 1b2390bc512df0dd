#include <BRepGProp.hxx>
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
static GProp_GProps SolidsOf(const TopoDS_Shape& shape) {
  GProp_GProps all;
  for (auto& solid : PartsOf(shape, TopAbs_SOLID)) {
    GProp_GProps one;
    BRepGProp::VolumeProperties(solid, one);
    all.Add(one);
  }
  return all;
}

double VolumeOf(QORZRKBody& body) {
  if (!body.volume) body.volume = body.mass ? body.mass->volume : SolidsOf(body.shape).Mass();
  return *body.volume;
}

static QORMassValues Measure(const QORZRKBody& body) {
  GProp_GProps solids = SolidsOf(body.shape), faces;
  BRepGProp::SurfaceProperties(body.shape, faces);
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
