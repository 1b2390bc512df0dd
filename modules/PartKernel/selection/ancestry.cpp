// Where nodes come from: the way from a node through what it was modified from, back to the node that brought it into
// being.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORISpecObject.h"
#include "naming/QORBrpGraph.h"

int QORMfBRepResolve::IsDescendantOf(QORBrpObject* node, QORBrpObject* ancestor, QORMfNodeReportType mode) {
  if (mode == ReportType::Covering) return node == ancestor || node->IsDescendantOf(ancestor);
  Nodes reached{node};  // each once: the pieces of a face may have been merged again
  for (int i = 1; i <= reached.Size(); ++i) {
    QORBrpObject* from = reached[i];
    if (from == ancestor) return 1;
    QORMfNodeReportType type = GetReportType(from);
    if ((mode == ReportType::Modification && type != ReportType::Modification) ||
        (mode == ReportType::Generation && type > ReportType::Covering))
      continue;
    for (int j = 1; j <= from->GetNbParents(); ++j) reached.AppendOnce(from->GetParent(j));
  }
  return 0;
}

// --- The way back ---

static QORBrpScope* LivingScope(const QORBrpObject& node) {
  QORBrpScope* scope = node.GetCreatingScope();
  return scope && !scope->IsDeleted() ? scope : nullptr;
}

// Whether the selection can still be found in that scope. Hidden elements are never asked.
static bool Reaches(QORReportSelect* selector, const QORISpecObject_var& feature, QORBrpScope* scope) {
  if (!selector || QORIMfHiddenGeomElt_var(feature)) return true;
  std::unique_ptr<QORReportSelect> copy(
      QORMfBRepResolve::GetSelector(selector));  // the selector keeps what it found last
  return QORMfBRepResolve::IsSolvable(copy.get(), scope);
}

// One step: the node, if it counts, and where the way goes on. Of merged faces it follows those that still reach the
// selection, from the earliest feature; until the first merge there is no choice to be made.
int QORMfBRepResolve::ValidNode(QORReportSelect* selector, int& merges, QORBrpObject* node, QORBrpObject*& valid,
                                QORBrpObject*& next) {
  MfAssert(node, "iNode");
  valid = nullptr;
  next = nullptr;
  QORMfNodeReportType type = GetReportType(node);
  int parents = node->GetNbParents();
  if (type == ReportType::Generation || type == ReportType::Covering) valid = node;
  if (type != ReportType::Modification || !parents) return valid != nullptr;

  if (parents == 1) {
    QORBrpObject* parent = node->GetParent(1);
    QORBrpScope* scope = LivingScope(*parent);
    if (!scope) return 0;
    valid = node;
    if (!merges || Reaches(selector, QORMfFindFeature(scope), scope)) next = parent;
    return 1;
  }

  ++merges;
  valid = node;
  Features features;
  Nodes kept;
  for (int i = 1; i <= parents; ++i) {
    QORBrpObject* parent = node->GetParent(i);
    QORBrpScope* scope = LivingScope(*parent);
    QORISpecObject_var feature = scope ? QORMfFindFeature(scope) : nullptr;
    if (!feature || features.Locate(feature) || !Reaches(selector, feature, scope)) continue;
    features.Append(feature);
    kept.Append(parent);
  }
  QORISpecObject_var earliest;
  int position = features.Size() > 1 ? QORMfBRepUtils::GetEarliestFeature(features, earliest) : features.Size();
  if (position) next = kept[position];
  return 1;
}

int QORMfBRepResolve::GetAllAncestors(QORReportSelect* selector, QORBrpObject* node, Nodes& ancestors) {
  MfAssert(node, "node");
  int merges = 0, before = ancestors.Size();
  while (node) {
    QORBrpObject *valid, *next;
    if (ValidNode(selector, merges, node, valid, next)) ancestors.Append(valid);
    node = next;
  }
  return ancestors.Size() - before;
}

bool QORMfBRepResolve::IsAncestor(QORReportSelect* selector, QORBrpObject* node, QORBrpScope* scope) {
  MfAssert(node, "node");
  MfAssert(scope, "scope");
  int merges = 0;
  while (node) {
    QORBrpObject *valid, *next;
    if (ValidNode(selector, merges, node, valid, next) && scope->Has(valid)) return true;
    node = next;
  }
  return false;
}

// --- Scopes that hold nodes ---

bool QORMfBRepResolve::ScopeWithSameNodes(QORBrpScope* scope1, QORBrpScope* scope2) {
  if (scope1->GetNbNodes() != scope2->GetNbNodes()) return false;
  for (int i = 1; i <= scope1->GetNbNodes(); ++i)
    if (!scope2->Has(scope1->GetNode(i))) return false;
  return true;
}

int QORMfBRepResolve::IsInScope(QORBrpObject* node, QORBrpScope* scope) {
  MfAssert(node, "node");
  MfAssert(scope, "scope");
  for (int i = 1; i <= scope->Size(); ++i)
    if (scope->GetNode(i) == node) return i;
  return 0;
}
