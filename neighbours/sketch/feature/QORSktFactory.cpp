// Draws in a sketch, and ties what is drawn.
#include <algorithm>
#include <cmath>

#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DConstraintAnalysis.h"
#include "knowledge/outside/QORI2DConstraintFactory.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/place/position.h"

using neighbours::Constraint, neighbours::ReadDrawn;

class QORSktFactory
    : public qor::Answers<qor::Object, QORI2DWFFactory, QORI2DConstraintFactory, QORI2DConstraintAnalysis> {
  QOR_CLASS(QORSktFactory, QORBaseUnknown)
  using Element = QORBaseUnknown_var;

  Element CreatePoint(const QORMathPoint2D& point) override { return Draw("2DPoint", {point.GetX(), point.GetY()}); }

  Element CreateLine(const QORMathPoint2D& start, const QORMathPoint2D& end) override {
    return Draw("2DLine", {start.GetX(), start.GetY(), end.GetX(), end.GetY()});
  }

  Element CreateCircle(const QORMathPoint2D& center, double radius) override {
    return Draw("2DCircle", {center.GetX(), center.GetY(), Checked(radius)});
  }

  Element CreateArc(const QORMathPoint2D& center, double radius, double from, double to) override;

  Element ImportGeometry(const Element& geometry) override {
    return neighbours::MakeProjection(GetImpl(), geometry, Plane());
  }

  int GetImportResult(const Element& element) override {
    return element && !neighbours::Project(element, Plane()).empty() ? Follows : Nothing;
  }

  // Elements lie near where they are going to be: it does not matter where they were picked.
  QORI2DConstraint_var CreateConstraint(const Element& element1, const double*, const Element& element2, const double*,
                                        const Element& element3, const double*, const Element& direction, int type,
                                        int reference, int flag) override {
    return Tie(type, {element1, element2, element3}, direction, reference, flag);
  }

  QORI2DConstraint_var CreateConstraint(const Element& element1, const Element& element2, const Element& element3,
                                        int type, int reference, int flag) override {
    return Tie(type, {element1, element2, element3}, nullptr, reference, flag);
  }

  void ListPossibleTypes(const Element& element1, const Element& element2, const Element& element3,
                         QORRawCollint& types) override;
  HRESULT CheckDefinition(const Element& element1, const Element& element2, const Element& element3, int type,
                          int& allowed, QORI2DConstraint_var& existing) override;

 private:
  QORMathPlane Plane() const { return neighbours::PlaneOfAxis(neighbours::AxisOf(GetImpl())); }

  static double Checked(double radius) {
    if (radius <= 0) neighbours::Refuse("A radius must be positive.");
    return radius;
  }

  Element Draw(const char* startUp, const neighbours::Numbers& numbers);
  bool IsHere(const QORISpecObject_var& element) const;
  using Elements = std::array<Element, 3>;
  using Seen = std::array<neighbours::Drawn, 3>;

  QORI2DConstraint_var Tie(int type, Elements elements, const Element& direction, int reference, int flag);
  Elements WithDirection(const neighbours::Relation& relation, Elements elements, const Element& direction) const;
  neighbours::Drawn See(const Element& element) const;
  bool Suits(const neighbours::Relation& relation, const Elements& elements) const;
  QORI2DConstraint_var FindExisting(const neighbours::Relation& relation, const Elements& elements) const;
};
QOR_REGISTER(QORSktFactory, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktFactory, QORI2DWFFactory)
QOR_ANSWERS(QORSktFactory, QORI2DConstraintFactory)
QOR_ANSWERS(QORSktFactory, QORI2DConstraintAnalysis)

QORBaseUnknown_var QORSktFactory::Draw(const char* startUp, const neighbours::Numbers& numbers) {
  if (!std::ranges::all_of(numbers, [](double number) { return std::isfinite(number); }))
    neighbours::Refuse("What is drawn in a sketch needs numbers.");
  QORISpecObject_var sketch = GetImpl(), element = neighbours::Make(startUp, sketch->GetFeatContainer());
  neighbours::WriteDrawn(element, numbers);
  // Never used again, not even when the element is gone: faces keep names that were made from it.
  QORISpecAttribute_var last = sketch->GetAttribute("LastReportName");
  last->SetInteger(last->GetInteger() + 1);
  element->GetAttribute("ReportName")->SetString("r" + std::to_string(last->GetInteger()));
  QORIDescendants_var(sketch)->AppendChild(element);
  return element;
}

QORBaseUnknown_var QORSktFactory::CreateArc(const QORMathPoint2D& center, double radius, double from, double to) {
  neighbours::Numbers numbers{center.GetX(), center.GetY()};
  for (double angle : {from, to}) {
    QORMathPoint2D end = center + Checked(radius) * QORMathVector2D(std::cos(angle), std::sin(angle));
    numbers.insert(numbers.end(), {end.GetX(), end.GetY()});
  }
  return Draw("2DCircle", numbers);
}

// --- Constraints ---

bool QORSktFactory::IsHere(const QORISpecObject_var& element) const {
  QORISpecObject_var father = element;
  while (father && !QORISketch_var(father)) father = father->GetFather();
  return father == GetImpl();
}

// Horizontal and vertical lines run along a direction of the axis, which then is one of their elements.
QORSktFactory::Elements QORSktFactory::WithDirection(const neighbours::Relation& relation, Elements elements,
                                                     const Element& direction) const {
  QORI2DAxis_var axis = neighbours::AxisOf(GetImpl());
  Element along = direction;
  if (relation.type == QOR2DCstType_Horizontal) along = axis->GetHDirection();
  if (relation.type == QOR2DCstType_Vertical) along = axis->GetVDirection();
  Element* place = relation.chosen < 3 ? &elements[std::size_t(relation.chosen)] : nullptr;
  if (along && (!place || (*place && !(*place == along)))) return {};
  if (along) *place = along;
  return elements;
}

// Other geometry counts as it would lie in the sketch.
neighbours::Drawn QORSktFactory::See(const Element& element) const {
  if (!element) return {};
  if (IsHere(element)) return ReadDrawn(element);
  neighbours::Numbers numbers = neighbours::Project(element, Plane());
  if (numbers.empty()) return {};
  return {neighbours::ShapeOf(numbers), numbers};
}

// Nothing moves the axis system. What follows geometry in space cannot be fixed.
bool QORSktFactory::Suits(const neighbours::Relation& relation, const Elements& elements) const {
  auto& [first, second, third] = elements;
  if (first == second || (third && (third == first || third == second))) return false;
  auto isAxis = [](const Element& element) { return !element || neighbours::IsPartOfAxis(element); };
  if (isAxis(first) && isAxis(second) && isAxis(third)) return false;
  if (relation.Fixes() && (!IsHere(first) || QORI2DImportedGeometry_var(first))) return false;
  Seen seen;
  for (std::size_t i = 0; i < 3; ++i) {
    seen[i] = See(elements[i]);
    if (elements[i] && !seen[i]) return false;
    if (seen[i] && int(i) >= relation.chosen && !neighbours::IsPartOfAxis(elements[i])) return false;
  }
  if (!relation.Suits(seen[0], seen[1], seen[2])) return false;
  for (std::size_t i = 0; i < 3; ++i)
    if (seen[i].shape == neighbours::Drawn::Line && neighbours::IsEndless(elements[i]) &&
        !relation.SuitsEndless(seen, i))
      return false;
  return true;
}

// What lies outside is brought in.
QORI2DConstraint_var QORSktFactory::Tie(int type, Elements elements, const Element& direction, int reference,
                                        int flag) {
  auto* relation = neighbours::FindRelation(type);
  if (!relation) return nullptr;
  elements = WithDirection(*relation, elements, direction);
  if (!Suits(*relation, elements)) return nullptr;
  Constraint made;
  made.relation = relation;
  made.drives = !reference;
  for (std::size_t i = 0; i < 3; ++i)
    made.elements[i] = !elements[i] || IsHere(elements[i]) ? elements[i] : ImportGeometry(elements[i]);
  QORI2DConstraint_var constraint = neighbours::MakeConstraint(GetImpl(), made);
  if (flag) QORISketch_var(GetImpl())->Reevaluate();
  return constraint;
}

static int CountElements(const std::array<QORBaseUnknown_var, 3>& elements) {
  return int(std::ranges::count_if(elements, [](auto& element) { return bool(element); }));
}

// A distance that would first have to turn a line is meant less often than the angle.
static bool IsFarOff(const neighbours::Relation& relation, const neighbours::Numbers& measured) {
  return relation.value == neighbours::Relation::Length && measured.size() > 1 &&
         std::abs(measured[0] - measured[1]) > neighbours::Joined;
}

void QORSktFactory::ListPossibleTypes(const Element& element1, const Element& element2, const Element& element3,
                                      QORRawCollint& types) {
  Elements given{element1, element2, element3};
  Seen seen{See(element1), See(element2), See(element3)};
  QORRawCollint last;
  for (auto& relation : neighbours::Relations()) {
    Elements elements = WithDirection(relation, given, nullptr);
    if (relation.chosen != CountElements(given) || !Suits(relation, elements)) continue;
    if (relation.value == neighbours::Relation::None && FindExisting(relation, elements)) continue;
    bool farOff = !relation.Fixes() && IsFarOff(relation, relation.Measure(seen[0], seen[1], seen[2]));
    (farOff ? last : types).Append(relation.type);
  }
  for (int type : last) types.Append(type);
}

// The first two elements may stand in either order. In which direction it measures does not matter.
QORI2DConstraint_var QORSktFactory::FindExisting(const neighbours::Relation& relation, const Elements& elements) const {
  auto& [first, second, third] = elements;
  for (const QORISpecObject_var& one : qor::ChildrenOf(GetImpl(), QORI2DConstraint::ClassName())) {
    Constraint read = neighbours::ReadConstraint(one);
    auto isOn = [&](const Element& a, const Element& b) {
      const Element* asked[] = {&a, &b, &third};
      for (int i = 0; i < relation.chosen; ++i)
        if (!(*asked[i] == read.elements[std::size_t(i)])) return false;
      return true;
    };
    if (read.relation == &relation && (isOn(first, second) || (relation.chosen > 1 && isOn(second, first)))) return one;
  }
  return nullptr;
}

HRESULT QORSktFactory::CheckDefinition(const Element& element1, const Element& element2, const Element& element3,
                                       int type, int& allowed, QORI2DConstraint_var& existing) {
  allowed = 0;
  existing = nullptr;
  auto* relation = neighbours::FindRelation(type);
  if (!relation) return E_FAIL;
  Elements elements = WithDirection(*relation, {element1, element2, element3}, nullptr);
  existing = FindExisting(*relation, elements);
  bool isDone = existing && relation->value == neighbours::Relation::None;
  allowed = !isDone && Suits(*relation, elements);
  return S_OK;
}
