// Draws in a sketch, and ties what is drawn.
#include "features/QORIDescendants.h"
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
  bool Suits(const neighbours::Relation& relation, const Element& first, const Element& second,
             const Element& third) const;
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

bool QORSktFactory::Suits(const neighbours::Relation& relation, const Element& first, const Element& second,
                          const Element& third) const {
  return !third && IsHere(first) && (!second || IsHere(second)) && relation.Suits(ReadDrawn(first), ReadDrawn(second));
}

QORI2DConstraint_var QORSktFactory::CreateConstraint(const Element& element1, const Element& element2,
                                                     const Element& element3, int type, int reference, int flag) {
  auto* relation = neighbours::FindRelation(type);
  if (!relation || !Suits(*relation, element1, element2, element3)) return nullptr;
  QORI2DConstraint_var made = neighbours::MakeConstraint(
      GetImpl(), {.relation = relation, .elements = {element1, element2}, .parameter = {}, .drives = !reference});
  if (flag) QORISketch_var(GetImpl())->Reevaluate();
  return made;
}

void QORSktFactory::ListPossibleTypes(const Element& element1, const Element& element2, const Element& element3,
                                      QORRawCollint& types) {
  for (auto& relation : neighbours::Relations())
    if (Suits(relation, element1, element2, element3)) types.Append(relation.type);
}

HRESULT QORSktFactory::CheckDefinition(const Element& element1, const Element& element2, const Element& element3,
                                       int type, int& allowed, QORI2DConstraint_var& existing) {
  auto* relation = neighbours::FindRelation(type);
  allowed = relation && Suits(*relation, element1, element2, element3);
  existing = nullptr;
  QORListValQORISpecObject_var constraints;
  QORIDescendants_var(GetImpl())->GetDirectChildren(QORI2DConstraint::ClassName(), constraints);
  for (const QORISpecObject_var& one : constraints) {
    Constraint read = neighbours::ReadConstraint(one);
    auto isOn = [&](const Element& a, const Element& b) { return read.elements[0] == a && read.elements[1] == b; };
    if (read.relation == relation && (isOn(element1, element2) || isOn(element2, element1))) existing = one;
  }
  return S_OK;
}
