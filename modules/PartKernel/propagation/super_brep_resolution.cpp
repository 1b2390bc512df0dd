// How a selection of several cells is found in the result of a feature, and what is kept of it.
#include <set>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/lent_selector.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/propagation/QORMfSuperBRepFeature.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_decoding.h"
#include "geometry/QORCell.h"
#include "geometry/QORGeoFactory.h"
#include "naming/QORBrpScope.h"
#include "naming/QORReportErrors.h"

using Resolve = QORMfBRepResolve;

// --- What is known of the last resolution ---

QORMfSuperBRepFeature::Known::Source QORMfSuperBRepFeature::Known::SourceOf(const QORBaseUnknown_var& cell) const {
  if (initialCells.Locate(cell)) return {initialSelector.get(), Marker::Initial};
  for (const Pick& pick : picks)
    if (pick.cells.Locate(cell)) return {pick.selector.get(), Marker::Further};
  return {};
}

// A feature that got another selection has another label.
QORMfSuperBRepFeature::Known::Pick& QORMfSuperBRepFeature::Known::PickOf(const QORISpecObject_var& entry) {
  QORISpecObject_var label = LabelOf(entry);
  for (Pick& pick : picks)
    if (pick.label == label) return pick;
  picks.push_back({label, Selector(Resolve::GetSelector(label)), {}});
  return picks.back();
}

void QORMfSuperBRepFeature::Known::Forget(const QORISpecObject_var& entry) {
  std::erase_if(picks, [label = LabelOf(entry)](const Pick& pick) { return pick.label == label; });
}

// --- Picks and fallbacks ---

// Whether what the work looks for is there.
template <class Work>
static bool IsThere(Work&& work) {
  QORError* error = qor::Guard(work);
  if (!error) return true;
  if (!QORMfBRep::IsLost(error)) qor::Raise(error);
  Flush(error);
  return false;
}

// The cells that a selector stands for; without any when it is lost.
static bool Find(QORReportSelect* selector, QORBrpScope* scope, QORMfSuperBRepFeature::Cells& found) {
  bool isThere = IsThere([&] { Resolve::Resolve(selector, scope, found); });
  if (!isThere) found.RemoveAll();
  return isThere;
}

int QORMfSuperBRepFeature::ResolveInit(const QORISpecObject_var& entry, QORBrpScope* scope, Cells& cells) {
  MfAssert(scope, "scope");
  Known::Pick& pick = known.PickOf(entry);
  Cells added;
  Find(pick.selector.get(), scope, added);
  cells.Append(added);
  if (scope == known.scope) pick.cells = added;
  return added.Size();
}

int QORMfSuperBRepFeature::GetCells(int index, QORBrpScope* scope, Cells& cells) {
  return ResolveInit(GetInit(index), scope, cells);
}

// Whether the propagation and further picks are wanted: always both.
static bool SpreadsBy(QORMfResolution resolution) {
  return resolution == ResolveBy::Everything || resolution == ResolveBy::EverythingToo ||
         resolution == ResolveBy::PropagationAndInits;
}

// Further picks add to the first one. A fallback counts only when there is nothing else, and only the first that is
// still there.
int QORMfSuperBRepFeature::ResolveInitialCells(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) {
  MfAssert(scope, "scope");
  QORIMfBRep_var initial = NeedInitialBRep("!!brep");
  Selector selector = SelectorOf(initial);
  Cells added;
  bool isLost = !Find(selector.get(), scope, added);
  cells.Append(added);
  int found = added.Size();
  if (scope == known.scope && !isLost) {
    known.initialCells = added;
    known.initialSelector = std::move(selector);
  }

  if (SpreadsBy(resolution))
    for (const QORISpecObject_var& init : EntriesOf(inits)) found += ResolveInit(init, scope, cells);
  bool withFallbacks =
      resolution != ResolveBy::PropagationAndInits && (SpreadsBy(resolution) || resolution == ResolveBy::Fallbacks);
  if (withFallbacks && !found)
    for (const QORISpecObject_var& fallback : EntriesOf(secours)) {
      isLost = true;
      found = ResolveInit(fallback, scope, cells);
      if (found) break;
    }
  if (isLost && !found) qor::Raise(new QORMfErrUnresolveBRep);
  return found;
}

// Fallbacks are sought where the initial B-Rep stands.
void QORMfSuperBRepFeature::AddAutomaticSecours(const Cells& cells) {
  QORIMfBRep_var initial = NeedInitialBRep("!!brep");
  QORBrpScope* support = GetSupportScope(nullptr);
  if (!support) return;
  std::vector<Selector> picked;
  picked.push_back(SelectorOf(initial));
  for (const QORISpecObject_var& init : EntriesOf(inits)) picked.push_back(SelectorOf(init));
  auto isPicked = [&](const QORIBRepAccess_var& selection) {
    auto selector = Lent(selection, selection->GetSelector(GetInitialType()));
    return std::ranges::any_of(picked, [&](auto& pick) { return AreEqual(pick.get(), selector.get()); });
  };

  Features fallbacks;
  for (const QORBaseUnknown_var& cell : cells) {
    if (known.SourceOf(cell).selector) continue;
    QORIBRepAccess_var selection = QORBRepDecode(QORCell_var(cell), support);
    if (!selection || isPicked(selection)) continue;
    if (QORISpecObject_var fallback = Featurize(selection)) fallbacks.Append(fallback);
  }
  for (const QORISpecObject_var& fallback : fallbacks) AddSecours(fallback);
}

// --- All cells ---

int QORMfSuperBRepFeature::ResolveCells(QORBrpScope* scope, Cells& cells, QORRawCollint& markers,
                                        QORMfResolution resolution) {
  MfAssert(scope, "scope");
  if (!SpreadsBy(resolution)) {
    int found = ResolveInitialCells(scope, cells, resolution);
    for (int i = 0; i < found; ++i) markers.Append(Marker::Initial);
    return found;
  }

  QORIMfPropagation_var propagation = GetPropagation();
  propagation->Resolve(scope, cells, resolution);
  if (IsAutomaticSecours() && !GetNbSecours() && cells.Size()) {
    Cells candidates;
    propagation->ResolveSecours(scope, cells, candidates, resolution);
    AddAutomaticSecours(candidates);
  }
  // From the first picked cell on, all count as picked.
  int marker = Marker::Reached;
  for (const QORBaseUnknown_var& cell : cells) {
    if (known.initialCells.Size() && cell == known.initialCells[1]) marker = Marker::Initial;
    markers.Append(marker);
  }
  return cells.Size();
}

int QORMfSuperBRepFeature::ResolveCells(QORBrpScope* scope, Cells& cells, QORListPtrQORReportSelect& selectors,
                                        QORRawCollint& markers, QORMfResolution resolution) {
  known = {};
  known.scope = scope;
  Cells found;
  QORRawCollint unused;
  ResolveCells(scope, found, unused, resolution);
  for (const QORBaseUnknown_var& cell : found) {
    Known::Source source = known.SourceOf(cell);
    selectors.Append(source.selector);
    markers.Append(source.marker);
  }
  cells.Append(found);
  return found.Size();
}

int QORMfSuperBRepFeature::IsSolvable(QORBrpScope* scope, QORMfResolution resolution) {
  Cells cells;
  QORListPtrQORReportSelect selectors;
  QORRawCollint markers;
  return IsThere([&] { ResolveCells(scope, cells, selectors, markers, resolution); });
}

// --- The same as selections and as nodes ---

// Where the cells are known, those found by one selector are asked for together.
template <class BySelector, class ByCell>
void QORMfSuperBRepFeature::AppendAnswers(QORBrpScope* scope, QORMfResolution resolution, Cells& answers,
                                          QORRawCollint& markers, BySelector&& bySelector, ByCell&& byCell) {
  Cells cells;
  QORRawCollint cellMarkers;
  ResolveCells(scope, cells, cellMarkers, resolution);
  std::set<QORReportSelect*> asked;
  for (int i = 1; i <= cells.Size(); ++i) {
    Known::Source source{nullptr, cellMarkers[i]};
    if (scope == known.scope) source = known.SourceOf(cells[i]);
    if (source.selector && !asked.insert(source.selector).second) continue;
    Cells found;
    if (source.selector)
      bySelector(source.selector, found);
    else if (QORIBRepAccess_var selection = QORBRepDecode(QORCell_var(cells[i]), scope))
      byCell(selection, found);
    answers.Append(found);
    for (int j = 0; j < found.Size(); ++j) markers.Append(source.marker);
  }
}

int QORMfSuperBRepFeature::ResolveBRep(QORBrpScope* scope, Cells& selections, QORRawCollint& markers,
                                       QORMfResolution resolution) {
  AppendAnswers(
      scope, resolution, selections, markers,
      [&](QORReportSelect* selector, Cells& found) { Resolve::ResolveBRep(selector, scope, found); },
      [](const QORIBRepAccess_var& selection, Cells& found) { found.Append(selection); });
  return selections.Size();
}

int QORMfSuperBRepFeature::ResolveNodes(QORBrpScope* scope, int nodeOption, Cells& nodes, QORRawCollint& markers,
                                        QORMfResolution resolution) {
  auto bySelector = [&](QORReportSelect* selector, Cells& found) {
    Resolve::ResolveNodes(selector, scope, nodeOption, found);
  };
  AppendAnswers(scope, resolution, nodes, markers, bySelector, [&](const QORIBRepAccess_var& selection, Cells& found) {
    bySelector(Lent(selection, selection->GetSelector()).get(), found);
  });
  return 0;
}

QORBaseUnknown_var QORMfSuperBRepFeature::AsSelection(const QORISpecObject_var& entry) {
  QORBrpScope* support = QORIMfBRep_var(entry) ? nullptr : GetSupportScope(nullptr);
  if (!support) return QORIMfBRep_var(entry);
  Cells selections;
  bool isThere = IsThere([&] { Resolve::ResolveBRep(SelectorOf(entry).get(), support, selections); });
  return isThere && selections.Size() ? selections[1] : nullptr;
}

// --- As they are kept ---

bool QORMfSuperBRepFeature::IsInitialBRepInError() {
  QORIUpdateError_var errors = NeedInitialBRep("!!initialBRep");
  return errors && errors->TestExistingUpdateError();
}

QORBrpScope* QORMfSuperBRepFeature::GetScopeInPhase() {
  QORIMfBRepPriv_var initial = GetInitialBRep();
  return initial && initial->GetScope() ? GetScope() : nullptr;
}

int QORMfSuperBRepFeature::ListOwnCells(Cells& cells) {
  return QORMfBRepUtils::ListScopeCells(GetScopeInPhase(), QORMfBRep::GetDimensionOf(GetInitialBRep()), cells);
}

int QORMfSuperBRepFeature::ListCells(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) {
  MfAssert(scope, "scope");
  if (IsInitialBRepInError()) QORMfBRep::RaiseLost();
  if (scope == GetSupportScope(nullptr)) {
    if (int stored = resolution == ResolveBy::Everything ? ListOwnCells(cells) : 0) return stored;
    cells.RemoveAll();
  }
  QORRawCollint markers;
  return ResolveCells(scope, cells, markers, resolution);
}

int QORMfSuperBRepFeature::ListCells(const QORBaseUnknown_var& element, Cells& cells, QORMfResolution resolution) {
  QORBrpScope* scope = GetSupportScope(element);
  return scope ? ListCells(scope, cells, resolution) : 0;
}

int QORMfSuperBRepFeature::ListCells(Cells& cells, QORMfResolution resolution) {
  return ListCells(QORBaseUnknown_var(), cells, resolution);
}

QORBrpScope* QORMfSuperBRepFeature::RebuildScope(QORBrpScope* supportScope, Cells& cells,
                                                 QORListPtrQORReportSelect& selectors, QORRawCollint& markers) {
  DeleteScope();
  if (!cells.Size()) return nullptr;
  MfAssert(cells.Size() == selectors.Size(), "nbCells==nbSelectors");
  MfAssert(selectors.Size() == markers.Size(), "nbSelectors==nbInfos");
  QORIMfBRep_var initial = NeedInitialBRep("!!initialBRep");
  QORBrpScope* own = CreateScope();
  QORCell_var first;
  QORMfBRepUtils::FillScope(QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer(), own,
                            initial->GetBodyMode(), QORMfBRep::GetDimensionOf(initial), initial->GetBRepVersion(),
                            supportScope, cells, selectors, markers, first);
  for (int i = 1; i <= cells.Size(); ++i) {
    if (markers[i] != Marker::Further) continue;
    cells[i] = nullptr;
    selectors[i] = nullptr;
    markers[i] = Marker::Reached;
  }
  return own;
}

// --- Bodies ---

QORBody_var QORMfSuperBRepFeature::GetBody(QORBrpScope* scope) { return QORMfBRepUtils::GetBodyOfScope(scope); }

QORBody_var QORMfSuperBRepFeature::GetOwnBody() {
  QORBrpScope* own = GetScopeInPhase();
  return own && own->GetNbAssociatedObjects() == 1 ? own->GetAssociatedObject(1) : nullptr;
}

QORBody_var QORMfSuperBRepFeature::GetBody() { return IsInitialBRepInError() ? nullptr : GetOwnBody(); }

QORBody_var QORMfSuperBRepFeature::BuildPermanentBody(int buildMode) {
  QORIMfBRep_var initial = NeedInitialBRep("!!initialBRep");
  if (buildMode == BodyMode::Permanent && initial->GetBodyMode() != BodyMode::Permanent)
    qor::Raise(new QORMfErrImpossibleOperation("creation PermanentBody Impossible"));
  if (QORBody_var own = GetOwnBody()) return own;
  QORISpecObject_var(initial)->Build();
  if (QORMfBRepDump::Debug(MFDebug_BRep)) Dump(0);
  return GetOwnBody();
}

QORBody_var QORMfSuperBRepFeature::GetPermanentBody(int buildMode) {
  return IsInitialBRepInError() ? nullptr : BuildPermanentBody(buildMode);
}

QORBody_var QORMfSuperBRepFeature::GetBodyOnError() {
  return IsInitialBRepInError() ? BuildPermanentBody(BodyMode::Temporary) : nullptr;
}

QORBody_var QORMfSuperBRepFeature::GetStoredBodyOnError() { return IsInitialBRepInError() ? GetOwnBody() : nullptr; }

QORListPtrQORCell QORMfSuperBRepFeature::ListCellsOnError() {
  Cells cells;
  if (IsInitialBRepInError()) ListOwnCells(cells);
  return QORMfBRep::OwnedCells(cells);
}
