#include "PartKernel/solving/blocs/false_constraints.h"

#include <algorithm>
#include <vector>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "knowledge/outside/QORI2DConstraint.h"

// The element of a shape that is switched off is nowhere until that is back.
static bool IsSwitchedOff(const QORBaseUnknown_var& element) {
  QORIMfBRep_var selection = element;
  QORListValQORISpecObject_var makers = selection ? selection->GetNecessaryFeatures() : QORListValQORISpecObject_var();
  return qor::IsInactive(element) || std::ranges::any_of(makers, [](auto& maker) { return qor::IsInactive(maker); });
}

static bool IsFalse(const QORICst_var& constraint) {
  if (QORI2DConstraint_var(constraint)) return false;  // sketches tell of theirs
  if (constraint->GetCstMode() != QORCstVal_Mode_Constrained || qor::IsInactive(constraint)) return false;
  QORCstStatus status = constraint->ReadStatus();
  bool waits = status == CstStatus_False_Broken && std::ranges::any_of(constraint->GetElements(), IsSwitchedOff);
  return status != CstStatus_True && !waits;
}

void RefuseFalseConstraints(const QORIBloc_var& part) {
  std::vector<void*> found;
  for (const QORICst_var constraint : part->ListInternalCsts())
    if (constraint && IsFalse(constraint)) found.push_back(constraint->GetImpl());
  if (found.empty()) return;
  int count = int(found.size());
  void** keys = new void*[found.size()];  // for the listener
  std::ranges::copy(found, keys);
  QORFCallBackIgnoredDim(part->GetImpl(), count, keys);
}
