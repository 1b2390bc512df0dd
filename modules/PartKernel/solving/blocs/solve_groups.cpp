#include "PartKernel/solving/blocs/solve_groups.h"

#include <map>
#include <numeric>

#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "features/QORISpecObject.h"
#include "features/journal/Journal.h"
#include "system/errors.h"

// --- What failed ---

FailedSolve::FailedSolve(const QORBaseUnknown_var& bloc, const QORListValQORICst_var& constraints,
                         const std::function<void()>& solve)
    : bloc(bloc) {
  error = features::Journal::Get().AllOrNothing([&] {
    error = qor::Guard(solve);
    if (!error) return;
    NoteErrors();
    qor::Raise(error);
  });
  if (dynamic_cast<QORInputError*>(error)) NameRefused(constraints);
}

// A value may lead to where nothing can lie. Those constraints lead there that do not hold as things are.
void FailedSolve::NameRefused(const QORListValQORICst_var& constraints) {
  const qor::Var<QORMfErrUpdate> whole = qor::Take(new QORMfErrUpdate);
  whole->SetDiagnostic(1, error->GetNLSMessage());
  for (const QORISpecObject_var constraint : constraints) {
    if (QORICst_var(constraint)->ReadStatus() == CstStatus_True) continue;
    noted.push_back({constraint, qor::Take(new QORMfErrUpdate)});
    noted.back().second->SetDiagnostic(1, error->GetNLSMessage());
    whole->AddSickFeature(constraint);
  }
  if (!whole->GetSickFeatures().Size()) return;
  noted.push_back({bloc, whole});
  Flush(std::exchange(error, whole.Get()));
  error->AddRef();  // for whoever ends it
}

// They are taken back with all that the solve did.
void FailedSolve::NoteErrors() {
  auto* told = dynamic_cast<QORMfErrUpdate*>(error);
  QORListValQORISpecObject_var concerned = told ? told->GetSickFeatures() : QORListValQORISpecObject_var();
  concerned.Append(bloc);
  for (const QORISpecObject_var& feature : concerned)
    if (QORIUpdateError_var errors = feature; errors && errors->GetUpdateError())
      noted.push_back({feature, errors->GetUpdateError()});
}

void FailedSolve::Join(FailedSolve& other) {
  auto *whole = dynamic_cast<QORMfErrUpdate*>(error), *more = dynamic_cast<QORMfErrUpdate*>(other.error);
  for (auto& [feature, note] : other.noted)
    if (!error || !(feature == bloc)) noted.push_back({feature, note});  // the bloc has one error for all
  if (whole && more)
    for (const QORISpecObject_var& sick : more->GetSickFeatures()) whole->AddSickFeature(sick);
  if (!error) error = std::exchange(other.error, nullptr);
  other.Forget();
}

void FailedSolve::Forget() {
  Flush(std::exchange(error, nullptr));
  noted.clear();
}

void FailedSolve::Raise() {
  for (auto& [feature, note] : noted) {
    note->AddRef();
    KeptErrors::Store(note, feature);
  }
  qor::Raise(error);
}

// --- What belongs together ---

// The planes of the part stand still for everybody.
static QORListValQORBaseUnknown_var ListMoversOf(const QORICst_var& constraint) {
  QORListValQORBaseUnknown_var movers;
  const QORIExtCst_var data = constraint;
  for (int element : {1, 2, 3})
    for (const QORIExtBloc_var bloc : QORListValQORBaseUnknown_var(data->ListElementBlocs(element))) {
      if (!bloc || IsARefPlane(bloc)) continue;
      constexpr int onSupport = 1;
      bloc->StoreMovableAncestries(bloc, AncestryMode::ForSolve, 0, onSupport);
      movers.Append(bloc);
      for (const QORBaseUnknown_var& carrier : bloc->ListMovableAncestries())
        if (!IsARefPlane(carrier)) movers.Append(carrier);
      bloc->CleanMoveData();
    }
  data->ResetSolverData();
  return movers;
}

std::vector<QORListValQORICst_var> GroupByMovers(const QORListValQORICst_var& constraints) {
  std::vector<int> leaders(std::size_t(constraints.Size()));  // of each constraint one of its group, itself at last
  std::iota(leaders.begin(), leaders.end(), 0);
  auto leaderOf = [&](int one) {
    while (leaders[std::size_t(one)] != one) one = leaders[std::size_t(one)];
    return one;
  };
  std::map<const QORBaseUnknown*, int> movedBy;
  for (int i = 0; i < constraints.Size(); ++i)
    for (const QORBaseUnknown_var& mover : ListMoversOf(constraints[i + 1])) {
      const int first = leaderOf(movedBy.try_emplace(mover->GetImpl(), i).first->second);
      leaders[std::size_t(leaderOf(i))] = first;
    }
  std::map<int, QORListValQORICst_var> groups;
  for (int i = 0; i < constraints.Size(); ++i) groups[leaderOf(i)].Append(constraints[i + 1]);
  std::vector<QORListValQORICst_var> found;
  for (auto& [leader, group] : groups) found.push_back(group);
  return found;
}

void BuildMoved(const QORListValQORICst_var& constraints) {
  for (const QORICst_var& constraint : constraints) {
    const QORIExtCst_var data = constraint;
    for (int element : {1, 2, 3})
      for (const QORIExtBloc_var bloc : QORListValQORBaseUnknown_var(data->ListElementBlocs(element)))
        if (bloc) bloc->UpdateAfterAscend();
    data->ResetSolverData();
  }
}
