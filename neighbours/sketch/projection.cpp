#include "neighbours/sketch/projection.h"

#include "NumKit/QORMathLine.h"
#include "features/QORIDescendants.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/position.h"
#include "neighbours/sketch/solve_sketch.h"

static constexpr const char* Source = "ImportedGeometry";

// What one import brought in: it holds the element and knows the source.
class QORSktProjection : public qor::Answers<qor::Object, QORI2DImportedGeometrySet, QORI2DImportOperator> {
  QOR_CLASS(QORSktProjection, QORBaseUnknown)

  QORListValQORBaseUnknown_var GetInputs() override {
    return {QORISpecObject_var(GetImpl())->GetAttribute(Source)->GetSpecObject()};
  }
};
QOR_REGISTER(QORSktProjection, DataExtension, "SketcherInterfaces", "Projection")
QOR_ANSWERS(QORSktProjection, QORI2DImportedGeometrySet)
QOR_ANSWERS(QORSktProjection, QORI2DImportOperator)

class QORSktProjected : public qor::Answers<qor::Object, QORI2DImportedGeometry> {
  QOR_CLASS(QORSktProjected, QORBaseUnknown)

  QORI2DImportOperator_var GetImportOperator() override { return QORISpecObject_var(GetImpl())->GetFather(); }
};

static int IsProjected(QORBaseUnknown* element, const GUID*) {
  return bool(QORI2DImportedGeometrySet_var(QORISpecObject_var(element)->GetFather()));
}
QOR_REGISTER(QORSktProjected, DataExtension, "SketcherInterfaces", "2DPoint", "2DLine", "2DCircle")
QOR_ANSWERS_IF(QORSktProjected, QORI2DImportedGeometry, IsProjected)

namespace neighbours {
static Numbers NumbersOf(const QORMathPlane& plane, std::initializer_list<QORMathPoint> points) {
  Numbers numbers;
  for (auto& point : points) {
    double u, v;
    plane.Project(point, u, v);
    numbers.insert(numbers.end(), {u, v});
  }
  return numbers;
}

// What is square to the plane gives a point.
static Numbers LineThrough(const QORMathPlane& plane, const QORMathPoint& start, const QORMathPoint& end) {
  Numbers numbers = NumbersOf(plane, {start, end});
  return Drawn{Drawn::Line, numbers}.Limits().high > Joined ? numbers : NumbersOf(plane, {start});
}

Numbers Project(const QORBaseUnknown_var& source, const QORMathPlane& plane) {
  RestoreGeometry(source);
  if (QORPoint_var point = source) return NumbersOf(plane, {point->GetPoint()});
  if (QORLine_var line = source) {
    QORCrvLimits ends = line->limits();
    if (ends.IsEmpty()) ends = {0, 1};
    return LineThrough(plane, line->point(ends.low), line->point(ends.high));
  }
  if (QORPlane_var other = source) {
    QORMathLine crossing;
    if (plane.Intersect(other->GetMathPlane(), crossing) != 1) return {};
    return LineThrough(plane, crossing.GetOrigin(), crossing.GetOrigin() + crossing.GetDirection());
  }
  QORCircle_var circle = source;
  double facing = circle ? circle->plane().GetNormal() * plane.GetNormal() : 0;
  if (std::abs(facing) < 1 - QOREpsg) return {};
  Numbers numbers = NumbersOf(plane, {circle->plane().GetOrigin()});
  if (circle->isClosed()) {
    numbers.push_back(circle->radius());
    return numbers;
  }
  QORMathPoint start = circle->point(circle->limits().low), end = circle->point(circle->limits().high);
  return NumbersOf(plane, {circle->plane().GetOrigin(), facing > 0 ? start : end, facing > 0 ? end : start});
}

QORISpecObject_var MakeProjection(const QORISpecObject_var& sketch, const QORISpecObject_var& source,
                                  const QORMathPlane& plane) {
  Numbers numbers = source ? Project(source, plane) : Numbers();
  if (numbers.empty()) return nullptr;
  QORIContainer_var container = sketch->GetFeatContainer();
  Drawn::Shape shape = ShapeOf(numbers);
  QORISpecObject_var projection = Make("Projection", container), element = Make(shape == Drawn::Point  ? "2DPoint"
                                                                                : shape == Drawn::Line ? "2DLine"
                                                                                                       : "2DCircle",
                                                                                container);
  WriteDrawn(element, numbers);
  element->GetAttribute("ElementType")->SetInteger(EltType_PHANTOM);
  element->GetAttribute("Construction")->SetInteger(1);
  QORIDescendants_var(projection)->AppendChild(element);
  projection->GetAttribute(Source)->SetSpecObject(source);
  QORIDescendants_var(sketch)->AppendChild(projection);
  sketch->GetAttribute("SolveManager")->GetSpecObject()->GetAttribute("ImportedGeometries")->SetSpecObject(projection);
  return element;
}

void FollowSources(const QORISpecObject_var& sketch, const QORMathPlane& plane) {
  QORListValQORISpecObject_var projections;
  QORIDescendants_var(sketch)->GetDirectChildren(QORI2DImportedGeometrySet::ClassName(), projections);
  for (const QORISpecObject_var& projection : projections) {
    QORISpecObject_var source = projection->GetAttribute(Source)->GetSpecObject();
    Numbers numbers = source ? Project(source, plane) : Numbers();
    if (numbers.empty()) Refuse("Geometry that was brought into the sketch is gone.");
    for (const QORISpecObject_var& element : projection->ListComponents()) {
      if (ShapeOf(numbers) != ReadDrawn(element).shape)
        Refuse("Geometry that was brought into the sketch has another shape now.");
      WriteDrawn(element, numbers);
      element->SetUpToDate(1);
    }
  }
}
}  // namespace neighbours
