// The update of a whole part: its relations, its constraints, then everything that it holds.
#include <optional>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/part/QORMfRootAnalysisExt.h"
#include "PartKernel/part/built_sources.h"
#include "PartKernel/solving/blocs/false_constraints.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIDescendants.h"
#include "features/journal/Journal.h"
#include "features/records/catalogs.h"
#include "features/update/QORSpecCycleError.h"
#include "features/update/Update.h"
#include "knowledge/QORUpdateKnowledgeSolver.h"
#include "system/environment.h"

class QORMfPartExt : public QORMfRootAnalysisExt {
  QOR_CLASS(QORMfPartExt, QORMfRootAnalysisExt)
  int Update(QORIDomain_var domain) override;

 private:
  void Prepare();
  void SolveConstraints(const QORIDomain_var& domain);
  int UpdateFeatures(const QORIDomain_var& domain);
  void CheckConstraints();
  void ThrowFailure(QORError* error);  // of a feature
  void UpdateResultsOfBodies();
  void UpdateProduct(const QORIDomain_var& domain);
  void Trace(const char* text);
  bool isSolving = false;
};
QOR_REGISTER(QORMfPartExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartExt, QORISpecObject)

int QORMfPartExt::Update(QORIDomain_var domain) {
  features::RefuseIfGone(Record());
  bool traced = QORMfBRepDump::Debug(MFDebug_Update);
  bool wasUpToDate = QORISpecObject_var(GetImpl())->IsUpToDate(nullptr);
  std::optional<features::Journal::OfUpdate> transaction;
  if (!wasUpToDate) transaction.emplace();  // also for what is solved and told before and after its features
  DependOnChildren();

  // A step may ask to start anew, where that is allowed.
  bool relaunches = QORGetEnvValue("RELAUNCH_UPDATE"), again = true;
  int result = 0;
  while (again) {
    Prepare();
    QORError* error = qor::Guard([&] {
      SolveConstraints(domain);
      result = UpdateFeatures(domain);
    });
    again = relaunches && error && error->IsAKindOf(QORMfErrRelaunchUpdate::ClassName());
    if (again)
      Flush(error);
    else if (error)
      qor::Raise(error);
  }

  UpdateResultsOfBodies();
  if (!wasUpToDate) UpdateBuiltSources(GetImpl());
  if (!wasUpToDate && !isSolving) CheckConstraints();
  features::UpdateEarly(*features::ContainerOf(GetFeatContainer()), domain);
  UpdateProduct(domain);
  QORMfTrace::trace.Margin(0);
  if (traced) Trace(wasUpToDate ? "--- UPDATED ---  " : result ? "*** UPDATE KO *** " : ">>> UPDATE OK <<< ");
  return 0;
}

void QORMfPartExt::Trace(const char* text) {
  QORMfTrace::trace << text;
  QORMfBRepDump::DumpFTR(GetImpl(), 1);
  QORMfTrace::trace << endl;
}

void QORMfPartExt::Prepare() {
  UnsetUpdateError();
  if (QORIMfSynchroFailureReportMng_var failures = GetImpl()) failures->ResetReport();
  if (QORINamingPart_var names = GetImpl()) names->UnsetBRepAccesses();
  if (QORError* error = qor::Guard([this] { QORUpdateKnowledgeSolver::Send(GetImpl()); })) ThrowFailure(error);
}

// An element can belong to the part itself, which is updated once more while it solves: then only its features are.
void QORMfPartExt::SolveConstraints(const QORIDomain_var& domain) {
  if (isSolving) return;
  isSolving = true;
  QORIBloc_var bloc = GetImpl();
  QORError* error = bloc ? qor::Guard([&] { bloc->Solve(domain); }) : nullptr;
  isSolving = false;
  if (!error) return;
  Flush(qor::Guard([&] { MarkFalseConstraints(bloc); }));
  if (auto* cycle = dynamic_cast<QORSpecCycleError*>(error)) {
    QORListValQORISpecObject_var members = cycle->GetCycle();
    Flush(cycle);
    RaiseCycle(members);
  }
  RaiseFormula(error);
  if (auto* failure = dynamic_cast<QORMfErrUpdate*>(error)) {
    if (QORMfBRepDump::Debug(MFDebug_Update)) Trace("*** Update Error *** ");
    if (!(failure->GetAssociatedFeature() == GetImpl())) PassOn(failure);
  }
  qor::Raise(error);
}

int QORMfPartExt::UpdateFeatures(const QORIDomain_var& domain) {
  int result = 0;
  if (QORError* error = qor::Guard([&] { result = QORSpecObjectExt::Update(domain); })) ThrowFailure(error);
  return result;
}

void QORMfPartExt::CheckConstraints() {
  QORIBloc_var bloc = GetImpl();
  QORError* error = bloc ? qor::Guard([&] { RefuseFalseConstraints(bloc); }) : nullptr;
  if (!error) return;
  SetUpToDate(0);
  qor::Raise(error);
}

void QORMfPartExt::ThrowFailure(QORError* error) {
  if (auto* cycle = dynamic_cast<QORSpecCycleError*>(error); cycle && cycle->IsLooped()) {
    QORListValQORISpecObject_var members = cycle->GetCycle();
    Flush(cycle);
    RaiseCycle(members);
  }
  RaiseFormula(error);
  if (auto* failure = dynamic_cast<QORMfErrUpdate*>(error)) {
    if (QORMfBRepDump::Debug(MFDebug_Update)) Trace("*** Update Error *** ");
    if (!failure->IsCycleDetected()) PassOn(failure);
    Flush(Repeat(*failure));  // a mere update error: the part is no member of the cycle
  }
  qor::Raise(error);
}

void QORMfPartExt::UpdateResultsOfBodies() {
  for (const QORISpecObject_var& body : qor::ChildrenOf(GetImpl(), QORIMechanicalTool::ClassName())) {
    QORISpecAttribute_var result = body->GetAttribute(MaResultOUT);
    if (result && !result->IsUpToDate(nullptr)) result->Update(nullptr);
  }
}

// The product may be under way already: its update asked for that of the part.
void QORMfPartExt::UpdateProduct(const QORIDomain_var& domain) {
  QORISpecObject_var self = GetImpl();
  if (!self->IsUpToDate(nullptr) || QORIMfContextualPart_var(self)) return;
  QORISpecObject_var product = QORIPrtPart_var(self)->GetRootProduct();
  if (product && !product->ActiveUpdate()) product->Update(domain);
}
