// Whether the journal of an operation tells where everything in its result comes from.
#include "PartKernel/dumps/check_lines.h"
#include "PartKernel/errors/mf_assert.h"
#include "features/QORIContainer.h"
#include "geometry/QORBody.h"
#include "geometry/operators/QORTopCheckJournal.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORProcReport.h"

using namespace dumps;

// What took part in the operation: the body of its scope where it has one.
static QORGeometry_var TakenPart(const QORReportAppliElt& element, bool byScope) {
  QORBrpScope* scope = byScope ? element.GetScope() : nullptr;
  if (!scope) return element.GetObject();
  if (!scope->GetNbAssociatedObjects()) MfRefuse("no Object Associated to scope");
  if (scope->GetNbAssociatedObjects() > 1) MfRefuse("too many Object Associated to scope");
  return scope->GetAssociatedObject(1);
}

static void AddInputs(QORTopCheckJournal& check, QORReportAppliElt** operands, int count, int kind, bool byScope) {
  for (int i = 0; i < count; ++i) {
    MfAssert(operands[i], "operand");
    QORGeometry_var input = TakenPart(*operands[i], byScope);
    if (QORBody_var body = input)
      check.AddInputBody(body, kind);
    else if (input)
      check.AddInputObject(input, kind);
  }
}

void QORMfBRepCheck::CheckJournalTopo(const QORISpecObject_var& feature, QORProcReport* report,
                                      QORReportAppliElt* result, QORReportAppliElt** operands, int operandCount,
                                      QORReportAppliElt** noCopyOperands, int noCopyCount, int) {
  constexpr int ItselfKept = 0, Copied = 1, AnyError = 5;
  MfAssert(feature, "!!feature");
  MfAssert(report, "CurrentProcReport");
  MfAssert(result, "MainResult");
  QORError* error = qor::Guard([&] {
    bool byScope = QORMfGraphOfPart(feature->GetFeatContainer());
    QORZRKJournalList* journal = report->GetZRKJournal();
    MfAssert(journal, "Journal");
    QORBody_var body = TakenPart(*result, byScope);
    if (!body && byScope && result->GetScope()) MfRefuse("No Body Associated to scope");
    if (!body) return;
    QORTopCheckJournal check(journal, body);
    AddInputs(check, operands, operandCount, Copied, byScope);
    AddInputs(check, noCopyOperands, noCopyCount, ItselfKept, byScope);
    check.SetThrowOnError(AnyError);
    check.Check();
    WriteLine(" Check Topological Journal OK for feature : ", Named{feature});
  });
  if (!error) return;
  Flush(error);
  TellError(feature, " Check Topological Journal KO");
  FailCheck<QORMfErrCheckJournalTopoKO>(" Topological Journal KO", feature);
}
