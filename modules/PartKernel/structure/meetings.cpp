#include "PartKernel/structure/meetings.h"

#include <memory>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "naming/QORBrpScope.h"
#include "naming/QORReportLabels.h"
#include "naming/QORReportSelect.h"
#include "system/errors.h"

QORISpecObject_var FindMeeting(const QORISpecObject_var& selection, const QORISpecObject_var& shape) {
  QORIMechanicalTool_var body = QORIShapeFeatureBody_var(shape) ? shape->GetFather() : nullptr;
  QORISpecObject_var operation = body ? body->GetBooleanOperation() : nullptr;
  QORIMfBRep_var picked = operation ? selection : nullptr;
  // What a shape takes from the one before it is looked up there, whichever that is.
  QORISpecObject_var support = !picked ? nullptr : picked->IsSupportChained() ? selection : picked->GetSupport();
  bool meets = support && qor::IsWithin(support, operation->GetFather()) && !qor::IsWithin(selection, operation);
  return meets ? operation : nullptr;
}

// The member of a body that the feature is or serves. The result of a shape is a shape, too, but none of those.
static QORISpecObject_var MemberAround(QORISpecObject_var feature) {
  while (feature && !(QORIShapeFeatureBody_var(feature) && QORIMechanicalTool_var(feature->GetFather())))
    feature = feature->GetFather();
  return feature;
}

bool ComesAfter(const QORISpecObject_var& feature, const QORISpecObject_var& selection) {
  QORISpecObject_var shape = MemberAround(feature), holder = MemberAround(selection);
  QORIDescendants_var body = holder ? holder->GetFather() : nullptr;
  return body && shape && shape->GetFather() == holder->GetFather() &&
         body->GetPosition(shape) > body->GetPosition(holder);
}

static int CountOn(const QORISpecObject_var& shape, QORReportSelect& edge) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(shape);
  std::unique_ptr<QORListValQORBaseUnknown_var> found;
  if (scope) Flush(qor::Guard([&] { found.reset(edge.GetBrep(scope, scope->GetGraph())); }));
  return found ? found->Size() : 0;
}

bool OnlyEnds(const QORISpecObject_var& feature, const QORISpecObject_var& selection) {
  QORIMfBRep_var picked = selection;
  if (!picked) return false;
  QORISpecObject_var shape;
  std::unique_ptr<QORReportSelect> edge;
  Flush(qor::Guard([&] {  // several edges at once have no label
    shape = picked->GetMasterSupport();
    std::unique_ptr<QORString> whole(BuildWholeLabel(picked->GetExtendedLabel()));
    edge.reset(QORReportSelect::GetSelect(whole.get()));
  }));
  if (!edge || edge->IsImpactedBy(QORMfGetDiezele(feature)) || CountOn(shape, *edge) != 1) return false;
  // On earlier shapes there may have been others, which a chamfer or a pocket has used up since.
  QORIShapeFeatureBody_var member = shape;
  while (member && CountOn(member, *edge) <= 1) member = member->GetPreviousShape();
  return !member;
}
