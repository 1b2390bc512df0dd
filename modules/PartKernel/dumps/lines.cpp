#include "PartKernel/dumps/lines.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "naming/QORIJournalingSpec.h"

namespace dumps {
const char* WordOfReport(QORBrpObject* node) {
  static const char* const words[] = {"Modification", "Generation", "Covering"};
  int type = QORMfBRepResolve::GetReportType(node);
  return type >= 0 && type < int(std::size(words)) ? words[type] : "Invalid";
}

const char* WordOfElement(int type) {
  static const char* const words[] = {"RSur",          "REdge",     "FVertex",    "BorderREdge",
                                      "BorderFVertex", "WireREdge", "WireFVertex"};
  return type >= 0 && type < int(std::size(words)) ? words[type] : nullptr;
}

ScopeState::ScopeState(const QORBrpScope* scope, const ScopeWords& words)
    : state(words.active), kind(words.geometry), tag(0) {
  if (!scope) return;
  if (scope->IsPassive()) state = words.passive;
  if (scope->IsDeleted()) state = words.deleted;
  QORBaseUnknown_var object = scope->GetNbAssociatedObjects() ? scope->GetAssociatedObject(1) : nullptr;
  if (QORBody_var(object))
    kind = words.body;
  else if (QORCell_var(object))
    kind = words.cell;
  tag = QORMfGetTag(object);
}

QORISpecObject_var FeatureOf(const QORBrpScope* scope) {
  return scope && scope->GetGraph() && scope->GetAssociatedFeature() ? QORMfFindFeature(scope) : nullptr;
}

QORUnicodeString JournalingNameOf(const QORISpecObject_var& feature) {
  QORUnicodeString name;
  if (QORIJournalingSpec_var journal = feature) Flush(qor::Guard([&] { journal->GetJournalingName(name); }));
  return name;
}

bool IsTemporaryResult(const QORISpecObject_var& feature) {
  QORIMfBRep_var brep = feature;
  return brep && brep->GetBodyMode() != BodyMode::Permanent;
}
}  // namespace dumps
