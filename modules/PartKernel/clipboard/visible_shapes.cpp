#include "PartKernel/clipboard/visible_shapes.h"

#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"

static bool StandsBefore(const QORISpecObject_var& one, const QORISpecObject_var& other) {
  QORIDescendants_var body = other->GetFather();
  int position = body ? body->GetPosition(one) : 0;
  return position && position < body->GetPosition(other);
}

void ShowBeside(const QORISpecObject_var& former, const QORISpecObject_var& shape) {
  bool hidesOthers = QORIShapeFeatureBody_var(shape)->GetNextShape() && former && !StandsBefore(former, shape);
  if (QORIPrtManagement_var part = qor::PartOf(shape)) part->SetCurrentFeature(hidesOthers ? former : shape);
}
