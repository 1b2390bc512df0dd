#include "PartKernel/structure/shape_order.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/clipboard/inputs.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "features/QORIStructureAnalyse.h"
#include "system/errors.h"

using Feature = QORISpecObject_var;
using Features = QORListValQORISpecObject_var;

using Question = void (QORIStructureAnalyse::*)(const char*, QORListValQORBaseUnknown_var&);

// Who is in an update cycle already has no relatives.
static Features Ask(const Feature& feature, Question question, const char* interfaceName) {
  QORListValQORBaseUnknown_var found;
  QORIStructureAnalyse_var structure = feature;
  if (structure) Flush(qor::Guard([&] { (structure.Get()->*question)(interfaceName, found); }));
  Features relatives;
  for (const Feature relative : found) relatives.Append(relative);
  return relatives;
}

static Feature BodyTakenInBy(const Feature& shape) {
  QORIPrtBooleanOperation_var operation = shape;
  return operation ? operation->GetSecondOperand() : nullptr;
}

// The place of a body is before its first shape. Behind its last one comes the operation that takes the body in.
static Feature NextInPart(const Feature& place) {
  QORIShapeFeatureBody_var shape = place;
  QORIMechanicalTool_var body = shape ? place->GetFather() : place;
  Feature next;
  if (shape)
    next = shape->GetNextShape();
  else if (body)
    next = body->GetFirstShapeFeature();
  return next || !body ? next : body->GetBooleanOperation();
}

// Wherever the shape goes, the others are built as if it had left its place.
Features ShapeOrder::ListNeeds(const Feature& other) const {
  Features needs = Ask(other, &QORIStructureAnalyse::AnalyseDirectParents, QORISpecObject::ClassName());
  auto add = [&](Feature member) {
    if (member && member == shape) member = QORIShapeFeatureBody_var(shape)->GetPreviousShape();
    if (member) needs.Append(member);
  };
  if (QORIShapeFeatureBody_var member = other == shape ? Feature() : other) add(member->GetPreviousShape());
  if (QORIMechanicalTool_var taken = BodyTakenInBy(other)) add(taken->GetLastShapeFeature());
  return needs;
}

ShapeOrder::ShapeOrder(const Feature& shape) : shape(shape) {
  std::unordered_map<QORBaseUnknown*, Features> needs, neededBy;
  Features all{shape};
  all.Append(qor::DescendantsOf(qor::PartOf(shape), QORIShapeFeatureBody::ClassName()));
  for (int i = 1; i <= all.Size(); ++i) {
    Feature other = all[i];
    auto [known, isNew] = needs.emplace(other->GetImpl(), Features());
    if (!isNew) continue;
    known->second = ListNeeds(other);
    for (const Feature& need : known->second) neededBy[need->GetImpl()].Append(other);
    all.Append(known->second);
  }

  Features open{shape};
  for (int i = 1; i <= open.Size(); ++i)
    for (const Feature& need : needs[open[i]->GetImpl()])
      if (needed.insert(need->GetImpl()).second) open.Append(need);
  open = {shape};
  for (int i = 1; i <= open.Size(); ++i)
    for (const Feature& next : neededBy[open[i]->GetImpl()]) {
      Feature user = FindUserUpTo(open[i]);
      if (!user && QORIShapeFeatureBody_var(next)) user = next;
      if (users.emplace(next->GetImpl(), user).second) open.Append(next);
    }

  for (const Feature& input : FavoritesOf(shape))
    if (QORIMfBRep_var(input)) edges.Append(input);
  for (Feature next = shape; next && followers.insert(next->GetImpl()).second;) next = NextInPart(next);
}

Feature ShapeOrder::FindParentBehind(const Feature& place) const {
  Feature found;
  for (Feature next = NextInPart(place); next && needed.contains(next->GetImpl()); next = NextInPart(next))
    found = next;
  return found;
}

Feature ShapeOrder::FindUserUpTo(const Feature& place) const {
  auto user = users.find(place->GetImpl());
  return user == users.end() ? nullptr : user->second;
}

// Edges are looked up wherever the shape stands. Behind its own place they are whole again once it has left.
bool ShapeOrder::LacksEdges(const Feature& place) const {
  if (followers.contains(place->GetImpl()) || !place->IsUpToDate(nullptr)) return false;
  return std::ranges::any_of(edges, [&](const QORIMfBRep_var& edge) { return !edge->IsSolvable(place); });
}

bool ShapeOrder::Allows(const Feature& place) const {
  return !FindUserUpTo(place) && !(edges.Size() ? LacksEdges(place) : !!FindParentBehind(place));
}

bool IsBuiltOnTakenIn(const Feature& shape, const Feature& place) {
  Features parents = Ask(shape, &QORIStructureAnalyse::AnalyseParents, QORIShapeFeatureBody::ClassName());
  for (Feature next = parents.Size() ? NextInPart(place) : nullptr; next; next = NextInPart(next)) {
    Feature taken = BodyTakenInBy(next);
    auto isTaken = [&](const Feature& parent) { return qor::IsWithin(parent, taken); };
    if (taken && std::ranges::any_of(parents, isTaken)) return true;
  }
  return false;
}

bool IsBuiltBehind(const Feature& feature, const Feature& place) {
  for (Feature next = NextInPart(place); next; next = NextInPart(next))
    if (next == feature) return true;
  return !!ShapeOrder(feature).FindParentBehind(place);
}
