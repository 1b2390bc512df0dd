#include "geometry/kernel/kernel.h"

#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>

#include "NumKit/QORMathBox.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/kernel/QORZRKContainer.h"

namespace qor::kernel {
static QORZRKContainer& ContainerOf(const QORGeoFactory_var& factory) {
  auto* container = dynamic_cast<QORZRKContainer*>(factory.Get());
  if (!container) RaiseInput("No geometry container");
  return *container;
}

TopoDS_Shape ShapeOf(const QORGeometry_var& bodyOrCell) {
  if (auto* body = Behind<QORZRKBody>(bodyOrCell)) return body->shape;
  if (auto* cell = Behind<QORZRKCell>(bodyOrCell)) return cell->shape;
  RaiseInput("Neither a body nor a cell");
}

Handle(Geom_Surface) SurfaceOf(const QORSurface_var& surface) {
  if (auto* own = Behind<QORZRKSurface>(surface)) return own->surface;
  if (QORPlane_var plane = surface) return new Geom_Plane(Kernel(plane->GetMathPlane()));
  RaiseInput("No surface that can be built on");
}

Handle(Geom_Curve) CurveOf(const QORCurve_var& curve) {
  if (auto* own = Behind<QORZRKCurve>(curve)) return own->curve;
  if (QORLine_var line = curve) return new Geom_Line(Kernel(line->GetOrigin()), gp_Dir(Kernel(line->GetDirection())));
  if (QORCircle_var circle = curve) return new Geom_Circle(Kernel(circle->plane()).Ax2(), circle->radius());
  RaiseInput("No curve that can be built on");
}

Handle(Geom2d_Curve) CurveOf(const QORPCurve_var& curve) {
  if (auto* own = Behind<QORZRKPCurve>(curve)) return own->curve;
  RaiseInput("No p-curve that can be built on");
}

QORBody_var MakeBody(const QORGeoFactory_var& factory, const TopoDS_Shape& shape) {
  return HandleOf<QORBody>(ContainerOf(factory).BodyOn(shape));
}

QORCell_var CellOf(const QORGeoFactory_var& factory, const TopoDS_Shape& shape) {
  return HandleOf<QORCell>(ContainerOf(factory).FindCell(shape));
}

QORSurface_var SurfaceOf(const QORGeoFactory_var& factory, const Handle(Geom_Surface) & surface) {
  return HandleOf<QORSurface>(ContainerOf(factory).FindSurface(surface));
}

QORCell_var MakeCell(const QORGeoFactory_var& factory, const TopoDS_Shape& shape) {
  return HandleOf<QORCell>(ContainerOf(factory).CellOn(shape));
}

QORSurface_var MakeSurface(const QORGeoFactory_var& factory, const Handle(Geom_Surface) & surface) {
  return HandleOf<QORSurface>(ContainerOf(factory).SurfaceOn(surface));
}

QORSurface_var MakeBentSurface(const QORGeoFactory_var& factory, const Handle(Geom_Surface) & copy,
                               const Handle(Geom_Surface) & base, const QORMathNonLinearTransformation& deformation) {
  auto& container = ContainerOf(factory);
  auto* from = container.SurfaceOn(base);
  return HandleOf<QORSurface>(container.AddSurface(new QORZRKNonLinearTransfoSurface(copy, from, deformation)));
}

QORCurve_var MakeCurve(const QORGeoFactory_var& factory, const Handle(Geom_Curve) & curve, QORCrvLimits range) {
  if (range.IsEmpty())
    range = {std::max(curve->FirstParameter(), -ModelSize), std::min(curve->LastParameter(), ModelSize)};
  return HandleOf<QORCurve>(ContainerOf(factory).Add(NewCurve(curve, range)));
}

QORPCurve_var MakePCurve(const QORSurface_var& surface, const Handle(Geom2d_Curve) & curve, const QORCrvLimits& range) {
  return HandleOf<QORPCurve>(ContainerOf(surface->factory()).Add(NewPCurve(surface, curve, range)));
}

void AddPoint(const QORVertex_var& vertex, const QORPoint_var& point) {
  auto* own = Behind<QORZRKVertex>(vertex);
  if (!own || !point) RaiseInput("No vertex to add a point to");
  own->point->Include(point);
}

void RequireLength(double length) {
  if (!(length >= Resolution)) RaiseInput("Lengths below 0.001 mm have no place in the model");
  if (!(length <= ModelSize)) RaiseInput("Lengths above 100 m have no place in the model");
}

void RequireInModel(const QORMathPoint& point) {
  for (double coordinate : {point.GetX(), point.GetY(), point.GetZ()})
    if (!(std::abs(coordinate) <= ModelSize)) RaiseInput("The model ends 100 m from its origin");
}

gp_Ax3 Kernel(const QORMathAxis& axis) {
  return Run([&] {
    gp_Ax3 frame(Kernel(axis.GetOrigin()), gp_Dir(Kernel(axis.GetThirdDirection())),
                 gp_Dir(Kernel(axis.GetFirstDirection())));
    if (gp_Vec(frame.YDirection()) * Kernel(axis.GetSecondDirection()) < 0) frame.YReverse();
    return frame;
  });
}

gp_Ax3 Kernel(const QORMathPlane& plane) {
  return Run([&] {
    return gp_Ax3(Kernel(plane.GetOrigin()), gp_Dir(Kernel(plane.GetNormal())),
                  gp_Dir(Kernel(plane.GetFirstDirection())));
  });
}

gp_Trsf Kernel(const QORMathTransformation& transformation) {
  return Run([&] {
    if (!transformation.IsSimilitude()) RaiseInput("The transformation changes angles");
    double c[12];
    transformation.GetCoef(c, 12);
    gp_Trsf result;
    result.SetValues(c[0], c[3], c[6], c[9], c[1], c[4], c[7], c[10], c[2], c[5], c[8], c[11]);
    return result;
  });
}

QORMathTransformation Math(const gp_Trsf& move) {
  double coefs[12];
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 3; ++row) coefs[3 * column + row] = move.Value(row + 1, column + 1);
  return {coefs, 12};
}

QORMathBox Math(const Bnd_Box& bounds) {
  if (bounds.IsVoid()) return {};
  return {Math(bounds.CornerMin()), Math(bounds.CornerMax()), 0};
}
}  // namespace qor::kernel
