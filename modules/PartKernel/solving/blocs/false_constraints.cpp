#include "PartKernel/solving/blocs/false_constraints.h"

#include <algorithm>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "system/catalogs.h"

bool IsSwitchedOff(const QORBaseUnknown_var& element) {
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

static QORListValQORICst_var ListFalse(const QORIBloc_var& part) {
  QORListValQORICst_var found;
  for (const QORICst_var constraint : part->ListInternalCsts())
    if (constraint && IsFalse(constraint)) found.Append(constraint);
  return found;
}

void RefuseFalseConstraints(const QORIBloc_var& part) {
  QORListValQORICst_var found = ListFalse(part);
  int count = found.Size();
  if (!count) return;
  void** keys = new void*[std::size_t(count)];  // for the listener
  std::ranges::transform(found, keys, [](const QORICst_var& constraint) { return constraint->GetImpl(); });
  QORFCallBackIgnoredDim(part->GetImpl(), count, keys);
}

void MarkFalseConstraints(const QORIBloc_var& part) {
  for (const QORICst_var& constraint : ListFalse(part)) {
    QORIUpdateError_var errors = constraint;
    if (!errors || errors->TestExistingUpdateError()) continue;
    auto* error = new QORMfErrUpdate;
    error->SetDiagnostic(1, QORMsgCatalog::BuildMessage("MechModError", "StrError2"));
    KeptErrors::Store(error, constraint);
  }
}
