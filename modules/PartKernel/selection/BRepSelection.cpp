// Who a selection is, and how it is written down.
#include "PartKernel/selection/BRepSelection.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/QORNamingPart.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/selection/selector_answers.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/QOREdge.h"
#include "geometry/QOREdgeCurve.h"
#include "geometry/QORFace.h"

using Services = QORMfBRepUtils;

// --- Selectors on loan ---

LentSelector::~LentSelector() {
  if (std::uncaught_exceptions() > errorsBefore && QORMfBRepDump::Debug(MFDebug_Error)) {
    QORMfTrace::trace << comError;
    QORMfBRepDump::DumpOBJ(QORBaseUnknown_var(&owner), 0);
    QORMfTrace::trace << "  (" << at.file_name() << " @" << int(at.line()) << ")" << endl;
  }
  owner.ReleaseSelector(selector);
}

// --- Identity and validity ---

int BRepSelection::IsNull() const { return !const_cast<BRepSelection*>(this)->CheckValidity(); }

void BRepSelection::NeedValid() {
  if (!CheckValidity()) qor::Raise(new QORMfErrInvalidBRepObject("Selecting Object is Invalid"));
}

QORBrpScope* BRepSelection::NeedScope() {
  QORBrpScope* scope = GetSelectingScope();
  if (!scope) qor::Raise(new QORMfErrInvalidBRepObject("Selecting Object is Invalid"));
  return scope;
}

void BRepSelection::Forget() {
  selector.reset();
  selectingScope = nullptr;
  initialFeature = nullptr;
  lastFeature = nullptr;
  nodes.RemoveAll();
  cells.RemoveAll();
}

// A scope that somebody gave to an invalid selection is what makes it valid
// again: it stays. The trace names the node only of a valid selection.
void BRepSelection::SetValid(int now) {
  if (now == int(valid) || (now != 0 && now != 1)) return;
  bool losesNode = !now && GetBrpObject();
  if (losesNode) Trace("Swap Validity  FALSE (Raz Donnees Caches)");
  QORBrpScope* given = now ? selectingScope : nullptr;
  valid = now;
  Forget();
  selectingScope = given;
  if (!losesNode) Trace(now ? "Swap Validity TRUE" : "Swap Validity FALSE");
}

void BRepSelection::Trace(const char* event, QORBrpScope* scope) {
  if (!QORMfBRepDump::Debug(MFDebug_InitSelect)) return;
  QORMfTrace::trace << " --> " << event;
  if (scope) {
    QORMfTrace::trace << " (";
    QORMfBRepDump::DumpGN(scope);
    QORMfTrace::trace << ") ";
  }
  QORMfTrace::trace << " : ";
  QORMfBRepDump::DumpOBJ(Self(), 0);
  QORMfTrace::trace << endl;
}

QORNamingPart* BRepSelection::GetRegistry() {
  QORINamingPart_var registry = static_cast<const QORBaseUnknown_var&>(part);
  return registry ? registry->GetNamingPart() : nullptr;
}

int BRepSelection::IsSame(const QORBaseUnknown_var& other) { return other && CheckValidity() && IsEqual(other); }

static QORReportSelect* SelectorOf(QORIBRepAccess& selection, int mode) {
  return mode == SelectorMode::Usual ? selection.GetSelector() : selection.GetSelector(mode);
}

int BRepSelection::IsSameSelector(QORReportSelect* other, int mode) {
  if (!other || !CheckValidity()) return 0;
  LentSelector own(*this, SelectorOf(*this, mode));
  return own && static_cast<QORReportSelect*>(own)->IsEqual(other);
}

int BRepSelection::IsSame(const QORBaseUnknown_var& other, int mode) {
  if (!other || !CheckValidity()) return 0;
  if (other->GetImpl() == GetImpl()) return 1;
  int same = 0;
  Flush(qor::Guard([&] {
    QORIBRepAccess_var answer = other;
    QORIBRepAccess* selection = answer;
    if (!selection) return;
    LentSelector theirs(*selection, SelectorOf(*selection, mode));
    same = IsSameSelector(theirs, mode);
  }));
  return same;
}

// --- Selectors ---

QORReportSelect* BRepSelection::BuildSelector(QORBrpScope* scope, int kind) {
  MfAssert(scope, "Scope");
  return QORMfBRepResolve::GetSelector(scope, GetSelectingCell(), kind, GetWantedNodes());
}

static QORMathPoint PlaceOf(const QORCell_var& cell) {
  if (const QORFace_var face = cell) return face->centre();
  const QOREdge_var edge = cell;
  return edge->curve()->point((edge->parameter(1) + edge->parameter(2)) / 2);
}

// A functional feature stands for the cell as its maker left it, before others cut it. The same faces may have met
// elsewhere there, too: it is the one on which the selected cell lies.
QORReportSelect* BRepSelection::BuildFunctionalSelector(QORBrpScope* made) {
  std::unique_ptr<QORReportSelect> whole(BuildSelector(GetSelectingScope(), BRepType::Functional));
  QORListValQORBaseUnknown_var cells;
  if (made) IsFound([&] { cells = FindCells(whole.get(), made); });
  if (!cells.Size()) return whole.release();
  const QORMathPoint place = cells.Size() > 1 ? PlaceOf(GetSelectingCell()) : QORMathPoint();
  auto distance = [&](const QORGeometry_var& cell) { return DistanceTo(place, cell); };
  const QORCell_var cell = cells.Size() > 1 ? *std::ranges::min_element(cells, {}, distance) : cells[1];
  return QORMfBRepResolve::GetSelector(made, cell, BRepType::Relimited, GetWantedNodes());
}

QORReportSelect* BRepSelection::GetSelector(int mode) {
  int kind = Services::GetSelectionKind(GetBRepElementType(), mode);
  QORBrpScope* scope = GetSelectingScope();
  if (valid && IsFunctional(kind)) {
    const QORIGeometricalElement_var maker = GetInitialFeature();
    return BuildFunctionalSelector(maker ? maker->GetScope() : nullptr);
  }
  if (!valid || kind != BRepType::Relimited) return BuildSelector(scope, kind);
  if (!selector) selector.reset(BuildSelector(scope, kind));
  return selector.get();
}

QORReportSelect* BRepSelection::GetSelector() { return GetSelector(SelectorMode::Usual); }

// With null the old one belongs to whoever still has it.
void BRepSelection::SetSelector(QORReportSelect* next) {
  if (next == selector.get()) return;
  if (!next) return (void)selector.release();
  selector.reset(next);
}

void BRepSelection::ReleaseSelector(QORReportSelect* given) {
  if (given != selector.get()) delete given;
}

// A selector remembers what it found last: in other scopes a copy is asked.
QORReportSelect* BRepSelection::SelectorFor(QORBrpScope* scope, int mode) {
  if (scope == NeedScope()) return GetSelector();
  LentSelector own(*this, GetSelector(mode));
  return QORMfBRepResolve::GetSelector(own);
}

// --- Labels and references ---

QORReportSelect* BRepSelection::SelectorIn(const QORIGeometricalElement_var& support, int mode) {
  MfAssert(support, GetBrpObject() ? "!!ScopeAccess" : "ScopeAccess != NULL_var");
  QORBrpScope* scope = support->GetScope();
  if (!scope) qor::Raise(new QORMfErrInternalError("scope not found on support"));
  if (scope == GetSelectingScope()) return GetSelector(mode);
  int kind = Services::GetSelectionKind(GetBRepElementType(), mode);
  return IsFunctional(kind) ? BuildFunctionalSelector(scope) : BuildSelector(scope, kind);
}

QORUnicodeString BRepSelection::GetExtendedLabel(const QORIGeometricalElement_var& support, int mode) {
  LentSelector selector(*this, SelectorIn(support, mode));
  return selector ? QORMfBRepResolve::GetExtendedLabel(selector) : QORUnicodeString();
}

QORUnicodeString BRepSelection::GetExtendedLabel(int mode) { return GetExtendedLabel(GetSelectingFeature(), mode); }

QORUnicodeString BRepSelection::GetExtendedLabel() { return GetExtendedLabel(SelectorMode::Usual); }

QORUnicodeString BRepSelection::GetTypedExtendedLabel(const QORIGeometricalElement_var& support, int mode) {
  return MfLabelBRepExtension + GetExtendedLabel(support, mode);
}

QORISpecObject_var BRepSelection::GetSpecLabel(const QORIGeometricalElement_var& support, int mode) {
  LentSelector selector(*this, SelectorIn(support, mode));
  if (!selector) return nullptr;
  return QORMfBRepResolve::GetSpecLabel(selector, QORISpecObject_var(support)->GetFeatContainer());
}

QORISpecObject_var BRepSelection::GetSpecLabel(int mode) { return GetSpecLabel(GetSelectingFeature(), mode); }

QORISpecObject_var BRepSelection::GetSpecLabel() { return GetSpecLabel(SelectorMode::Usual); }

QORINamingContext_var BRepSelection::NeedFeatures() {
  QORISpecObject_var root = GetNamingContext(QORISpecObject::ClassName());
  MfAssert(root, "!!part");
  return root->GetFeatContainer();
}

int BRepSelection::IsImpactedBy(const QORISpecObject_var& feature, int mode) {
  LentSelector selector(*this, GetSelector(mode));
  return selector ? QORMfBRepResolve::IsImpactedBy(selector, feature) : 0;
}

int BRepSelection::IsImpactedBy(const QORISpecObject_var& feature) {
  return IsImpactedBy(feature, SelectorMode::Usual);
}

QORListValQORISpecObject_var BRepSelection::GetNecessaryFeatures(int mode) {
  QORINamingContext_var context = NeedFeatures();
  QORListValQORISpecObject_var features;
  LentSelector selector(*this, GetSelector(mode));
  if (selector) QORMfBRepResolve::GetNecessaryFeatures(selector, context, features);
  return features;
}

QORListValQORISpecObject_var BRepSelection::GetNecessaryFeatures() { return GetNecessaryFeatures(SelectorMode::Usual); }

QORNamingReference* BRepSelection::GetNamingReference(int mode, int form) {
  QORINamingContext_var context = NeedFeatures();
  LentSelector selector(*this, GetSelector(mode));
  QORNamingReference* reference = selector ? QORMfBRepResolve::GetNamingReference(selector, context) : nullptr;
  if (!reference || form == PlainReference) return reference;
  return QORMfBRepResolve::GetBRepAccessNamingReference(reference, GetBRepElementType(), GetSelectingFeature());
}

QORNamingReference* BRepSelection::GetNamingReference() {
  return GetNamingReference(SelectorMode::Relimited, PlainReference);
}

// --- Where it was picked ---

QORISpecObject_var BRepSelection::GetSelectingFeature() {
  QORBrpScope* scope = GetSelectingScope();
  return scope ? QORMfFindFeature(scope) : nullptr;
}

static QORISpecObject_var Reference(const QORISpecObject_var& feature) {
  return feature ? Services::GetReferenceFeature(feature) : nullptr;
}

QORISpecObject_var BRepSelection::GetReferenceSelectingFeature() { return Reference(GetSelectingFeature()); }

QORISpecObject_var BRepSelection::GetReferenceInitialFeature() { return Reference(GetInitialFeature()); }

QORBody_var BRepSelection::GetBody() {
  QORBrpScope* scope = GetSelectingScope();
  return scope ? Services::GetBodyOfScope(scope) : nullptr;
}

short BRepSelection::GetLowDimension() { return QORMfTopoServices::GetLowDimension(GetSelectingCell(), GetBody()); }

short BRepSelection::GetHighDimension() { return QORMfTopoServices::GetHighDimension(GetSelectingCell(), GetBody()); }

int BRepSelection::IsInScopeOf(const QORIGeometricalElement_var& support) {
  QORBrpScope* scope = support ? support->GetScope() : nullptr;
  return scope ? IsInScope(scope) : 0;
}
