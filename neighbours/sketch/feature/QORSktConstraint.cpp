#include "neighbours/sketch/feature/QORSktConstraint.h"

#include <algorithm>
#include <cmath>

#include "NumKit/QORMathConstants.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIDescendants.h"
#include "features/notices/edited_object.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/place/position.h"

QOR_REGISTER(QORSktConstraint, DataExtension, "SketcherInterfaces", "ConstraintDYS")
QOR_ANSWERS(QORSktConstraint, QORI2DConstraint)
QOR_ANSWERS(QORSktConstraint, QORI2DCstDiagnostic)

namespace neighbours {
constexpr double MillimetresInMetre = 1000;

static double ScaleOf(const Relation& relation) { return relation.value == Relation::Length ? MillimetresInMetre : 1; }

double Constraint::InSector(double angle) const {
  switch (sector) {
    case 2:
      return angle + QORPI;
    case 3:
      return QORPI - angle;
    case 4:
      return QOR2PI - angle;
    default:
      return angle;
  }
}

double Constraint::GetValue() const {
  double value = parameter ? parameter->Value()->AsReal() * ScaleOf(*relation) : 0;
  value = sector == 2 ? value - QORPI : InSector(value);  // all other changes undo themselves
  // What people type may go the other way round, or beyond half a turn: between the lines it is the same angle.
  return relation->value == Relation::Angle ? std::abs(std::remainder(value, QOR2PI)) : value;
}

void Constraint::SetValue(double value) const { parameter->PutReal(InSector(value) / ScaleOf(*relation)); }

Constraint ReadConstraint(const QORISpecObject_var& feature) {
  Constraint read;
  read.feature = feature;
  QORISpecObject_var type = feature->GetAttribute("ftype")->GetSpecObject();
  if (type) read.relation = FindRelation(type->GetType());
  QORISpecAttribute_var elements = feature->GetAttribute("elts"), values = feature->GetAttribute("values");
  for (int i = 1; i <= std::min(elements->Size(), 3); ++i)
    read.elements[std::size_t(i) - 1] = elements->GetSpecObject(i);
  if (values->Size()) read.parameter = values->GetSpecObject(1);
  QORICkeParm_var mode = feature->GetAttribute("mode")->GetSpecObject();
  if (read.relation && read.relation->value == Relation::Angle) read.sector = QORICst_var(feature)->ReadSector();
  read.isActive = !qor::IsInactive(feature);
  read.drives = read.isActive && (!mode || mode->Value()->AsText() == QORCstVal_Mode_Constrained);
  return read;
}

// Lines that are askew to each other have no distance yet: that from the longer one to the middle of the other one is
// where this stays when it turns.
static double ValueFor(const Constraint& made) {
  const Drawn first = ReadDrawn(made.elements[0]), second = ReadDrawn(made.elements[1]);
  const bool areLines = first.shape == Drawn::Line && second.shape == Drawn::Line;
  const Numbers ends = made.Measure();
  if (ends.size() < 2 || !areLines || std::abs(ends[1] - ends[0]) < Joined) return ends[0];
  const bool isFirstLonger = first.Limits().high > second.Limits().high;
  const Numbers apart = isFirstLonger ? ends : made.relation->Measure(second, first, {});
  return (apart[0] + apart[1]) / 2;
}

// Settling leaves a trace, which would stand in the dimension. People type no more than three decimals.
static double AsTyped(double measured) {
  const double typed = std::round(measured * 1000) / 1000;
  return std::abs(typed - measured) < Joined ? typed : measured;
}

// The factory takes a line and its direction only one after the other.
QORISpecObject_var MakeConstraint(const QORISpecObject_var& sketch, const Constraint& made) {
  QORIContainer_var container = sketch->GetFeatContainer();
  double value = made.relation->value == Relation::None ? 0 : ValueFor(made);
  if (made.relation->value == Relation::Angle) value *= QORRadianToDegree;
  auto elements = made.elements;
  QORISpecObject_var direction;
  if (made.relation->value == Relation::Length && made.relation->chosen < 3)
    std::swap(direction, elements[std::size_t(made.relation->chosen)]);
  QORICst_var constraint = QORICstFactory_var(container)->CreateUserConstraint(
      FindStartUp(made.relation->name, container), elements[0], elements[1], elements[2], AsTyped(value),
      made.drives ? QORCstVal_Mode_Constrained : QORCstVal_Mode_Measured);
  if (!constraint) return nullptr;
  if (direction) constraint->SetElement(made.relation->chosen + 1, direction);
  // Alone on an element that was brought in, it would lie beside that element.
  if (!(QORISpecObject_var(constraint)->GetFather() == sketch))
    QORIMechanicalFeature_var(constraint)->ChangeMechanicalFather(sketch);
  return constraint;
}

// The line that the constraint refers to and the element that can lie on either side of it.
struct Sides {
  QORISpecObject_var line, other;
};

static Sides FindSides(const Constraint& constraint) {
  auto& [a, b, direction] = constraint.elements;
  if (!constraint.relation || !constraint.relation->Has(Relation::HasTwoSides) || direction) return {};
  for (auto& [line, other] : {Sides{a, b}, Sides{b, a}})
    if (ReadDrawn(line).shape == Drawn::Line && other && !IsPartOfAxis(other)) return {line, other};
  return {};
}
}  // namespace neighbours

// What was brought into a sketch that failed still lies there as it did when all constraints held.
static std::array<neighbours::Drawn, 3> SeeElements(const neighbours::Constraint& constraint, bool atSources) {
  std::array<neighbours::Drawn, 3> seen;
  std::ranges::transform(constraint.elements, seen.begin(), [&](const QORISpecObject_var& element) {
    const bool isAtSource = atSources && QORI2DImportedGeometry_var(element);
    return isAtSource ? neighbours::SeeAtSource(element) : neighbours::ReadDrawn(element);
  });
  return seen;
}

void QORSktConstraint::Measure(QORCstStatus& status, double& distanceOrAngle) const {
  using neighbours::Relation;
  neighbours::Constraint constraint = neighbours::ReadConstraint(GetImpl());
  const Relation* relation = constraint.relation;
  status = relation && constraint.elements[0] ? CstStatus_True : CstStatus_False_Broken;
  if (status != CstStatus_True || relation->Fixes()) return;
  const auto [first, second, third] = SeeElements(constraint, HasFailed());
  const neighbours::Numbers measured = relation->Measure(first, second, third);
  const bool hasValue = relation->value != Relation::None;
  if (!relation->IsMet(first, second, third, constraint.GetValue()))
    status = hasValue ? CstStatus_False_Value : CstStatus_False;
  if (hasValue && !measured.empty())
    distanceOrAngle = constraint.InSector(measured[0]) * (relation->value == Relation::Angle ? QORRadianToDegree : 1);
}

QORISketch_var QORSktConstraint::GetSketch() { return neighbours::SketchAround(GetImpl()); }

int QORSktConstraint::GetType2D() {
  auto* relation = neighbours::ReadConstraint(GetImpl()).relation;
  return relation ? relation->type : 0;
}

bool QORSktConstraint::HasFailed() const {
  const QORIUpdateError_var sketch = neighbours::SketchAround(GetImpl());
  return sketch && sketch->GetUpdateError();
}

int QORSktConstraint::IsOverConstrained() {
  return HasFailed() && neighbours::ReadConstraint(GetImpl()).drives && ReadStatus() != CstStatus_True;
}

void QORSktConstraint::UpdateDYSConstraint() {
  QORMfCstPRT::UpdateDYSConstraint();
  QORISketch_var sketch = GetSketch();
  if (!sketch || !(sketch == qor::GetEditedObject()) || !neighbours::ReadConstraint(GetImpl()).drives) return;
  sketch->Reevaluate();
  DispatchModify(1);
}

int QORSktConstraint::CanSwap() { return bool(neighbours::FindSides(neighbours::ReadConstraint(GetImpl())).other); }

HRESULT QORSktConstraint::Swap() {
  auto [line, other] = neighbours::FindSides(neighbours::ReadConstraint(GetImpl()));
  if (!other) return E_FAIL;
  neighbours::Mirror(other, neighbours::ReadDrawn(line));
  return S_OK;
}

static bool IsTied(const QORISpecObject_var& projection) {
  for (const QORISpecObject_var& constraint : qor::ChildrenOf(projection->GetFather(), QORI2DConstraint::ClassName()))
    for (const QORISpecObject_var& element : neighbours::ReadConstraint(constraint).elements)
      if (element && element->GetFather() == projection) return true;
  return false;
}

void QORSktConstraint::remove(int closing) {
  QORISketch_var sketch = closing ? nullptr : GetSketch();
  std::vector<QORISpecObject_var> projections;
  if (!closing)
    for (const QORISpecObject_var& element : neighbours::ReadConstraint(GetImpl()).elements)
      if (QORI2DImportedGeometry_var(element)) projections.push_back(element->GetFather());
  QORMfCstPRT::remove(closing);
  for (const QORISpecObject_var& projection : projections)
    if (projection->GetFather() && !IsTied(projection)) projection->GetFather()->Remove(projection);
  // It may have been what the others contradicted.
  QORIUpdateError_var errors = sketch;
  if (errors && errors->GetUpdateError() && sketch == qor::GetEditedObject()) sketch->Reevaluate();
}
