#include "neighbours/build_step.h"

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/selection/lost_elements.h"
#include "features/QORIDescendants.h"
#include "naming/QORReportErrors.h"

static QORUnicodeString ReasonOf(const QORError& cause) {
  auto* told = dynamic_cast<const QORMfError*>(&cause);
  return told && !told->ErrorString().IsEmpty() ? told->ErrorString() : cause.GetNLSMessage();
}

void neighbours::BuildStep(const QORIUpdateError_var& feature, const QORUnicodeString& failure,
                           const std::function<void()>& work) {
  QORError* cause = qor::Guard(work);
  if (!cause) return;
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(2, failure, ReasonOf(*cause));
  Flush(cause);
  QORListValQORISpecObject_var selections;  // people can edit a lost one
  QORIDescendants_var(feature)->GetDirectChildren(QORIMfBRep::ClassName(), selections);
  for (const QORIUpdateError_var selection : selections)
    if (selection->TestExistingUpdateError()) error->AddSickFeature(selection);
  KeptErrors::Raise(error, feature);
}

void neighbours::Refuse(const QORUnicodeString& reason) {
  constexpr unsigned ownText = 0x20002;  // which ends with a full stop by itself
  auto* error = new QORMfErrImpossibleOperation(ownText);
  error->SetErrorString(reason);
  std::string text = reason.ToUtf8();
  if (text.ends_with('.')) text.pop_back();
  error->SetParameters(1, text.c_str());
  qor::Raise(error);
}

void neighbours::UseSelected(const QORIMfBRep_var& selection, const std::function<void()>& work, const char* help) {
  QORError* error = qor::Guard(work);
  if (!error) return;
  if (!selection || !error->IsAKindOf(QORReportConnexityError::ClassName())) qor::Raise(error);
  Flush(error);
  Refuse((qor::TellLost(selection) + help).c_str());
}
