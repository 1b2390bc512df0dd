#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCone.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>
#include <BRepPrimAPI_MakeSphere.hxx>
#include <BRepPrimAPI_MakeTorus.hxx>

#include "geometry/QORPrimitives.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/origins.h"

namespace qor {
using namespace kernel;

// The faces come from nothing and are told apart by their place in the body.
template <class Maker, class... Argument>
static QORBody_var Create(const QORGeoFactory_var& factory, QORZRKJournalList* journal, const Argument&... argument) {
  QORBody_var body = Run([&] { return MakeBody(factory, Maker(argument...).Shape()); });
  if (!(journal = JournalOr(journal))) return body;
  int number = 0;
  for (auto& face : body->cells(2)) {
    QORZRKJournalInfo info(++number);
    journal->Report(JournalCreation, {}, {face}, &info);
  }
  return body;
}

QORBody_var CreateBox(const QORGeoFactory_var& factory, const QORMathPoint& corner, const QORMathPoint& opposite,
                      QORZRKJournalList* journal) {
  return Create<BRepPrimAPI_MakeBox>(factory, journal, Kernel(corner), Kernel(opposite));
}

QORBody_var CreateCylinder(const QORGeoFactory_var& factory, const QORMathAxis& axis, double radius, double height,
                           QORZRKJournalList* journal) {
  return Create<BRepPrimAPI_MakeCylinder>(factory, journal, Kernel(axis).Ax2(), radius, height);
}

QORBody_var CreateCone(const QORGeoFactory_var& factory, const QORMathAxis& axis, double lowRadius, double highRadius,
                       double height, QORZRKJournalList* journal) {
  return Create<BRepPrimAPI_MakeCone>(factory, journal, Kernel(axis).Ax2(), lowRadius, highRadius, height);
}

QORBody_var CreateSphere(const QORGeoFactory_var& factory, const QORMathAxis& axis, double radius,
                         QORZRKJournalList* journal) {
  return Create<BRepPrimAPI_MakeSphere>(factory, journal, Kernel(axis).Ax2(), radius);
}

QORBody_var CreateTorus(const QORGeoFactory_var& factory, const QORMathAxis& axis, double majorRadius,
                        double minorRadius, QORZRKJournalList* journal) {
  return Create<BRepPrimAPI_MakeTorus>(factory, journal, Kernel(axis).Ax2(), majorRadius, minorRadius);
}
}  // namespace qor
