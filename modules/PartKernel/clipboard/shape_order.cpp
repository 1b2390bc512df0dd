#include "PartKernel/clipboard/shape_order.h"

#include <algorithm>

#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIStructureAnalyse.h"
#include "system/errors.h"

using Question = void (QORIStructureAnalyse::*)(const char*, QORListValQORBaseUnknown_var&);

// Who is in an update cycle already has no relatives.
static QORListValQORBaseUnknown_var Ask(const QORIStructureAnalyse_var& shape, Question question) {
  QORListValQORBaseUnknown_var relatives;
  if (shape) Flush(qor::Guard([&] { (shape.Get()->*question)(QORIShapeFeatureBody::ClassName(), relatives); }));
  return relatives;
}

// Behind a body and its last shape comes the operation that takes the body in.
static QORISpecObject_var NextInPart(const QORISpecObject_var& place) {
  QORIShapeFeatureBody_var shape = place;
  if (QORISpecObject_var next = shape ? shape->GetNextShape() : nullptr) return next;
  QORIMechanicalTool_var body = shape ? place->GetFather() : place;
  return body ? body->GetBooleanOperation() : nullptr;
}

QORISpecObject_var FindParentBehind(const QORISpecObject_var& place, const QORISpecObject_var& shape) {
  QORISpecObject_var found;
  QORListValQORBaseUnknown_var parents = Ask(shape, &QORIStructureAnalyse::AnalyseParents);
  for (QORISpecObject_var next = parents.Size() ? NextInPart(place) : nullptr; next; next = NextInPart(next))
    if (parents.Locate(next)) found = next;
  return found;
}

bool IsBuiltOnTakenIn(const QORISpecObject_var& shape, const QORISpecObject_var& place) {
  QORListValQORBaseUnknown_var parents = Ask(shape, &QORIStructureAnalyse::AnalyseParents);
  for (QORISpecObject_var next = parents.Size() ? NextInPart(place) : nullptr; next; next = NextInPart(next)) {
    QORIPrtBooleanOperation_var operation = next;
    QORISpecObject_var taken = operation ? operation->GetSecondOperand() : nullptr;
    auto isTaken = [&](const QORBaseUnknown_var& parent) { return qor::IsWithin(parent, taken); };
    if (taken && std::ranges::any_of(parents, isTaken)) return true;
  }
  return false;
}

QORISpecObject_var FindUserUpTo(const QORISpecObject_var& place, const QORISpecObject_var& shape) {
  QORListValQORBaseUnknown_var users = Ask(shape, &QORIStructureAnalyse::AnalyseChildren);
  QORIShapeFeatureBody_var before = users.Size() ? place : nullptr;
  while (before && !users.Locate(before)) before = before->GetPreviousShape();
  return before;
}
