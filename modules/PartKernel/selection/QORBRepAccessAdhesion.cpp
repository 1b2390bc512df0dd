#include "PartKernel/selection/QORBRepAccessAdhesion.h"

#include <set>

#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/QORNamingPart.h"
#include "features/QORISpecAttribute.h"
#include "geometry/QORFace.h"
#include "naming/QORBrpGraph.h"

using Services = QORMfBRepUtils;
using Resolve = QORMfBRepResolve;
using Topology = QORMfTopoServices;
using namespace ElementType;

QOR_REGISTER(QORBRepAccessAdhesion, DataExtension, "RidadudovaZavuzaz", "QORBrpObject")
QOR_ANSWERS(QORBRepAccessAdhesion, QORIBRepAccess)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIBRepAccessPriv)
QOR_ANSWERS(QORBRepAccessAdhesion, QORILinkableObject)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIFeaturize)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIConnector)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIMove)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIPathAccess)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIAccessReferenceObject)
QOR_ANSWERS(QORBRepAccessAdhesion, QORIDump)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIRSur, QORBRepAccessPreCond)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIOrientation, QORBRepAccessPreCond)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIBorderREdge, QORBRepAccessPreCond)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIWireREdge, QORBRepAccessPreCond)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIREdgeAccess, QORBRepAccessPreCond)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIBorderFVertex, QORBRepAccessPreCond)
QOR_ANSWERS_IF(QORBRepAccessAdhesion, QORIFVertexAccess, QORBRepAccessPreCond)

int QORBRepAccessPreCond(QORBaseUnknown* object, const GUID* interfaceId) {
  static const struct {
    GUID interfaceId;
    QORMfBRepAccessElementType type;
  } answered[] = {
      {QORIRSur::Id, Face},
      {QORIOrientation::Id, Face},
      {QORIBorderREdge::Id, BorderEdge},
      {QORIREdgeAccess::Id, BorderEdge},
      {QORIWireREdge::Id, WireEdge},
      {QORIREdgeAccess::Id, WireEdge},
      {QORIBorderFVertex::Id, BorderVertex},
      {QORIFVertexAccess::Id, BorderVertex},
  };

  QORIBRepAccess_var selection = object;
  QORIBRepAccess* asked = selection;  // of whatever validity
  for (auto& row : answered)
    if (asked && row.interfaceId == *interfaceId && asked->IsBRepElementType(row.type)) return 1;
  return 0;
}

// --- Life ---

QORBRepAccessAdhesion::QORBRepAccessAdhesion() : Answers(NoElement) {}

QORBRepAccessAdhesion::~QORBRepAccessAdhesion() {
  if (QORNamingPart* registry = GetRegistry()) registry->RemoveAdhesion(this);
}

static bool Bears(const QORBrpObject& node, const QORCell_var& cell) {
  for (int i = 1; i <= node.GetNbAssociatedObjects(); ++i)
    if (node.GetAssociatedObject(i) == cell) return true;
  return false;
}

static bool Fits(QORMfBRepAccessElementType type, const QORCell_var& cell) {
  int dimension = type == Face ? 2 : type == BorderEdge || type == WireEdge ? 1 : 0;
  return type != NoElement && (!cell || cell->GetDimension() == dimension);
}

int QORBRepAccessAdhesion::Init(const QORCell_var& cell, QORReportSelect* given, QORBrpScope* scope,
                                QORMfBRepAccessElementType knownType) {
  // Lists of ancestors and of former states tell no cell or scope: what was picked stays picked where it was. So it
  // does when somebody looks for neighbours in an earlier result.
  QORBrpScope* picked = !cell && scope && selectingScope ? GetSelectingScope() : nullptr;
  if (picked && picked->GetBrpEle() > scope->GetBrpEle() && IsInScope(picked)) scope = nullptr;
  if ((cell && !(cell == selectingCell)) || (scope && scope != selectingScope)) {
    Trace("RAZ DONNEES MEMBRES");
    Forget();
    selectingCell = nullptr;
    selectingFeature = nullptr;
    type = NoElement;
    whole = nullptr;
  }
  if (given) SetSelector(given);
  if (cell) selectingCell = cell;
  if (scope) SetSelectingScope(scope);
  if (Fits(knownType, GetSelectingCell())) type = knownType;
  if (cell && scope) whole = Bears(*GetBrpObject(), cell) ? nullptr : Services::GetFirstAssociatedNode(cell, scope);
  whole ? AddDelegation(cell) : RestoreDelegation();
  GetNamingContext(QORINamingPart::ClassName());
  if (QORNamingPart* registry = GetRegistry()) registry->AddAdhesion(this);
  if (QORMfBRepDump::Debug(MFDebug_InitSelect))
    Dump(DumpLevel::Line);
  else if (QORMfBRepDump::Debug(MFDebug_InitSelect2))
    Dump(DumpLevel::LineWithLabel);
  return 0;
}

static bool IsInUse(const QORBrpScope* scope) { return scope && !scope->IsPassive() && !scope->IsDeleted(); }

int QORBRepAccessAdhesion::CheckValidity() {
  QORBrpObject* node = GetBrpObject();
  bool exists = node && !node->IsNull();
  bool current = exists && IsInUse((whole ? whole : node)->GetCreatingScope());
  if (whole && !current) return 0;  // the node may be one with others elsewhere now
  SetValid(valid ? exists : current);
  return exists && valid;
}

void QORBRepAccessAdhesion::SetValid(int now) {
  QORBrpObject* node = GetBrpObject();
  if (node && !(now == 1 && node->IsNull())) BRepSelection::SetValid(now);
}

int QORBRepAccessAdhesion::IsEqual(const QORBaseUnknown* other) const { return other && other->GetImpl() == GetImpl(); }

QORMfBRepAccessElementType QORBRepAccessAdhesion::GetBRepElementType() {
  if (type == Face || type == BorderEdge || type == BorderVertex || type == WireEdge) return type;
  QORCell_var cell = GetSelectingCell();
  QORMfBRepAccessElementType found = NoElement;
  if (cell && cell->GetDimension() == 0) found = BorderVertex;
  if (cell && cell->GetDimension() == 2) found = Face;
  if (cell && cell->GetDimension() == 1)
    if (QORBody_var body = GetBody()) found = Topology::IsAWireEdge(cell, body) ? WireEdge : BorderEdge;
  if (found != NoElement) type = found;
  return found;
}

// --- The node and its scopes ---

QORBrpObject* QORBRepAccessAdhesion::GetBrpObject() { return dynamic_cast<QORBrpObject*>(GetImpl()); }

QORBrpScope* QORBRepAccessAdhesion::GetCreatingScope() {
  QORBrpObject* node = GetBrpObject();
  return node ? node->GetCreatingScope() : nullptr;
}

QORListPtrQORBrpScope QORBRepAccessAdhesion::ListCreatingScopes() { return {GetCreatingScope()}; }

static int PositionIn(const QORBrpScope& scope, const QORBrpObject* node) {
  auto& nodes = scope.Nodes();
  auto found = std::ranges::find(nodes, node);
  return !scope.IsDeleted() && found != nodes.end() ? int(found - nodes.begin()) + 1 : 0;
}

QORBrpObject* QORBRepAccessAdhesion::NodeOfFace() { return whole && CheckValidity() ? whole : GetBrpObject(); }

int QORBRepAccessAdhesion::IsInScope(QORBrpScope* scope) {
  MfAssert(scope, "scope");
  return PositionIn(*scope, NodeOfFace());
}

QORCell_var QORBRepAccessAdhesion::GetSelectingCell() {
  QORBrpObject* node = GetBrpObject();
  if (selectingCell || !node || !node->GetNbAssociatedObjects()) return selectingCell;
  return node->GetAssociatedObject(1);
}

QORReportSelect* QORBRepAccessAdhesion::GetSelector(int mode) {
  MfAssert(GetSelectingScope(), "Scope");
  return BRepSelection::GetSelector(mode);
}

void QORBRepAccessAdhesion::SetSelectingScope(QORBrpScope* scope) {
  selectingScope = scope;
  QORISpecObject_var feature = scope ? QORMfFindFeature(scope) : nullptr;
  if (feature) selectingFeature = feature;
}

// The scope in which the selection is read. When the feature on which it was
// picked has lost it, the choice depends on the part as it is now and is not
// kept.
QORBrpScope* QORBRepAccessAdhesion::GetSelectingScope() {
  if (!CheckValidity()) return nullptr;
  if (IsInUse(selectingScope)) return selectingScope;

  QORIGeometricalElement_var element = static_cast<const QORISpecObject_var&>(selectingFeature);
  QORBrpScope* scope = element ? element->GetScope() : nullptr;
  if (scope && IsInScope(scope)) {
    const char* event = selectingScope ? "Mise a jour Cache _selectingScope" : "Init Cache _selectingScope";
    SetSelectingScope(scope);
    Trace(event, scope);
    return scope;
  }
  if (QORBrpScope* chosen = ChooseScope()) return chosen;
  scope = NodeOfFace()->GetCreatingScope();
  Trace("Force dynamique selectingScope (creatingScope)", scope);
  return scope;
}

static QORBrpScope* ScopeOf(const QORIGeometricalElement_var& element) {
  return element ? element->GetScope() : nullptr;
}

// The result of the main body when it shows the element, else that of the last
// shape before it which does.
QORBrpScope* QORBRepAccessAdhesion::ChooseScope() {
  QORIPrtPart_var root = GetNamingContext(QORIPrtPart::ClassName());
  QORISpecObject_var last = root ? root->GetMainToolResult() : nullptr;
  if (!QORIGeometricalElement_var(last)) return nullptr;

  if (QORBrpScope* scope = ScopeOf(last)) {
    if (scope != GetCreatingScope() && !IsInScope(scope)) return nullptr;
    Trace(scope == GetCreatingScope() ? "Force dynamique selectingScope"
                                      : "Force dynamique selectingScope "
                                        "(dernier feature visible de la part)",
          scope);
    return scope;
  }

  QORISpecObject_var current = Services::GetReferenceFeature(last), previous;
  while (current) {
    QORIShapeInOutAccess_var shape = current;
    QORISpecAttribute_var input;
    if (shape) shape->GetResultINAttribute(input);
    QORISpecAttribute_var linked = input ? input->GetReferred() : nullptr;
    QORISpecObject_var owner = linked ? linked->GetOwner() : nullptr;
    QORBrpScope* scope = ScopeOf(owner);
    if (owner) previous = Services::GetReferenceFeature(owner);
    if (scope && (scope == GetCreatingScope() || IsInScope(scope))) {
      if (scope == GetCreatingScope())
        Trace("Force dynamique selectingScope");
      else
        Trace("Force dynamique selectingScope ", scope);
      return scope;
    }
    if (scope || !previous || previous == current) return nullptr;
    current = previous;
  }
  return nullptr;
}

// --- History ---

static QORMfNodeReportType TypeOf(QORBrpObject* node) { return Resolve::GetReportType(node); }

namespace {
// Those of former results do not count.
QORListPtrQORBrpObject Children(QORBrpObject* node) {
  QORListPtrQORBrpObject children;
  for (int i = 1; i <= node->GetNbChildren(); ++i)
    if (QORBrpObject* child = node->GetChild(i); !child->GetCreatingScope()->IsPassive()) children.Append(child);
  return children;
}

QORListPtrQORBrpObject Children(QORBrpObject* node, QORMfNodeReportType type) {
  QORListPtrQORBrpObject children;
  for (QORBrpObject* child : Children(node))
    if (TypeOf(child) == type) children.Append(child);
  return children;
}

// The first nodes, going up or down through links of one type, that are not of
// that type themselves or end the way.
class Frontier {
 public:
  explicit Frontier(QORMfNodeReportType type) : type(type) {}

  void Ascend(QORBrpObject* node) {
    if (!seen.insert(node).second) return;
    bool through = TypeOf(node) == type && node->GetNbParents();
    for (int i = 1; through && i <= node->GetNbParents(); ++i) Ascend(node->GetParent(i));
    if (!through) nodes.Append(node);
  }

  void Descend(QORBrpObject* node) {
    if (!seen.insert(node).second) return;
    for (QORBrpObject* child : Children(node, type)) Descend(child);
    if (!Children(node).Size()) nodes.Append(node);
  }

  QORListPtrQORBrpObject nodes;

 private:
  QORMfNodeReportType type;
  std::set<QORBrpObject*> seen;
};

QORListPtrQORBrpObject Parents(QORBrpObject* node) {
  QORListPtrQORBrpObject parents;
  for (int i = 1; i <= node->GetNbParents(); ++i) parents.Append(node->GetParent(i));
  return parents;
}

// The features whose results the nodes were made in, each once.
QORListValQORISpecObject_var FeaturesOf(const QORListPtrQORBrpObject& nodes, const char* condition = "scope") {
  QORListValQORISpecObject_var features;
  for (QORBrpObject* node : nodes) {
    QORBrpScope* scope = node->GetCreatingScope();
    MfAssert(scope, condition);
    QORISpecObject_var feature = QORMfFindFeature(scope);
    if (feature && !features.Locate(feature)) features.Append(feature);
  }
  return features;
}
}  // namespace

// A face merged from several goes by the name of one of them. The other features don't know that name.
static QORListPtrQORBrpObject Namesakes(const QORListPtrQORBrpObject& nodes, const QORBrpObject& named) {
  const QORString* name = named.GetEtiquette();
  QORListPtrQORBrpObject namesakes;
  for (QORBrpObject* node : nodes)
    if (name && node->GetEtiquette() && *node->GetEtiquette() == *name) namesakes.Append(node);
  return namesakes.Size() ? namesakes : nodes;
}

QORISpecObject_var QORBRepAccessAdhesion::GetInitialFeature(QORMfNodeReportType reportType) {
  QORBrpObject* node = GetBrpObject();
  if (!node) return nullptr;
  Frontier origins(reportType);
  origins.Ascend(node);
  origins.nodes = Namesakes(origins.nodes, *node);
  QORListValQORISpecObject_var features = FeaturesOf(origins.nodes);
  if (!features.Size() && TypeOf(node) == reportType) features = FeaturesOf(Parents(node));
  if (!features.Size()) features = FeaturesOf({node}, "scope != NULL");
  if (!features.Size()) qor::Raise(new QORMfErrInternalError("specs not found"));
  QORISpecObject_var earliest;
  if (features.Size() > 1) Services::GetEarliestFeature(features, earliest);
  return earliest ? earliest : features[1];
}

QORISpecObject_var QORBRepAccessAdhesion::GetInitialFeature() {
  if (!CheckValidity()) return nullptr;
  if (!initialFeature) initialFeature = GetInitialFeature(0);
  return initialFeature;
}

QORISpecObject_var QORBRepAccessAdhesion::GetLastFeature() {
  if (!lastFeature && GetBrpObject()) {
    QORListPtrQORBrpObject resolved = ResolveBrpObjects();
    QORBrpScope* common = resolved.Size() > 1 ? Resolve::GetCreatingScope(resolved) : nullptr;
    lastFeature = QORMfFindFeature(common ? common : GetCreatingScope());
  }
  return lastFeature;
}

static bool Descends(QORBrpObject* node, QORBrpObject* ancestor, QORMfNodeReportType type) {
  return type == 2 ? node->IsDescendantOf(ancestor) : Resolve::IsDescendantOf(node, ancestor, type);
}

static QORListPtrQORBrpObject DescendantsIn(QORBrpScope& scope, QORBrpObject* ancestor, QORMfNodeReportType type) {
  QORListPtrQORBrpObject found;
  for (QORBrpObject* node : scope.Nodes())
    if (Descends(node, ancestor, type)) found.Append(node);
  return found;
}

// A selection on each node, with a reference for whoever gets the list.
QORListPtrQORIBRepAccess QORBRepAccessAdhesion::Select(const QORListPtrQORBrpObject& selected, QORBrpScope* scope) {
  QORListPtrQORIBRepAccess accesses;
  QORMfBRepAccessElementType own = GetBRepElementType();
  for (QORBrpObject* node : selected) {
    QORIBRepAccess_var access = Services::GetNodeBRepAccess(node, scope, own);
    QORIBRepAccess* selection = access;  // null for a result that an update has replaced
    if (selection) selection->AddRef();  // valid or not
    accesses.Append(selection);
  }
  return accesses;
}

QORListPtrQORIBRepAccess QORBRepAccessAdhesion::ListDescendantAccesses(const QORISpecObject_var& feature,
                                                                       QORMfNodeReportType reportType) {
  NeedValid();
  if (QORBrpScope* scope = feature ? Services::GetScope(feature) : nullptr)
    return Select(DescendantsIn(*scope, NodeOfFace(), reportType), scope);
  QORBrpObject* node = GetBrpObject();
  QORListPtrQORBrpObject found = Children(node, reportType);
  std::reverse(found.begin(), found.end());
  Frontier last(reportType);
  last.Descend(node);
  found.Append(last.nodes);
  found.RemoveDuplicates();
  return Select(found, nullptr);
}

QORListPtrQORIBRepAccess QORBRepAccessAdhesion::ListAncestorAccesses(const QORIGeometricalElement_var& support,
                                                                     QORMfNodeReportType reportType) {
  NeedValid();
  QORListPtrQORBrpObject found;
  if (QORBrpScope* scope = ScopeOf(support)) {
    QORBrpObject* face = NodeOfFace();
    for (QORBrpObject* other : scope->Nodes())
      if (Descends(face, other, reportType)) found.Append(other);
    return Select(found, scope);
  }
  QORBrpObject* node = GetBrpObject();
  if (TypeOf(node) == reportType) found = Parents(node);
  Frontier origins(reportType);
  origins.Ascend(node);
  found.Append(origins.nodes);
  found.RemoveDuplicates();
  return Select(found, nullptr);
}

// The earlier states of the element, as long as each became nothing else. Those of deleted features are gone.
QORListPtrQORIBRepAccess QORBRepAccessAdhesion::ListModificationAccesses() {
  QORBrpObject* node = GetBrpObject();
  if (!node) return {};
  QORListPtrQORBrpObject states;
  auto isThere = [](QORBrpObject* state) { return !state->GetCreatingScope()->IsDeleted(); };
  while (TypeOf(node) == 0 && node->GetNbParents() == 1) {
    node = node->GetParent(1);
    if (Children(node, 0).Size() > 1) return Select(states, nullptr);
    if (isThere(node)) states.Append(node);
  }
  if (isThere(node) || node == GetBrpObject()) states.AppendOnce(node);
  return Select(states, nullptr);
}

QORListValQORISpecObject_var QORBRepAccessAdhesion::ListModificationFeatures() {
  std::vector<QORIBRepAccess_var> accesses;
  for (QORIBRepAccess* listed : ListModificationAccesses()) accesses.push_back(qor::Take(listed));
  QORListValQORISpecObject_var features;
  for (const QORIBRepAccess_var& access : accesses) {
    MfAssert(access, "validBRepAccess != NULL_var");
    QORISpecObject_var feature = access->GetLastFeature();
    MfAssert(feature, "validFeature != NULL_var");
    features.AppendOnce(feature);
  }
  return features;
}

// --- Faces ---

QORListPtrQORFace QORBRepAccessAdhesion::ListFaces() { return ListAs<QORFace>(ResolveCells()); }

// The face as it is in the body, be that a later or an earlier one, or where it was picked.
QORFace_var QORBRepAccessAdhesion::FindFace(QORBody_var& body) {
  QORBrpObject* node = NodeOfFace();
  QORBrpScope* scope = GetCreatingScope();
  if (body) {
    MfAssert(node->GetGraph(), "graph");
    scope = node->GetGraph()->FindScopeAssociatedTo(body);
  } else {
    QORISpecObject_var feature = GetSelectingFeature();
    if (!feature) qor::Raise(new QORMfErrInternalError("Selecting feature not found"));
    scope = Services::GetScope(feature);
    body = scope ? Services::GetBodyOfScope(scope) : Services::GetElementBody(feature);
  }
  if (scope && !IsInScope(scope)) {
    auto isSameFace = [&](QORBrpObject* other) { return other->IsDescendantOf(node) || node->IsDescendantOf(other); };
    auto found = std::ranges::find_if(scope->Nodes(), isSameFace);
    node = found == scope->Nodes().end() ? nullptr : *found;
  }
  return node && node->GetNbAssociatedObjects() ? node->GetAssociatedObject(1) : nullptr;
}

int QORBRepAccessAdhesion::GetOrientation(const QORBody_var& given) {
  QORBody_var body = given;
  QORFace_var face = FindFace(body);
  return face && body ? Topology::GetFaceOrientation(face, body) : 0;
}

QORMathPoint QORBRepAccessAdhesion::GetCenter(const QORBody_var& given) {
  QORBody_var body = given;
  QORMathPoint center;
  if (QORFace_var face = FindFace(body)) Topology::EstimateCenter(face, center);
  return center;
}
