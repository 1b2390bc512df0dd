#include "knowledge/QORDropFeature.h"

#include "features/QORIDescendants.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"

void QORDropFeature::Drop(const QORISpecObject_var& feature, QORPathElement* target) {
  if (!feature || !target || feature->GetFather()) return;
  if (!QORICkeParm_var(feature) && !QORICkeRelation_var(feature)) return;
  QORIDescendants_var owner = qor::Take(target->Search(QORIDescendants::ClassId()));
  if (owner) owner->AppendChild(feature);
}
