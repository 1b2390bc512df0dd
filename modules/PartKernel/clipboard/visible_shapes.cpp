#include "PartKernel/clipboard/visible_shapes.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"

static bool StandsBefore(const QORISpecObject_var& one, const QORISpecObject_var& other) {
  QORIDescendants_var body = other->GetFather();
  int position = body ? body->GetPosition(one) : 0;
  return position && position < body->GetPosition(other);
}

// By shapes behind it, or by an operation that took its body in.
static bool IsBuiltOn(const QORISpecObject_var& shape) {
  QORIMechanicalTool_var body = shape->GetFather();
  return QORIShapeFeatureBody_var(shape)->GetNextShape() || (body && body->GetBooleanOperation());
}

void ShowBeside(const QORISpecObject_var& former, const QORISpecObject_var& shape) {
  bool hidesOthers = IsBuiltOn(shape) && former && !StandsBefore(former, shape);
  if (QORIPrtManagement_var part = qor::PartOf(shape)) part->SetCurrentFeature(hidesOthers ? former : shape);
}
