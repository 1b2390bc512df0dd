#include "BondDesk/services/possible_constraints.h"

#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/QORISpecObject.h"
#include "system/errors.h"

bool ProposeConstraints(const QORICstAnalyse_var& analysis, const QORBaseUnknown_var& element1,
                        const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                        const QORListValQORICstData_var& types, QORListPtrQORMfPossibleCst& proposals) {
  QORError* error = qor::Guard([&] { proposals = analysis->GivePossibleCst(element1, element2, element3, types); });
  if (!error) return true;
  if (!error->IsAKindOf(QORMfErrInvalidType::ClassName())) qor::Raise(error);
  Flush(error);
  return false;
}

void DeleteProposals(QORListPtrQORMfPossibleCst& proposals) {
  for (QORMfPossibleCst* proposal : proposals) delete proposal;
  proposals.RemoveAll();
}

bool IsTrueOrFalse(const QORMfPossibleCst& proposal) {
  return proposal.GetStatus() == CstStatus_True || proposal.GetStatus() == CstStatus_False;
}

int TypeOfConstraints(const QORICstData_var& data) {
  QORISpecObject_var startUp = data;
  return startUp ? QORFIntCstType(startUp->GetType()) : 0;
}

bool HaveValue(const QORICstData_var& data) { return data && data->ListValueMagnitudes().Size() > 0; }
