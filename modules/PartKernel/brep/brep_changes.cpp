// How a feature for selected cells gets another selection or support, what is the same selection, and what it needs.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/lent_selector.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"

using Resolve = QORMfBRepResolve;

// --- Another selection ---

int QORMfBRep::IsCompatibleSelection(const QORBaseUnknown_var& selection) {
  // By type: which elements it takes, a bit for each.
  enum Element { Face = 1, Edge = 2, Vertex = 4, BorderEdge = 8, BorderVertex = 16, WireEdge = 32, WireVertex = 64 };

  constexpr int accepted[] = {Face | Edge | Vertex | WireVertex, Face | Edge | BorderEdge | WireEdge,
                              BorderEdge | BorderVertex, WireEdge | WireVertex};
  MfAssert(selection, "!!select");
  QORIBRepAccess_var access = selection;
  if (!access || access->GetCellDimension() != GetDimension()) return 0;
  QORMfBRepType type = GetBRepType();
  return type <= 3 && (accepted[type] >> access->GetBRepElementType() & 1);
}

int QORMfBRep::Modify(const QORBaseUnknown_var& selection) {
  return Modify(selection, nullptr, MfDefaultFeatureSupport);
}

int QORMfBRep::Modify(const QORBaseUnknown_var& selection, const QORISpecObject_var& support, int flags) {
  MfAssert(selection, "!!select");
  if (!IsCompatibleSelection(selection)) MfRefuse("selected Object not compatible with BrepFeature to modify");
  if (IsSameBRep(selection)) return 0;
  QORIBRepAccess_var access = selection;
  QORMfBRepType type = GetBRepType();
  if (IsSupportChained())
    NeedAncestorInSupport(access);
  else
    ChangeSupport(access, support, flags);
  if (!QORMfBRepUtils::IsCompatibleElementType(type, access->GetBRepElementType())) return 0;
  QORISpecObject_var label = access->GetSpecLabel(type);
  if (!label) return 0;
  SetLabel(label);
  return 1;
}

// A later form of an element can be found in the support, a new one can't.
void QORMfBRep::NeedAncestorInSupport(const QORIBRepAccess_var& selection) {
  QORIGeometricalElement_var support = GetSupportGeometricalElement(OwnSupport);
  if (!support || selection->IsInScopeOf(support)) return;
  QORListPtrQORIBRepAccess ancestors;
  QORError* error = qor::Guard([&] { ancestors = selection->ListAncestorAccesses(support, 0); });
  if (error && !IsLost(error)) qor::Raise(error);
  Flush(error);
  for (QORIBRepAccess* ancestor : ancestors) ancestor->Release();
  if (!ancestors.Size())
    MfRefuse(
        "invalid selected object -> pas dans le scope du support ou pas d "
        "ancetre dans le scope du support ");
}

void QORMfBRep::ChangeSupport(const QORIBRepAccess_var& selection, const QORISpecObject_var& given, int flags) {
  QORISpecObject_var before = GetSupport(), support = given;
  if (!support) {
    unsigned long mode = flags & MfDefaultFeatureSupport ? GetFeaturizationSupportFlag() : flags;
    support = QORMfBRepUtils::GetSupportFeature(selection, GetBRepType(), nullptr, mode);
  }
  if (!support || support == before) return;
  if (before && !IsCompatibleSupport(before, support))
    MfRefuse("invalid selected object ->  new support selectione invalide");
  Connect(MaSupport, support);
}

// Both in the same body.
bool QORMfBRep::IsCompatibleSupport(const QORISpecObject_var& before, const QORISpecObject_var& support) {
  MfAssert(before, "!!oldSupport");
  MfAssert(support, "!!support");
  if (before == support) return true;
  QORISpecObject_var shapeSupport = MasterOf(support), oldShapeSupport = MasterOf(before);
  MfAssert(shapeSupport, "!!shapeSupport");
  MfAssert(oldShapeSupport, "!!oldShapeSupport");
  auto fatherOf = [](const QORIMechanicalFeature_var& shape) { return shape->GetMechanicalFather(); };
  return fatherOf(shapeSupport) == fatherOf(oldShapeSupport);
}

// --- Where the support goes ---

int QORMfBRep::SupportToInitialFeature() {
  QORISpecObject_var support = GetSupport();
  QORISpecAttribute_var input;
  if (QORIShapeInOutAccess_var owner = QORIShapeFeatureBody_var(support) ? GetOwningShape() : nullptr)
    owner->GetResultINAttribute(input);
  QORIGeometricalElement_var element = input ? input->GetSpecObject() : nullptr;
  // Behind a shape that failed stands a former result, which may not know the face yet.
  QORBrpScope* scope = element && QORISpecObject_var(element)->IsUpToDate(nullptr) ? element->GetScope() : nullptr;
  if (!scope) return 0;
  QORISpecObject_var initial = Resolve::GetInitialFeature(UsedSelector(*this), scope, 0);
  if (initial && !(initial == support) && IsCompatibleSupport(support, initial)) Connect(MaSupport, initial);
  return 0;
}

int QORMfBRep::ReconnectSupport(int mode) {
  constexpr int FirstInput = 1;
  QORISpecAttribute_var source = GetAttribute(MaSupport)->GetReferred();
  if (source && source->GetQuality() == sp_IN) return 0;
  QORListValQORISpecAttribute_var inputs;
  if (QORIShapeInOutAccess_var owner = GetOwningShape()) owner->AppendBodyINAttributes(inputs);
  QORISpecObject_var support = GetSupport();
  for (const QORISpecAttribute_var& input : inputs) {
    QORISpecObject_var feature = input->GetSpecObject();
    QORISpecObject_var master = MasterOf(feature);
    if (!support || !QORIShapeFeatureBody_var(master)) continue;
    // Alone in its body, a shape is its own result: that is where people picked.
    if (mode != FirstInput && !(feature == support) && !(master == support)) continue;
    bool wasUpToDate = IsUpToDate(nullptr);
    QORIMfBRep_var(GetImpl())->SetSupport(QORBaseUnknown_var(input));
    if (mode != FirstInput && wasUpToDate) UpdateFromSupport(input);
    break;
  }
  return 0;
}

// --- The same selection ---

int QORMfBRep::IsSameSelector(const QORReportSelect* other) {
  UsedSelector selector(*this);
  return other && static_cast<QORReportSelect*>(selector)->IsEqual(other);
}

int QORMfBRep::IsSameLabel(const QORUnicodeString& label) {
  TracedErrors traced(*this);
  std::unique_ptr<QORReportSelect> other(Resolve::GetSelector(label));
  return IsSameSelector(other.get());
}

int QORMfBRep::IsSameIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2) {
  MfAssert(shape1, "!!shape1");
  MfAssert(shape2, "!!shape2");
  QORISpecObject_var own1, own2;
  GetIntersectionShapes(own1, own2);
  return own1 && own2 && ((own1 == shape1 && own2 == shape2) || (own1 == shape2 && own2 == shape1));
}

int QORMfBRep::IsSameSelection(const QORBaseUnknown_var& selection, QORMfBRepType type) {
  if (IsSuperBRepType(MfSuperBRep)) return 0;
  if (IsIntersectionBRep()) {
    QORISpecObject_var shape1, shape2;
    if (QORIREdge_var edge = selection) edge->GetTwoFeatures(shape1, shape2);
    return shape1 && shape2 && IsSameIntersection(shape1, shape2);
  }
  QORIBRepAccess_var access = selection;
  return IsSameSelector(Lent(access, access->GetSelector(type)).get());
}

int QORMfBRep::IsSameBRepFeature(const QORBaseUnknown_var& other) {
  QORIMfBRep_var brep = other;
  if (!brep) return 0;
  if (IsSuperBRepType(MfSuperBRep)) {
    QORIMfSuperBRepFeature_var several = QORISpecObject_var(other)->GetAttribute(MaSuperBRep)->GetSpecObject();
    return several && NeedSuperBRep()->IsSame(several);
  }
  if (IsIntersectionBRep()) {
    QORISpecObject_var shape1, shape2;
    if (QORIMfIntersectionBRep_var edge = other) edge->GetIntersectionShapes(shape1, shape2);
    return shape1 && shape2 && IsSameIntersection(shape1, shape2);
  }
  return brep->GetLabel() == GetLabel() || IsSameSelector(Lent(brep, brep->GetSelector()).get());
}

int QORMfBRep::IsSameBRep(const QORBaseUnknown_var& other) {
  if (QORIMfBRep_var(other)) return IsSameBRepFeature(other);
  return QORIBRepAccess_var(other) ? IsSameSelection(other, GetBRepType()) : 0;
}

// --- What the selection needs ---

int QORMfBRep::IsImpactedBy(const QORISpecObject_var& feature) {
  bool isSupport = !IsSupportChained() && feature && (feature == GetSupport() || feature == GetChainedSupport());
  return isSupport || Resolve::IsImpactedBy(UsedSelector(*this), feature);
}

QORListValQORISpecObject_var QORMfBRep::GetNecessaryFeatures() {
  QORListValQORISpecObject_var features;
  Resolve::GetNecessaryFeatures(UsedSelector(*this), GetFeatContainer(), features);
  if (!IsSupportChained())
    for (const QORISpecObject_var& support : {GetSupport(), GetChainedSupport()})
      if (support) features.Append(support);
  features.RemoveDuplicates();
  return features;
}

QORListValQORBaseUnknown_var QORMfBRep::GetMovable() {
  Objects nodes = ResolveNodes(OwnSupport), movables;
  Resolve::GetMovable(UsedSelector(*this), nodes, movables);
  return movables;
}
