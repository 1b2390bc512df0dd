// How a feature for selected cells is made and built: it looks its label up in the scope of its support and keeps what
// it finds in a scope of its own.
#include "NumKit/services/QORSoftwareConfiguration.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfDelegServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/brep/feature_scope.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/features/QORMfAlgoConfigServices.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/solving/blocs/false_constraints.h"
#include "geometry/QORCell.h"
#include "geometry/QORGeoFactory.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportErrors.h"

using Resolve = QORMfBRepResolve;

// --- Made ---

int QORMfBRep::Init(const QORUnicodeString& label, const QORBaseUnknown_var& support, QORMfBRepType type,
                    QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
                    QORMfBRepSupportType supportMode) {
  TracedErrors traced(*this);
  std::unique_ptr<QORReportSelect> selector(Resolve::GetSelector(label));
  QORISpecObject_var feature = Resolve::GetSpecLabel(selector.get(), GetFeatContainer());
  return Init(feature, support, type, bodyMode, withoutBuildError, supportMode);
}

// A selected cell that the support still has is named there. Of any other one the selection gives the name.
int QORMfBRep::Init(const QORBaseUnknown_var& selection, const QORBaseUnknown_var& support, QORMfBRepType type,
                    QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
                    QORMfBRepSupportType supportMode) {
  QORIBRepAccess_var access = selection;
  if (!access) qor::Raise(new QORMfErrNullPointerAccess("BRep"));
  QORMfBRepAccessElementType element = QORMfBRepUtils::GetAccessElementType(access, type, support, 0);
  QORISpecObject_var label;
  if (element == ElementType::NoElement) {
    label = access->GetSpecLabel(type);
  } else {
    QORIGeometricalElement_var home = QORMfBRepUtils::GetSupportFeature(access, type, support, 0);
    label = access->GetSpecLabel(home, QORMfBRepUtils::GetSelectionKind(element, type));
  }
  return Init(label, support, type, bodyMode, withoutBuildError, supportMode);
}

int QORMfBRep::Init(const QORISpecObject_var& label, const QORBaseUnknown_var& support, QORMfBRepType type,
                    QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
                    QORMfBRepSupportType supportMode) {
  QORISpecAttribute_var attribute = support;
  if (attribute)
    SetSupport(support);
  else if (support)
    Connect(MaSupport, support);
  SetLabel(label);
  SetBRepFlags({type, bodyMode, withoutBuildError, MfSimpleBRep, supportMode});
  QORMfAlgoConfigServices::CreateConfigurationData(GetImpl());
  UpdateFromSupport(attribute);
  if (QORMfBRepDump::Debug(MFDebug_BRep)) Dump(DumpLevel::Block);
  return 0;
}

// What an input refers to is an output: that of the shape feature before it.
static bool IsReady(const QORISpecAttribute_var& support) {
  auto refuse = [](const char* text) { qor::Raise(new QORMfErrInternalError(text)); };
  if (support->GetQuality() == sp_OUT) return support->IsUpToDate(nullptr);
  if (support->GetQuality() != sp_IN) refuse("not IN/OUT support attribute");
  QORISpecAttribute_var source = support->GetReferred();
  if (source && source->GetQuality() != sp_OUT) refuse("Invalid IN /OUT support attribute chainage");
  return source && source->IsUpToDate(nullptr);
}

// An update would build the support as well, so one that is not up to date is taken as it is.
void QORMfBRep::UpdateFromSupport(const QORBaseUnknown_var& support) {
  QORISpecAttribute_var attribute = support;
  QORISpecObject_var feature = support;
  if (!support) {
    attribute = GetSupportAttribute()->GetReferred();
    feature = GetSupport();
  }
  bool isReady = attribute ? IsReady(attribute) : feature && feature->IsUpToDate(nullptr);
  QORError* error = qor::Guard([&] { isReady ? Update(nullptr) : Build(); });
  if (error) Trace(MFDebug_Error, "*** ERROR *** ");
  Flush(error);
}

void QORMfBRep::remove(int closing) {
  if (!closing) {
    Trace(MFDebug_Delete, "*** Delete *** ");
    DeleteScope();
  }
  QORMfGeom::remove(closing);
}

// --- Build ---

struct QORMfBRep::Found {
  Objects cells;
  QORListPtrQORReportSelect selectors;  // null for a cell where shapes intersect
  QORRawCollint infos;                  // 1 for a cell found by its label

  void Append(const Objects& more, QORReportSelect* selector) {
    cells.Append(more);
    for (int i = 0; i < more.Size(); ++i) {
      selectors.Append(selector);
      infos.Append(selector != nullptr);
    }
  }
};

int QORMfBRep::Build() {
  Trace(MFDebug_Build, "*** Build *** ");
  if (QORBrpScope* support = GetSupportScope(OwnSupport)) {
    BuildFrom(support);
  } else {
    bool isSupportGone = !GetSupport();
    if (!FindScope() || (isSupportGone && KeepsResultAlone())) return 0;
    Fail(isSupportGone ? new QORMfErrInvalidBRepSupportKO("Support detruit") : nullptr);
  }
  int modified = NodeEvent::Modified;
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->SendEvent(&modified);
  return 0;
}

void QORMfBRep::BuildFrom(QORBrpScope* support) {
  Found found;
  QORError* error = qor::Guard([&] { FindCells(support, found); });
  if (error) {
    ForgetSelector();
    Trace(MFDebug_Error | MFDebug_ResolutionGNKO, "*** ERROR *** ");
  }
  if (error && IsLost(error)) return Fail(error);
  if (!error) {
    UnsetUpdateError();
    error = qor::Guard([&] { Store(support, found); });
  }
  if (error) {
    RemoveDelegation();
    DeleteScope();
    qor::Raise(error);
  }
  GetAttribute(MaCurrentResolveScopeInfo)->SetInteger(int(support->GetBrpEle()));
}

// Features with a body of their own did so in documents of the first version.
bool QORMfBRep::KeepsResultAlone() {
  return GetBRepVersion() == MFBRepVersion_JWR2 && GetBodyMode() == BodyMode::Permanent;
}

void QORMfBRep::FindCells(QORBrpScope* scope, Found& found) {
  Objects cells;
  ForgetSelector();
  ByKindOfSelection(
      [&] {
        usedSelector.reset(GetSelector());
        usedScope = scope;
        usedLabel = QORMfGetDiezele(GetLabel());
        FindLabel(cells);
        found.Append(cells, usedSelector.get());
      },
      [&](auto several) {
        several->ResolveCells(scope, found.cells, found.selectors, found.infos, ResolveBy::Everything);
      },
      [&](auto& shape1, auto& shape2) {
        Resolve::ResolveIntersection(shape1, shape2, scope, cells);
        found.Append(cells, nullptr);
      });
}

// Names are resolved as in the level of the software that did it first.
void QORMfBRep::FindLabel(Objects& cells) {
  Trace(MFDebug_ResolutionGN, "*** Resolution GN *** ");
  QORSoftwareConfiguration* configuration = nullptr;
  int isCurrent = 0;
  QORMfAlgoConfigServices::GetConfiguration(GetImpl(), configuration, isCurrent);
  std::unique_ptr<QORSoftwareConfiguration> owned(configuration);
  Resolve::Resolve(usedSelector.get(), usedScope, cells);
  if (isCurrent) QORMfAlgoConfigServices::StoreConfiguration(GetImpl(), configuration);
}

void QORMfBRep::ForgetSelector() {
  usedSelector.reset();
  usedScope = nullptr;
}

void QORMfBRep::Store(QORBrpScope* support, Found& found) {
  if (!found.cells.Size()) {
    DeleteScope();
    return;
  }
  MfAssert(found.cells.Size() == found.selectors.Size(), "nbCells==nbSelectors");
  MfAssert(found.selectors.Size() == found.infos.Size(), "nbSelectors==nbInfos");
  if (IsSuperBRepType(MfSBWithMultiBody))
    NeedSuperBRep()->RebuildScope(support, found.cells, found.selectors, found.infos);
  QORCell_var first;
  QORMfBRepUtils::FillScope(GetGeometry(), ReplaceScope(), GetBodyMode(), GetDimension(), GetBRepVersion(), support,
                            found.cells, found.selectors, found.infos, first);
  const QORString memory = usedSelector ? usedSelector->GetMemory(support) : QORString();
  if (QORBrpObject* node = memory.IsNull() ? nullptr : MemoryNode()) node->CreateInfo()->SetLabel(memory);
  if (first) SetDelegation(first);
}

// --- Errors ---

bool QORMfBRep::HasUpdateError() { return TestExistingUpdateError(); }

QORUnicodeString QORMfBRep::MessageOf(QORError* cause) {
  if (!cause) return "Error Feature BRep";
  auto* own = dynamic_cast<QORMfError*>(cause);
  return own && !own->ErrorString().IsEmpty() ? own->ErrorString() : cause->GetNLSMessage();
}

QORMfErrUpdate* QORMfBRep::SetBRepUpdateError(QORError* cause) {
  auto* error = new QORMfErrBRepUpdate(GetBodyOf(FindScope()));
  error->SetDiagnostic(1, MessageOf(cause));
  UnsetUpdateError();
  SetUpdateError(error);
  KeptErrors::Keep(error);
  return error;
}

// The result of the last good build stays: people are shown where the selection was.
void QORMfBRep::Fail(QORError* cause) {
  constexpr int Raised = 0;
  RemoveDelegation();
  if (QORICst_var(GetFather()) && IsSwitchedOff(GetImpl())) {
    DeleteScope();
    return Flush(cause);
  }
  QORMfErrUpdate* error = SetBRepUpdateError(cause);
  Flush(cause);
  if (GetBuildErrorMode() != Raised) return;
  error->AddRef();
  qor::Raise(error);
}

// --- Scopes ---

QORBrpGraph* QORMfBRep::GetBrpGraph() { return QORMfGraphOfPart(GetFeatContainer()); }

QORGeoFactory_var QORMfBRep::GetGeometry() const {
  return QORIPrtContainer_var(GetFeatContainer())->GetGeometryContainer();
}

QORBrpScope* QORMfBRep::FindScope() { return FeatureScope::Find(GetImpl(), GetBrpGraph()); }

QORBrpScope* QORMfBRep::ReplaceScope() {
  DeleteScope();
  return FeatureScope::Create(GetImpl(), GetBrpGraph());
}

// Empty for a shape feature that failed.
static QORBaseUnknown_var ResultOf(const QORIShapeFeatureBody_var& shape) {
  QORBaseUnknown_var result;
  QORIUpdateError_var errors = shape;
  QORIShapeInOutAccess_var plugs = shape;
  if (plugs && !(errors && errors->TestExistingUpdateError())) plugs->GetResultOUTFeature(result);
  return result;
}

// What is relimited is looked up before a shape feature that failed, in the last result there is.
QORIGeometricalElement_var QORMfBRep::GetSupportGeometricalElement(const QORIGeometricalElement_var& element) {
  if (element) return QORMfBRepUtils::GetResultFeature(element);
  QORISpecObject_var support = GetSupport();
  QORISlaveGeometry_var slave = support;
  QORIShapeFeatureBody_var master = slave && IsBRepType(BRepType::Relimited) ? slave->IsSlaveTo() : nullptr;
  if (master && !ResultOf(master)) {
    do master = master->GetPreviousShape();
    while (master && !ResultOf(master));
    return master ? ResultOf(master) : nullptr;
  }
  if (QORIGeometricalElement_var own = support) return own;
  return QORIMfBRep_var(support) ? QORMfBRepUtils::GetSupportElement(support) : nullptr;
}

QORBrpScope* QORMfBRep::GetSupportScope(const QORIGeometricalElement_var& element) {
  QORIGeometricalElement_var support = GetSupportGeometricalElement(element);
  return support ? support->GetScope() : nullptr;
}

// The feature knows the scope that its last build looked into.
QORBrpScope* QORMfBRep::GetScope(QORBrpScope* supportScope, int noCheck) {
  QORBrpScope* own = FindScope();
  if (!own || noCheck || IsUpToDate(nullptr) || HasUpdateError()) return own;
  QORISpecAttribute_var builtFrom = GetAttribute(MaCurrentResolveScopeInfo);
  if (!supportScope) supportScope = GetSupportScope(OwnSupport);
  bool isInPhase = supportScope && builtFrom->TestValue() && builtFrom->GetInteger() == int(supportScope->GetBrpEle());
  return isInPhase ? own : nullptr;
}

int QORMfBRep::DeleteScope() {
  QORBrpGraph* graph = GetBrpGraph();
  FeatureScope::Delete(GetImpl(), graph);
  return graph != nullptr;
}

// --- Resolution ---

int QORMfBRep::ResolveCells(QORBrpScope* scope, Objects& cells, int noCache) {
  MfAssert(scope, "scope");
  cells.RemoveAll();
  if (HasUpdateError()) RaiseLost();
  bool isSupport = scope == GetSupportScope(OwnSupport);
  if (isSupport && !noCache && ListStoredCells(cells, 0)) return cells.Size();
  QORRawCollint infos;
  ByKindOfSelection([&] { Resolve::Resolve(UsedSelector(*this, scope), scope, cells); },
                    [&](auto several) { several->ResolveCells(scope, cells, infos, ResolveBy::Everything); },
                    [&](auto& shape1, auto& shape2) { Resolve::ResolveIntersection(shape1, shape2, scope, cells); });
  if (isSupport && cells.Size()) SetDelegation(cells[1]);
  return cells.Size();
}

int QORMfBRep::ResolveCells(const QORIGeometricalElement_var& element, Objects& cells, int noCache) {
  QORBrpScope* scope = GetSupportScope(element);
  return scope ? ResolveCells(scope, cells, noCache) : 0;
}

void QORMfBRep::RaiseLost() { qor::Raise((new QORReportConnexityError)->PutList()); }

bool QORMfBRep::IsLost(const QORError* error) {
  return error->IsAKindOf(QORReportConnexityError::ClassName()) || error->IsAKindOf(QORMfErrUnresolveBRep::ClassName());
}

QORMfBRep::Objects QORMfBRep::ResolveBRep(const QORIGeometricalElement_var& element) {
  Objects found;
  QORRawCollint infos;
  if (QORBrpScope* scope = GetSupportScope(element))
    ByKindOfSelection(
        [&] { Resolve::ResolveBRep(UsedSelector(*this, scope), scope, found); },
        [&](auto several) { several->ResolveBRep(scope, found, infos, ResolveBy::Everything); },
        [&](auto& shape1, auto& shape2) { Resolve::ResolveBRepIntersection(shape1, shape2, scope, found); });
  return found;
}

QORMfBRep::Objects QORMfBRep::ResolveNodes(const QORIGeometricalElement_var& element, int selection) {
  Objects found;
  QORRawCollint infos;
  if (QORBrpScope* scope = GetSupportScope(element))
    ByKindOfSelection(
        [&] { Resolve::ResolveNodes(UsedSelector(*this, scope), scope, selection, found); },
        [&](auto several) { several->ResolveNodes(scope, selection, found, infos, ResolveBy::Everything); },
        [&](auto& shape1, auto& shape2) {
          Resolve::ResolveNodesIntersection(shape1, shape2, scope, selection, found);
        });
  return found;
}

// With several bodies, only the scope of the whole selection has all cells.
int QORMfBRep::ListStoredCells(Objects& cells, int noCheck) {
  QORBrpScope* own = GetScope(nullptr, noCheck);
  if (own && IsSuperBRepType(MfSBWithMultiBody)) own = NeedSuperBRep()->GetScope();
  QORMfBRepUtils::ListScopeCells(own, GetDimension(), cells);
  if (cells.Size()) SetDelegation(cells[1]);
  return cells.Size();
}

// --- The geometry as which the feature answers ---

int QORMfBRep::SetDelegation(const QORCell_var& cell) {
  MfAssert(cell, "cell != NULL_var");
  QORGeometry_var geometry = QORMfTopoServices::GetCellGeometry(cell);
  if (!geometry) qor::Raise(new QORMfErrInternalError("Geometry not found"));
  QORMfDelegServices::RestoreDelegatedInterfaces(GetImpl(), geometry);
  return 0;
}

int QORMfBRep::RemoveDelegation() {
  QORMfDelegServices::RemoveDelegatedGeometry(GetImpl(), nullptr);
  return 0;
}

int QORMfBRep::RestoreDelegatedInterfaces() {
  Objects cells;
  QORError* error = qor::Guard([&] { ResolveCells(OwnSupport, cells); });
  if (!error) return 0;
  bool isUnresolved =
      error->IsAKindOf(QORReportInternalError::ClassName()) || error->IsAKindOf(QORMfErrUnresolveBRep::ClassName());
  if (!isUnresolved) qor::Raise(error);
  Flush(error);
  return 1;
}
