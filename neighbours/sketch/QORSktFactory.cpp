// Draws in a sketch, and ties what is drawn.
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DConstraintAnalysis.h"
#include "knowledge/outside/QORI2DConstraintFactory.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/QORSktConstraint.h"
#include "neighbours/sketch/position.h"
#include "neighbours/sketch/projection.h"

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
    return Draw("2DCircle", {center.GetX(), center.GetY(), radius});
  }

  Element CreateArc(const QORMathPoint2D& center, double radius, double from, double to) override;

  Element ImportGeometry(const Element& geometry) override {
    return neighbours::MakeProjection(GetImpl(), geometry, Plane());
  }

  int GetImportResult(const Element& element) override {
    return QORISpecObject_var(element) && !neighbours::Project(element, Plane()).empty() ? Follows : Nothing;
  }

  // Elements lie near where they are going to be: it does not matter where they were picked.
  QORI2DConstraint_var CreateConstraint(const Element& element1, const double*, const Element& element2, const double*,
                                        const Element& element3, const double*, const Element&, int type, int reference,
                                        int flag) override {
    return CreateConstraint(element1, element2, element3, type, reference, flag);
  }

  QORI2DConstraint_var CreateConstraint(const Element& element1, const Element& element2, const Element& element3,
                                        int type, int reference, int flag) override;
  void ListPossibleTypes(const Element& element1, const Element& element2, const Element& element3,
                         QORRawCollint& types) override;
  HRESULT CheckDefinition(const Element& element1, const Element& element2, const Element& element3, int type,
                          int& allowed, QORI2DConstraint_var& existing) override;

 private:
  QORMathPlane Plane() const { return neighbours::PlaneOfAxis(neighbours::AxisOf(GetImpl())); }

  Element Draw(const char* startUp, const neighbours::Numbers& numbers);
  bool IsHere(const QORISpecObject_var& element) const;
  using Elements = std::array<QORISpecObject_var, 2>;

  Elements ElementsOf(const neighbours::Relation& relation, const Element& first, const Element& second) const;
  bool Suits(const neighbours::Relation& relation, const Elements& elements) const;
};
QOR_REGISTER(QORSktFactory, DataExtension, "SketcherInterfaces", "Sketch")
QOR_ANSWERS(QORSktFactory, QORI2DWFFactory)
QOR_ANSWERS(QORSktFactory, QORI2DConstraintFactory)
QOR_ANSWERS(QORSktFactory, QORI2DConstraintAnalysis)

QORBaseUnknown_var QORSktFactory::Draw(const char* startUp, const neighbours::Numbers& numbers) {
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
    QORMathPoint2D end = center + radius * QORMathVector2D(std::cos(angle), std::sin(angle));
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

// Horizontal and vertical lines run along a direction of the axis, which is their second element.
QORSktFactory::Elements QORSktFactory::ElementsOf(const neighbours::Relation& relation, const Element& first,
                                                  const Element& second) const {
  QORI2DAxis_var axis = neighbours::AxisOf(GetImpl());
  Element direction;
  if (relation.type == QOR2DCstType_Horizontal) direction = axis->GetHDirection();
  if (relation.type == QOR2DCstType_Vertical) direction = axis->GetVDirection();
  if (!direction) return {first, second};
  return second && !(second == direction) ? Elements() : Elements{first, direction};
}

bool QORSktFactory::Suits(const neighbours::Relation& relation, const Elements& elements) const {
  auto& [first, second] = elements;
  return IsHere(first) && (!second || IsHere(second)) && relation.Suits(ReadDrawn(first), ReadDrawn(second));
}

QORI2DConstraint_var QORSktFactory::CreateConstraint(const Element& element1, const Element& element2,
                                                     const Element& element3, int type, int reference, int flag) {
  auto* relation = neighbours::FindRelation(type);
  Elements elements = relation ? ElementsOf(*relation, element1, element2) : Elements();
  if (!relation || element3 || !Suits(*relation, elements)) return nullptr;
  QORI2DConstraint_var made = neighbours::MakeConstraint(
      GetImpl(), {.relation = relation, .elements = elements, .parameter = {}, .drives = !reference});
  if (flag) QORISketch_var(GetImpl())->Reevaluate();
  return made;
}

void QORSktFactory::ListPossibleTypes(const Element& element1, const Element& element2, const Element& element3,
                                      QORRawCollint& types) {
  for (auto& relation : neighbours::Relations())
    if (!element3 && Suits(relation, ElementsOf(relation, element1, element2))) types.Append(relation.type);
}

HRESULT QORSktFactory::CheckDefinition(const Element& element1, const Element& element2, const Element& element3,
                                       int type, int& allowed, QORI2DConstraint_var& existing) {
  auto* relation = neighbours::FindRelation(type);
  Elements elements = relation ? ElementsOf(*relation, element1, element2) : Elements();
  allowed = relation && !element3 && Suits(*relation, elements);
  existing = nullptr;
  QORListValQORISpecObject_var constraints;
  QORIDescendants_var(GetImpl())->GetDirectChildren(QORI2DConstraint::ClassName(), constraints);
  for (const QORISpecObject_var& one : constraints) {
    Constraint read = neighbours::ReadConstraint(one);
    auto isOn = [&](const Elements& pair) { return read.elements == pair; };
    if (read.relation == relation && (isOn(elements) || isOn({elements[1], elements[0]}))) existing = one;
  }
  return S_OK;
}
