#include "PartKernel/selection/QORBRepAccessImpl.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/QORNamingPart.h"
#include "naming/QORReportErrors.h"

using Resolve = QORMfBRepResolve;
using namespace ElementType;

QOR_REGISTER(QORBRepAccessImpl, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORBRepAccessImpl, QORIBRepAccess)
QOR_ANSWERS(QORBRepAccessImpl, QORIBRepAccessPriv)
QOR_ANSWERS(QORBRepAccessImpl, QORILinkableObject)
QOR_ANSWERS(QORBRepAccessImpl, QORIFeaturize)
QOR_ANSWERS(QORBRepAccessImpl, QORIConnector)
QOR_ANSWERS(QORBRepAccessImpl, QORIMove)
QOR_ANSWERS(QORBRepAccessImpl, QORIPathAccess)
QOR_ANSWERS(QORBRepAccessImpl, QORIAccessReferenceObject)
QOR_ANSWERS(QORBRepAccessImpl, QORIDump)

// --- Life ---

QORBRepAccessImpl::QORBRepAccessImpl(const QORCell_var& cell, QORReportSelect* given, QORBrpScope* scope,
                                     const QORListPtrQORBrpObject& known, QORMfBRepAccessElementType type)
    : BRepSelection(type) {
  selector.reset(given);
  selectingScope = scope;
  selectingCell = cell;
  nodes = known;
}

QORBRepAccessImpl::~QORBRepAccessImpl() {
  if (QORNamingPart* registry = GetRegistry()) registry->RemoveAccessImpl(this);
}

int QORBRepAccessImpl::Init(const QORCell_var&, QORReportSelect*, QORBrpScope*, QORMfBRepAccessElementType) {
  qor::Raise(new QORMfErrImpossibleOperation("only for QORBRepAccessAdhesion "));
}

void QORBRepAccessImpl::Init() {
  RestoreDelegation();
  GetNamingContext(QORINamingPart::ClassName());
  if (QORNamingPart* registry = GetRegistry()) registry->AddAccessImpl(this);
  if (QORMfBRepDump::Debug(MFDebug_InitSelect))
    Dump(DumpLevel::Line);
  else if (QORMfBRepDump::Debug(MFDebug_InitSelect2))
    Dump(DumpLevel::LineWithLabel);
}

static bool Exists(QORBrpObject* node) { return node && !node->IsNull(); }

static bool IsCurrent(QORBrpObject* node) {
  QORBrpScope* scope = Exists(node) ? node->GetCreatingScope() : nullptr;
  return scope && !scope->IsPassive();
}

int QORBRepAccessImpl::CheckValidity() {
  bool current = false;
  Flush(qor::Guard([&] {
    QORListPtrQORBrpObject resolved = ResolveBrpObjects();
    current = resolved.Size() >= 2 && std::ranges::all_of(resolved, IsCurrent);
  }));
  SetValid(current);
  return current;
}

QORMfBRepAccessElementType QORBRepAccessImpl::GetBRepElementType() {
  if (type == Edge || type == Vertex || type == WireVertex) return type;
  MfAssert(selectingCell, "cell!=NULL_var");
  QORMfBRepAccessElementType found = NoElement;
  if (selectingCell->GetDimension() == 1) found = Edge;
  if (selectingCell->GetDimension() == 0)
    if (QORBody_var body = GetBody())
      found = QORMfTopoServices::IsAWireVertex(selectingCell, body) ? WireVertex : Vertex;
  if (found != NoElement) type = found;
  return found;
}

// --- Equality ---

static bool Includes(const QORListPtrQORBrpObject& all, const QORListPtrQORBrpObject& some) {
  return std::ranges::all_of(some, [&](QORBrpObject* node) { return node && all.Locate(node); });
}

// Selections of the same cell between the same nodes. The cells count, too: a
// notch leaves two edges between two faces.
int QORBRepAccessImpl::IsEqual(const QORBaseUnknown* object) const {
  if (!object || !valid) return 0;
  if (object->GetImpl() == GetImpl()) return 1;
  QORIBRepAccess_var other = object->GetImpl();
  if (!other) return 0;
  QORCell_var otherCell = other->GetSelectingCell();
  bool sameCell = selectingCell && selectingCell == otherCell;
  if (!sameCell && selectingCell && otherCell) return 0;

  bool sameNodes = false;
  QORError* error = qor::Guard([&] {
    QORListPtrQORBrpObject own = const_cast<QORBRepAccessImpl*>(this)->ResolveBrpObjects();
    QORListPtrQORBrpObject theirs = other->ResolveBrpObjects();
    sameNodes = own.Size() && theirs.Size() && Includes(own, theirs) && Includes(theirs, own);
  });
  bool lost = dynamic_cast<QORReportConnexityError*>(error);
  Flush(error);
  return lost ? sameCell : sameNodes;
}

// --- Scopes and nodes ---

QORBrpScope* QORBRepAccessImpl::GetSelectingScope() {
  bool current = selectingScope && !selectingScope->IsPassive() && !selectingScope->IsDeleted();
  return current ? selectingScope : nullptr;
}

void QORBRepAccessImpl::SetSelectingScope(QORBrpScope* scope) {
  if (scope && !scope->IsPassive() && !scope->IsDeleted()) selectingScope = scope;
}

QORListPtrQORBrpScope QORBRepAccessImpl::ListCreatingScopes() {
  QORListPtrQORBrpScope scopes;
  for (QORBrpObject* node : ResolveBrpObjects())
    if (Exists(node) && !scopes.Locate(node->GetCreatingScope())) scopes.Append(node->GetCreatingScope());
  return scopes;
}

int QORBRepAccessImpl::IsInScope(QORBrpScope* scope) {
  MfAssert(scope, "scope");
  QORListPtrQORBrpObject resolved = ResolveBrpObjects();
  return resolved.Size() &&
         std::ranges::all_of(resolved, [&](QORBrpObject* node) { return !Exists(node) || scope->Has(node); });
}

QORListValQORBaseUnknown_var QORBRepAccessImpl::ResolveNodeAccesses() {
  return GetSelectingScope() ? BRepSelection::ResolveNodeAccesses() : QORListValQORBaseUnknown_var();
}

QORListValQORBaseUnknown_var QORBRepAccessImpl::ResolveAccesses() {
  QORListValQORBaseUnknown_var accesses;
  for (QORBrpObject* node : ResolveBrpObjects()) accesses.Append(QORIBRepAccess_var(Exists(node) ? node : nullptr));
  return accesses;
}

// --- Selectors ---

QORReportSelect* QORBRepAccessImpl::GetSelector(int mode) {
  return GetSelectingScope() ? BRepSelection::GetSelector(mode) : nullptr;
}

void QORBRepAccessImpl::SetSelector(QORReportSelect* given) {
  NeedValid();
  BRepSelection::SetSelector(given);
}

int QORBRepAccessImpl::IsImpactedBy(const QORISpecObject_var& feature, int mode) {
  NeedValid();
  return BRepSelection::IsImpactedBy(feature, mode);
}

QORListValQORISpecObject_var QORBRepAccessImpl::GetNecessaryFeatures(int mode) {
  NeedValid();
  return BRepSelection::GetNecessaryFeatures(mode);
}

QORListValQORBaseUnknown_var QORBRepAccessImpl::ResolveBRep(QORBrpScope* scope, int) {
  QORListValQORBaseUnknown_var accesses;
  LentSelector own(*this, SelectorFor(scope, SelectorMode::Usual));
  if (own) Resolve::ResolveBRep(own, scope, accesses);
  accesses.RemoveDuplicates();
  return accesses;
}

QORListValQORBaseUnknown_var QORBRepAccessImpl::ResolveCells(QORBrpScope* scope, int) {
  return BRepSelection::ResolveCells(scope, SelectorMode::Usual);
}

QORListValQORBaseUnknown_var QORBRepAccessImpl::ResolveSupportCells(QORBrpScope* scope, QORRawCollint& counts, int) {
  return BRepSelection::ResolveSupportCells(scope, counts, SelectorMode::Usual);
}

// --- History ---

QORISpecObject_var QORBRepAccessImpl::GetInitialFeature(QORMfNodeReportType reportType) {
  if (!valid) return nullptr;
  QORListValQORBaseUnknown_var accesses = ResolveAccesses();
  QORBrpScope* scope = GetSelectingScope();
  const std::unique_ptr<QORReportSelect> whole(scope ? BuildSelector(scope, BRepType::Functional) : nullptr);
  return whole ? Resolve::GetInitialFeature(accesses, whole.get(), reportType) : nullptr;
}

QORISpecObject_var QORBRepAccessImpl::GetInitialFeature() {
  if (!valid) return nullptr;
  if (!initialFeature) initialFeature = GetInitialFeature(0);
  return initialFeature;
}

QORISpecObject_var QORBRepAccessImpl::GetLastFeature() {
  if (!lastFeature) {
    QORListValQORBaseUnknown_var accesses = ResolveAccesses();
    lastFeature = Resolve::GetLastFeature(accesses);
  }
  return lastFeature;
}

// Those candidates all of whose nodes are related to one of these, with a reference each for whoever gets the list.
template <class Related>
static QORListPtrQORIBRepAccess ListRelated(const QORListPtrQORBrpObject& nodes,
                                            const QORListValQORBaseUnknown_var& candidates, const Related& related) {
  QORListPtrQORIBRepAccess accesses;
  for (QORIBRepAccess_var candidate : candidates) {
    auto isRelated = [&](QORBrpObject* theirs) {
      return std::ranges::any_of(nodes, [&](QORBrpObject* own) { return related(theirs, own); });
    };
    if (!std::ranges::all_of(candidate->ResolveBrpObjects(), isRelated)) continue;
    candidate->AddRef();
    accesses.Append(candidate);
  }
  return accesses;
}

QORListPtrQORIBRepAccess QORBRepAccessImpl::ListDescendantAccesses(const QORISpecObject_var& feature,
                                                                   QORMfNodeReportType reportType) {
  if (!feature) qor::Raise(new QORMfErrNotYetImplemented);
  return ListRelated(ResolveBrpObjects(), ResolveBRep(feature, SelectorMode::Usual),
                     [&](auto* theirs, auto* own) { return Resolve::IsDescendantOf(theirs, own, reportType); });
}

QORListPtrQORIBRepAccess QORBRepAccessImpl::ListAncestorAccesses(const QORIGeometricalElement_var& support,
                                                                 QORMfNodeReportType reportType) {
  if (!support) qor::Raise(new QORMfErrNotYetImplemented);
  return ListRelated(ResolveBrpObjects(), ResolveBRep(QORISpecObject_var(support), SelectorMode::Usual),
                     [&](auto* theirs, auto* own) { return Resolve::IsDescendantOf(own, theirs, reportType); });
}

QORListPtrQORIBRepAccess QORBRepAccessImpl::ListModificationAccesses() { qor::Raise(new QORMfErrImpossibleOperation); }

QORListValQORISpecObject_var QORBRepAccessImpl::ListModificationFeatures() {
  qor::Raise(new QORMfErrNotYetImplemented);
}
