#include "PartDesk/updates/LinkFailures.h"

#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"

void LinkFailures::Note(const QORListValQORISpecObject_var& parts) {
  for (const QORISpecObject_var& part : parts) {
    QORIMfSynchroFailureReport_var report = part;
    Failure failure{part, nullptr, ""};
    for (int i = 1; report && report->GetFailure(i, failure.import, failure.message) == S_OK; ++i) {
      std::erase_if(failures, [&](const Failure& former) { return former.import == failure.import; });
      failures.push_back(failure);
    }
  }
}

void LinkFailures::Restore() const {
  for (const Failure& failure : failures) {
    QORIMechanicalImport_var import = failure.import;
    if (!import || import->IsResultSynchronized()) continue;
    QORIMfSynchroFailureReportMng_var(failure.part)->AddFailure(failure.import, failure.message);
  }
}
