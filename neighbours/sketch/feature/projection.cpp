#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/feature/elements.h"

#include <algorithm>

#include "NumKit/QORMathLine.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "features/QORIDescendants.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QORCellTable.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DImportedGeometrySet.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/order.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/place/position.h"
#include "system/errors.h"

static constexpr const char *Source = "ImportedGeometry", *RunsBack = "RunsBack";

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

static Numbers CircleOn(const QORMathPlane& plane, const QORMathPlane& circle, std::initializer_list<QORMathPoint> ends,
                        double radius) {
  double facing = circle.GetNormal() * plane.GetNormal();
  if (std::abs(facing) < 1 - QOREpsg) return {};
  Numbers numbers = NumbersOf(plane, {circle.GetOrigin()});
  if (!ends.size()) {
    numbers.push_back(radius);
    return numbers;
  }
  auto [start, end] = std::pair(ends.begin()[0], ends.begin()[1]);
  return NumbersOf(plane, {circle.GetOrigin(), facing > 0 ? start : end, facing > 0 ? end : start});
}

// What is drawn in another sketch.
static Numbers ProjectDrawn(const QORI2DWFGeometry_var& element, const QORMathPlane& plane) {
  QORMathPoint origin;
  QORMathDirection h, v;
  element->GetSketch()->GetPosition(origin, h, v);
  Drawn drawn = ReadDrawn(element);
  auto at = [&](int i) { return origin + (drawn.At(i).GetX() * h + drawn.At(i).GetY() * v); };
  if (drawn.shape == Drawn::Point) return NumbersOf(plane, {at(0)});
  if (drawn.shape == Drawn::Line) return LineThrough(plane, at(0), at(1));
  QORMathPlane circle(at(0), h, v);
  return drawn.shape == Drawn::Arc ? CircleOn(plane, circle, {at(1), at(2)}, 0)
                                   : CircleOn(plane, circle, {}, drawn.Radius());
}

// Geometry of another part comes as a body: a face, an edge or a vertex.
static QORBaseUnknown_var GeometryOf(const QORBody_var& body) {
  for (int dimension : {2, 1, 0}) {
    QORCellTable cells = body->cells(dimension);
    if (cells.Size()) return cells.Size() == 1 ? cells.Next()->geometry() : nullptr;
  }
  return nullptr;
}

Numbers Project(const QORBaseUnknown_var& source, const QORMathPlane& plane) {
  if (QORI2DWFGeometry_var(source)) return ProjectDrawn(source, plane);
  RestoreGeometry(source);
  if (QORBody_var(source) && !QORISpecObject_var(source)) {
    QORBaseUnknown_var geometry = GeometryOf(source);
    return geometry ? Project(geometry, plane) : Numbers();
  }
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
  if (!circle) return {};
  if (circle->isClosed()) return CircleOn(plane, circle->plane(), {}, circle->radius());
  QORCrvLimits ends = circle->limits();
  return CircleOn(plane, circle->plane(), {circle->point(ends.low), circle->point(ends.high)}, circle->radius());
}

bool IsEndless(const QORBaseUnknown_var& source) {
  if (QORI2DImportedGeometry_var imported = source) return IsEndless(imported->GetImportOperator()->GetInputs()[1]);
  if (!source || QORI2DWFGeometry_var(source) || IsPartOfAxis(source)) return IsPartOfAxis(source);
  RestoreGeometry(source);
  if (QORBody_var(source) && !QORISpecObject_var(source)) return IsEndless(GeometryOf(source));
  if (QORLine_var line = source) return line->limits().IsEmpty();
  return !!QORPlane_var(source);
}

static bool IsFlat(const QORBaseUnknown_var& geometry) {
  return !!QORPlane_var(QORBody_var(geometry) && !QORISpecObject_var(geometry) ? GeometryOf(geometry) : geometry);
}

static Drawn::Shape KindOf(const QORBaseUnknown_var& geometry) {
  if (QORI2DWFGeometry_var(geometry)) return ReadDrawn(geometry).shape;
  RestoreGeometry(geometry);
  if (QORBody_var(geometry) && !QORISpecObject_var(geometry)) return KindOf(GeometryOf(geometry));
  if (QORPoint_var(geometry)) return Drawn::Point;
  if (QORCircle_var(geometry)) return Drawn::Circle;
  return QORLine_var(geometry) || QORPlane_var(geometry) ? Drawn::Line : Drawn::Nothing;
}

// A picked face, edge or vertex becomes a feature, which belongs to the projection. An import is one already when it
// consists of nothing else.
static QORISpecObject_var FeatureOf(const QORBaseUnknown_var& source) {
  QORIFeaturize_var picked = source;
  if (QORISpecObject_var(source) || !picked) return source;
  QORIBRepAccess_var selection = source;
  QORISpecObject_var owner = selection ? selection->GetSelectingFeature() : nullptr;
  const bool isImport = !!QORIMechanicalImport_var(owner);
  if (isImport && KindOf(owner) == KindOf(source) && IsFlat(owner) == IsFlat(source))
    return owner;  // a face is no edge
  QORISpecObject_var feature;
  Flush(qor::Guard([&] { feature = picked->FeaturizeF(MfFunctionalFeaturization | MfTemporaryBody); }));
  return feature;
}

static void SetSource(const QORISpecObject_var& projection, const QORISpecObject_var& source) {
  projection->GetAttribute(Source)->SetSpecObject(source);
  if (QORIMfBRep_var(source) && !source->GetFather())
    QORIMechanicalFeature_var(source)->ChangeMechanicalFather(projection);
}

QORISpecObject_var MakeProjection(const QORISpecObject_var& sketch, const QORBaseUnknown_var& geometry,
                                  const QORMathPlane& plane) {
  Numbers numbers = geometry ? Project(geometry, plane) : Numbers();
  QORISpecObject_var source = numbers.empty() ? nullptr : FeatureOf(geometry);
  if (!source) return nullptr;
  RequireOrder(source, sketch);
  // Of an edge that was cut open the feature is the whole circle.
  if (Numbers whole = Project(source, plane); !whole.empty()) numbers = whole;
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
  QORIDescendants_var(sketch)->AppendChild(projection);
  SetSource(projection, source);
  sketch->GetAttribute("SolveManager")->GetSpecObject()->GetAttribute("ImportedGeometries")->SetSpecObject(projection);
  return element;
}

static QORListValQORISpecObject_var ListUsers(const QORISpecObject_var& sketch, const QORISpecObject_var& projection) {
  QORListValQORISpecObject_var users;
  for (const QORISpecObject_var& constraint : qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()))
    for (const QORISpecObject_var& element : ReadConstraint(constraint).elements)
      if (element && element->GetFather() == projection) users.AppendOnce(constraint);
  return users;
}

// A side that is drawn anew in the same place may run the other way. The element keeps the direction that constraints
// know, and the projection remembers it.
static void KeepDirection(const QORISpecObject_var& projection, Numbers& line, const Drawn& before, bool isEndless) {
  QORISpecAttribute_var runsBack = projection->GetAttribute(RunsBack);
  Drawn now{Drawn::Line, line};
  QORMathVector2D along = before.Along();
  auto isBeside = [&](int end) { return std::abs(along ^ (now.At(end) - before.At(0))) > Joined * along.Norm(); };
  double middle = (now.Evaluate(now.Limits().high / 2) - before.At(0)) * along / (along * along);
  bool isInPlace = !isBeside(0) && !isBeside(1) && (isEndless || (middle > 0 && middle < 1));
  if (!isInPlace || now.Along() * along > 0) return;
  runsBack->SetInteger(!runsBack->GetInteger());
  std::ranges::rotate(line, line.begin() + 2);
}

static bool AreAlike(const Drawn& one, const Drawn& other) {
  return one.shape == other.shape || (one.IsRound() && other.IsRound());
}

// A rim that is cut open or closed again stays the same to constraints: from then on it is a whole circle.
static void KeepRound(const QORISpecObject_var& element, Numbers& numbers) {
  Drawn before = ReadDrawn(element), now{ShapeOf(numbers), numbers};
  if (before.shape == now.shape || !AreAlike(before, now)) return;
  auto whole = [](const Drawn& round) { return Numbers{round.numbers[0], round.numbers[1], round.Radius()}; };
  WriteDrawn(element, whole(before));
  numbers = whole(now);
}

static QORISpecObject_var ElementOf(const QORISpecObject_var& projection) {
  for (const QORISpecObject_var& element : projection->ListComponents())
    if (QORI2DWFGeometry_var(element)) return element;
  return nullptr;
}

// Lines run as constraints know them. Nothing when the source is lost or gives nothing there.
static Numbers SeeSource(const QORISpecObject_var& projection, const QORMathPlane& plane) {
  QORISpecObject_var source = projection->GetAttribute(Source)->GetSpecObject();
  Numbers numbers = source ? Project(source, plane) : Numbers();
  if (ShapeOf(numbers) == Drawn::Line && projection->GetAttribute(RunsBack)->GetInteger())
    std::ranges::rotate(numbers, numbers.begin() + 2);
  return numbers;
}

std::vector<BroughtIn> SeeSources(const QORISpecObject_var& sketch, const QORMathPlane& plane) {
  std::vector<BroughtIn> seen;
  for (const QORISpecObject_var& projection : qor::ChildrenOf(sketch, QORI2DImportedGeometrySet::ClassName())) {
    QORISpecObject_var source = projection->GetAttribute(Source)->GetSpecObject();
    Numbers numbers = IsInPartOf(sketch, source) ? SeeSource(projection, plane) : Numbers();
    if (!numbers.empty()) seen.push_back({ElementOf(projection), numbers});
  }
  return seen;
}

Drawn SeeAtSource(const QORISpecObject_var& element) {
  const QORISpecObject_var projection = element->GetFather();
  Numbers numbers;
  Flush(qor::Guard([&] { numbers = SeeSource(projection, PlaneOfAxis(AxisOf(projection->GetFather()))); }));
  return {ShapeOf(numbers), numbers};
}

// People do not see what was brought in: without constraints on it they have nothing to mend.
std::vector<BroughtIn> FindSources(const QORISpecObject_var& sketch, const QORMathPlane& plane) {
  std::vector<BroughtIn> found;
  const bool isElsewhere = TakeResettled(AxisOf(sketch));  // there was nothing before
  for (const QORISpecObject_var& projection : qor::ChildrenOf(sketch, QORI2DImportedGeometrySet::ClassName())) {
    Numbers numbers = SeeSource(projection, plane);
    if (numbers.empty() && !ListUsers(sketch, projection).Size()) continue;
    if (numbers.empty()) Refuse("Geometry that was brought into the sketch is gone.");
    for (const QORISpecObject_var& element : projection->ListComponents()) {
      if (!QORI2DWFGeometry_var(element)) continue;
      KeepRound(element, numbers);
      Drawn before = ReadDrawn(element);
      if (ShapeOf(numbers) != before.shape) Refuse("Geometry that was brought into the sketch has another shape now.");
      if (isElsewhere)
        WriteDrawn(element, numbers);
      else if (before.shape == Drawn::Line)
        KeepDirection(projection, numbers, before, IsEndless(element));
      found.push_back({element, numbers});
    }
  }
  return found;
}

bool SuitsProjection(const QORISpecObject_var& projection, const QORBaseUnknown_var& geometry) {
  return geometry && AreAlike(ReadDrawn(ElementOf(projection)), {KindOf(geometry)});
}

void ExchangeSource(const QORISpecObject_var& projection, const QORBaseUnknown_var& geometry) {
  Numbers numbers = Project(geometry, PlaneOfAxis(AxisOf(projection->GetFather())));
  Drawn before = ReadDrawn(ElementOf(projection)), now{ShapeOf(numbers), numbers};
  if (!AreAlike(before, now)) Refuse("Seen in the sketch, this has another shape.");
  // Constraints know the direction of a line.
  bool runsBack = now.shape == Drawn::Line && now.Along() * before.Along() < 0;
  projection->GetAttribute(RunsBack)->SetInteger(runsBack);
  SetSource(projection, FeatureOf(geometry));
}

QORListValQORISpecAttribute_var ListSources(const QORISpecObject_var& sketch) {
  QORListValQORISpecAttribute_var sources;
  for (const QORISpecObject_var& projection : qor::ChildrenOf(sketch, QORI2DImportedGeometrySet::ClassName()))
    sources.Append(projection->GetAttribute(Source));
  return sources;
}

bool IsInPartOf(const QORISpecObject_var& sketch, const QORISpecObject_var& source) {
  QORIMfBRep_var picked = source;
  QORListValQORISpecObject_var features =
      picked ? picked->GetNecessaryFeatures() : QORListValQORISpecObject_var{source};
  QORBaseUnknown_var part = sketch->GetFeatContainer();
  return features.Size() && std::ranges::all_of(features, [&](const QORISpecObject_var& feature) {
           return feature && QORBaseUnknown_var(feature->GetFeatContainer()) == part;
         });
}

// Seen in the plane where the sketch lies now, an edge may be a point, and a parallel face is nothing: constraints
// cannot hold on that. What is still to be built may suit them.
static bool LooksOtherwise(const QORISpecObject_var& projection, const QORISpecObject_var& source) {
  bool isOther = false;
  Flush(qor::Guard([&] {
    Numbers now = Project(source, PlaneOfAxis(AxisOf(projection->GetFather())));
    isOther = KindOf(source) != Drawn::Nothing && !AreAlike(ReadDrawn(ElementOf(projection)), {ShapeOf(now), now});
  }));
  return isOther;
}

bool LeaveSourcesBehind(const QORISpecObject_var& sketch) {
  bool any = false;
  for (const QORISpecObject_var& projection : qor::ChildrenOf(sketch, QORI2DImportedGeometrySet::ClassName())) {
    QORISpecObject_var source = projection->GetAttribute(Source)->GetSpecObject();
    if (IsInPartOf(sketch, source) && !LooksOtherwise(projection, source)) continue;
    for (const QORISpecObject_var& constraint : ListUsers(sketch, projection)) {
      sketch->Remove(constraint);  // the last one takes the projection along
      any = true;
    }
  }
  return any;
}
}  // namespace neighbours
