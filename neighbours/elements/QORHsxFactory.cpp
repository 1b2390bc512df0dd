// Makes explicit elements in the feature container of a part.
#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "knowledge/outside/QORI3DWFFactory.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "neighbours/catalog.h"

class QORHsxFactory : public qor::Answers<qor::Object, QORIHSXFactory, QORI3DWFFactory> {
  QOR_CLASS(QORHsxFactory, QORBaseUnknown)
  using Feature = QORISpecObject_var;
  using Name = QORUnicodeString;
  using Source = QORBaseUnknown_var;

  Feature CreatePoint(const QORMathPoint& point, const Name& name) override {
    return MakeFrom("Point", name, QORVertexOperator(Geometry(), Geometry()->createPoint(point)));
  }

  Feature CreateLine(const QORMathPoint& start, const QORMathPoint& end, const Name& name) override {
    return MakeFrom("Line", name, QORWireOperator(Geometry(), Geometry()->createLine(start, end)));
  }

  Feature CreatePlane(const QORMathPlane& plane, const Name& name) override {
    return MakeFrom("Plane", name, QORSkinOperator(Geometry(), Geometry()->createPlane(plane)));
  }

  Feature CreatePoint(const Name& name, const QORMathPoint& point) override { return CreatePoint(point, name); }

  Feature CreateLine(const Name& name, const QORMathPoint& start, const QORMathPoint& end) override {
    return CreateLine(start, end, name);
  }

  Feature CreatePlane(const Name& name, const QORMathPlane& plane) override { return CreatePlane(plane, name); }

  // It has no result yet. That of an import is the geometry of its source, which the importer moves into the part.
  Feature CreateElement(int) override { return neighbours::Make("HSXGeom", GetImpl()); }

  Feature CreatePointFrom(const Source&) override { return neighbours::Make("Point", GetImpl()); }

  Feature CreateLineFrom(const Source&) override { return neighbours::Make("Line", GetImpl()); }

  Feature CreatePlaneFrom(const Source&) override { return neighbours::Make("Plane", GetImpl()); }

  Feature CreateElementFrom(int dimension, const Source&) override { return CreateElement(dimension); }

 private:
  QORGeoFactory_var Geometry() const { return QORIPrtContainer_var(GetImpl())->GetGeometryContainer(); }

  Feature MakeFrom(const char* startUp, const Name& name, QORTopOperator&& body);
};
QOR_REGISTER(QORHsxFactory, DataExtension, "ShapeInterfaces", "QORPrtCont")
QOR_ANSWERS(QORHsxFactory, QORIHSXFactory)
QOR_ANSWERS(QORHsxFactory, QORI3DWFFactory)

QORISpecObject_var QORHsxFactory::MakeFrom(const char* startUp, const Name& name, QORTopOperator&& body) {
  Feature made = neighbours::Make(startUp, GetImpl(), name);
  QORListValQORBaseUnknown_var results{body.GetResult()};
  QORIGeometricalElement_var(made)->CreateScopeAndNodes(&results);
  made->SetUpToDate(1);
  return made;
}
