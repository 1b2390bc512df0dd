#include "geometry/QORPrimitives.h"

#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>

#include "geometry/kernel/kernel.h"

namespace qor {
using namespace kernel;

template <class Maker, class... Argument>
static QORBody_var Create(const QORGeoFactory_var& factory, const Argument&... argument) {
  return Run([&] { return MakeBody(factory, Maker(argument...).Shape()); });
}

QORBody_var CreateBox(const QORGeoFactory_var& factory, const QORMathPoint& corner, const QORMathPoint& opposite) {
  return Create<BRepPrimAPI_MakeBox>(factory, Kernel(corner), Kernel(opposite));
}
QORBody_var CreateCylinder(const QORGeoFactory_var& factory, const QORMathAxis& axis, double radius, double height) {
  return Create<BRepPrimAPI_MakeCylinder>(factory, Kernel(axis).Ax2(), radius, height);
}
QORBody_var CreateCone(const QORGeoFactory_var& factory, const QORMathAxis& axis, double lowRadius, double highRadius,
                       double height) {
  return Create<BRepPrimAPI_MakeCone>(factory, Kernel(axis).Ax2(), lowRadius, highRadius, height);
}
QORBody_var CreateSphere(const QORGeoFactory_var& factory, const QORMathAxis& axis, double radius) {
  return Create<BRepPrimAPI_MakeSphere>(factory, Kernel(axis).Ax2(), radius);
}
QORBody_var CreateTorus(const QORGeoFactory_var& factory, const QORMathAxis& axis, double majorRadius,
                        double minorRadius) {
  return Create<BRepPrimAPI_MakeTorus>(factory, Kernel(axis).Ax2(), majorRadius, minorRadius);
}
QORBody_var CreatePrism(const QORGeoFactory_var& factory, const QORBody_var& profile, const QORMathVector& along) {
  return Create<BRepPrimAPI_MakePrism>(factory, ShapeOf(profile), Kernel(along), true);
}
}  // namespace qor
