#include "neighbours/sketch/feature/Reference.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "features/QORIDescendants.h"
#include "features/stored_values.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "neighbours/sketch/feature/elements.h"

namespace neighbours {
// An element keeps its numbers in the reference, followed by those with which it settled last: they tell whether
// somebody changed it since. The constraints that held then are marked, and the sketch keeps the number of both. A mark
// of 1 tells that the constraint has waited since, or only measured.
static constexpr const char *Kept = "Reference", *KeptParts = "ReferenceParts", *KeptOrigin = "ReferenceOrigin";

Numbers Reference::Of(const QORISpecObject_var& element) {
  Numbers kept = qor::ReadNumbers(element->GetAttribute(Kept));
  const auto settled = kept.begin() + std::ptrdiff_t(kept.size() / 2);
  if (!AreNear({settled, kept.end()}, ReadDrawn(element).numbers)) return {};
  kept.erase(settled, kept.end());
  return kept;
}

void Reference::Remember(const QORISpecObject_var& element, Numbers reference) {
  if (reference.empty()) return;
  const Numbers settled = ReadDrawn(element).numbers;
  reference.insert(reference.end(), settled.begin(), settled.end());
  const QORISpecAttribute_var list = element->AddAttribute(Kept, tk_list, tk_double, sp_NEUTRAL);
  if (qor::ReadNumbers(list) != reference) qor::WriteNumbers(list, reference);
}

Numbers Reference::OriginOf(const QORISpecObject_var& sketch) {
  return qor::ReadNumbers(sketch->GetAttribute(KeptOrigin));
}

void Reference::RememberOrigin(const QORISpecObject_var& sketch, const Numbers& origin) {
  const QORISpecAttribute_var list = sketch->AddAttribute(KeptOrigin, tk_list, tk_double, sp_NEUTRAL);
  if (qor::ReadNumbers(list) != origin) qor::WriteNumbers(list, origin);
}

// Documents may come from a time when no reference was kept. The drawing of now is it then, when it has settled with
// one of its constraints.
static bool HasSettled(const QORISpecObject_var& sketch) {
  return std::ranges::any_of(qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()), [&](auto& constraint) {
    return constraint->GetUpdateStamp() && constraint->IsOlderThan(sketch);
  });
}

// What people fix stays where it is, also when it came there by another value.
static bool FixesElsewhere(const Constraint& constraint) {
  const QORISpecObject_var& element = constraint.elements[0];
  return constraint.relation->Fixes() && !AreNear(Reference::Of(element), ReadDrawn(element).numbers);
}

static int CountParts(const std::vector<QORISpecObject_var>& drawn, const std::vector<Constraint>& constraints) {
  const auto known = std::ranges::count_if(
      constraints, [](auto& constraint) { return constraint.drives && constraint.feature->GetAttribute(Kept); });
  return int(drawn.size()) + int(known);
}

static bool HasWaited(const Constraint& constraint) {
  const QORISpecAttribute_var mark = constraint.feature->GetAttribute(Kept);
  return constraint.drives && mark && mark->GetInteger();
}

static bool HasReference(const QORISpecObject_var& sketch, const std::vector<QORISpecObject_var>& drawn,
                         const std::vector<Constraint>& constraints) {
  const QORISpecAttribute_var parts = sketch->GetAttribute(KeptParts);
  if (!parts) return HasSettled(sketch);
  return parts->GetInteger() == CountParts(drawn, constraints) && std::ranges::none_of(constraints, FixesElsewhere) &&
         std::ranges::none_of(constraints, HasWaited) &&
         std::ranges::none_of(drawn, [](auto& element) { return Reference::Of(element).empty(); });
}

Reference::Reference(const QORISpecObject_var& sketch, const std::vector<QORISpecObject_var>& drawn,
                     const std::vector<Constraint>& constraints)
    : isKnown(HasReference(sketch, drawn, constraints)) {}

Drawn Reference::Look(const QORISpecObject_var& element) const {
  const Numbers kept = isKnown ? Of(element) : Numbers();
  return kept.empty() ? ReadDrawn(element) : Drawn{ShapeOf(kept), kept};
}

QORMathVector2D Reference::FindOrigin(const QORISpecObject_var& sketch) const {
  const Numbers kept = isKnown ? OriginOf(sketch) : Numbers();
  return kept.empty() ? QORMathVector2D() : QORMathVector2D(kept[0], kept[1]);
}

void Reference::RememberParts(const QORISpecObject_var& sketch, const std::vector<QORISpecObject_var>& drawn,
                              const std::vector<Constraint>& constraints) {
  std::set<QORBaseUnknown*> driving;
  for (const Constraint& constraint : constraints)
    if (constraint.drives) driving.insert(constraint.feature->GetImpl());
  for (const QORISpecObject_var& constraint : qor::ChildrenOf(sketch, QORI2DConstraint::ClassName())) {
    const bool drives = driving.contains(constraint->GetImpl());
    const QORISpecAttribute_var mark =
        drives ? constraint->AddAttribute(Kept, tk_integer, sp_NEUTRAL) : constraint->GetAttribute(Kept);
    if (mark && mark->GetInteger() != !drives) mark->SetInteger(!drives);
  }
  const QORISpecAttribute_var parts = sketch->AddAttribute(KeptParts, tk_integer, sp_NEUTRAL);
  const int count = CountParts(drawn, constraints);
  if (parts->GetInteger() != count) parts->SetInteger(count);
}
}  // namespace neighbours
