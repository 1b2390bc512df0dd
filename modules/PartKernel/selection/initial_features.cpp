// The feature that brought a selected face, edge or vertex into being, and the last one whose result still has it.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/merged_faces.h"
#include "PartKernel/selection/selector_answers.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"

// --- From the label alone ---

// The features that made the faces around an edge or a vertex, as far as they still exist.
static QORListValQORISpecObject_var MakersOfFaces(QORReportSelect& selector, const QORINamingContext_var& context) {
  QORRawCollint numbers;
  std::unique_ptr<QORListPtrQORString> labels(selector.GetSupportLabel());
  for (QORString* text : *labels) {
    std::unique_ptr<QORString> label(text);
    numbers.Append(int(QORReportRsur(label.get()).GetIDScope()));
  }
  QORListValQORISpecObject_var makers;
  for (int number : numbers)  // some may be refused, so the texts have gone before
    if (auto maker = QORMfFindSpecObject(number, context)) makers.Append(maker);
  return makers;
}

QORISpecObject_var QORMfBRepResolve::GetInitialFeature(QORReportSelect* selector,
                                                       const QORINamingContext_var& context) {
  MfAssert(selector, "Selector");
  MfAssert(context, "!!namingContext");
  const char* kind = selector->IsA();
  if (kind == QORReportRsur::GetSelectType()) return QORMfFindSpecObject(int(selector->GetIDScope()), context);
  if (kind == QORReportVertex::GetSelectType()) {
    Features makers = MakersOfFaces(*selector, context);
    return QORMfBRepUtils::GetInitialFeatureOfFvertex(makers);
  }
  if (kind != QORReportIRedge::GetSelectType()) return nullptr;
  Features makers = MakersOfFaces(*selector, context);
  return makers.Size() == 2 ? QORMfBRepUtils::GetInitialFeatureOfFedge(makers[1], makers[2]) : nullptr;
}

// --- From what the selector finds in a scope ---

QORISpecObject_var QORMfBRepResolve::GetInitialFeature(QORReportSelect* selector, QORBrpScope* scope,
                                                       QORMfNodeReportType type) {
  MfAssert(selector, "Selector");
  GraphOf(scope);
  SelectedNodes found;
  if (!IsAnswered("nodes", selector, scope, [&] { found.Find(selector, scope); }) || !found.nodes) return nullptr;
  TraceResolved("nodes", *found.nodes);
  if (!found.nodes->Size()) MfRefuse("nodes not found");

  QORISpecObject_var initial;  // of several elements that of the last one
  for (int i = 1, count = found.CountElements(); i <= count; ++i) {
    Nodes around = found.Around(i);
    if (around.Locate(nullptr)) continue;
    Objects faces;
    for (QORBrpObject* node : around) faces.Append(QORIBRepAccess_var(NamedPart(selector, node)));
    initial = faces.Size() == 1   ? QORIBRepAccess_var(faces[1])->GetInitialFeature(type)
              : faces.Size() == 2 ? GetInitialFeature(faces[1], faces[2], nullptr, type)
                                  : GetInitialFeature(faces, nullptr, type);
  }
  return initial;
}

// --- From the faces around an edge or a vertex ---

// Of two features the later one made the edge: the other face reaches its result.
QORISpecObject_var QORMfBRepResolve::GetInitialFeature(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2,
                                                       QORReportSelect* selector, QORMfNodeReportType type) {
  MfAssert(face1, "!!rsur1");
  MfAssert(face2, "!!rsur2");
  QORISpecObject_var initial1 = face1->GetInitialFeature(type), initial2 = face2->GetInitialFeature(type);
  MfAssert(initial1, "!!initialFeature1");
  MfAssert(initial2, "!!initialFeature2");
  if (initial1 == initial2) return initial1;
  auto answers = [&](const QORISpecObject_var& result, const QORIBRepAccess_var& otherFace) {
    QORBrpScope* scope = QORMfBRepUtils::GetFeatureScope(result, nullptr);
    return scope && IsAncestor(selector, otherFace->GetBrpObject(), scope);
  };
  QORISpecObject_var result1 = QORMfBRepUtils::GetResultFeature(initial1),
                     result2 = QORMfBRepUtils::GetResultFeature(initial2);
  return answers(result2, face1) ? result2 : answers(result1, face2) ? result1 : nullptr;
}

// The feature that made all the faces; else the first in the part's history whose result has known them all.
QORISpecObject_var QORMfBRepResolve::GetInitialFeature(Objects& faces, QORReportSelect* selector, QORMfNodeReportType) {
  if (!faces.Size()) MfRefuse("empty rsurs list");
  Nodes nodes;
  Features ancestorFeatures, makers;
  QORRawCollint counts;
  for (const QORIBRepAccess_var face : faces) {
    MfAssert(face, "!!rsur");
    Nodes ancestors;
    nodes.Append(face->GetBrpObject());
    counts.Append(GetAllAncestors(selector, face->GetBrpObject(), ancestors));
    for (int i = ancestors.Size(); i >= 1; --i) {  // from the oldest one on
      QORBrpScope* scope = ancestors[i]->GetCreatingScope();
      MfAssert(scope, "AncestorScope");
      QORISpecObject_var feature = QORMfFindFeature(scope);
      bool isOldest = i == ancestors.Size();
      if (isOldest && feature && !makers.Locate(feature)) makers.Append(feature);
      ancestorFeatures.Append(QORMfBRepUtils::GetResultFeature(feature));
    }
  }
  if (makers.Size() <= 1 && !counts.Locate(0)) return makers.First();

  Features known, candidates;
  for (const QORISpecObject_var& feature : ancestorFeatures)
    if (feature) known.Append(feature);
  QORMfBRepUtils::SortFeatures(known, candidates);
  for (const QORISpecObject_var& candidate : candidates)
    if (ValideInitialFeature(selector, nodes, candidate, ancestorFeatures, counts)) return candidate;
  return nullptr;
}

int QORMfBRepResolve::ValideInitialFeature(QORReportSelect* selector, Nodes& nodes, const QORISpecObject_var& candidate,
                                           Features& ancestors, QORRawCollint& counts) {
  MfAssert(candidate, "!!RefFeature");
  MfAssert(nodes.Size(), "nbNodesAppuis");
  QORBrpScope* scope = QORMfBRepUtils::GetFeatureScope(candidate, nullptr);
  for (int i = 1; i <= nodes.Size(); ++i)
    if (!IsInSpecsList(i, candidate, ancestors, counts) && !(scope && IsAncestor(selector, nodes[i], scope))) return 0;
  return 1;
}

int QORMfBRepResolve::IsInSpecsList(int node, const QORISpecObject_var& candidate, Features& ancestors,
                                    QORRawCollint& counts) {
  MfAssert(candidate, "!!RefFeature");
  MfAssert(node, "iAppui");
  MfAssert(node <= counts.Size(), "iAppui <= nbInds");
  int first = 1;
  for (int i = 1; i < node; ++i) first += counts[i];
  for (int position = counts[node]; position >= 1; --position)
    if (ancestors[first + position - 1] == candidate) return position;
  return 0;
}

// --- Last features ---

QORISpecObject_var QORMfBRepResolve::GetLastFeature(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2) {
  MfAssert(face1, "!!rsur1");
  MfAssert(face2, "!!rsur2");
  QORISpecObject_var last1 = face1->GetLastFeature(), last2 = face2->GetLastFeature();
  MfAssert(last1, "!!lastFeature1");
  MfAssert(last2, "!!lastFeature2");
  if (last1 == last2) return last1;
  auto holds = [](const QORISpecObject_var& feature, const QORIBRepAccess_var& face) {
    QORBrpScope* scope = QORMfBRepUtils::GetFeatureScope(feature, nullptr);
    return scope && face->IsInScope(scope);
  };
  return holds(last2, face1) ? last2 : holds(last1, face2) ? last1 : nullptr;
}

QORISpecObject_var QORMfBRepResolve::GetLastFeature(Objects& faces) {
  if (!faces.Size()) MfRefuse("empty rsurs list");
  Features lastFeatures;
  for (const QORIBRepAccess_var face : faces) {
    MfAssert(face, "!!rsur");
    QORISpecObject_var last = face->GetLastFeature();
    MfAssert(last, "!!lastFeature");
    lastFeatures.AppendOnce(last);
  }
  if (lastFeatures.Size() == 1) return lastFeatures[1];
  for (const QORISpecObject_var& last : lastFeatures) {
    QORBrpScope* scope = QORMfBRepUtils::GetFeatureScope(last, nullptr);
    auto isThere = [&](const QORIBRepAccess_var& face) {
      return face->GetLastFeature() == last || face->IsInScope(scope);
    };
    if (scope && std::all_of(faces.begin(), faces.end(), isThere)) return last;
  }
  return nullptr;
}

QORBrpScope* QORMfBRepResolve::GetCreatingScope(Nodes& nodes) {
  if (!nodes.Size()) MfRefuse("empty Nodes list");
  Scopes scopes;
  for (QORBrpObject* node : nodes) {
    QORBrpScope* scope = node->GetCreatingScope();
    MfAssert(scope, "!!creatingScope");
    scopes.AppendOnce(scope);
  }
  if (scopes.Size() == 1) return scopes[1];
  for (QORBrpScope* scope : scopes) {
    auto isThere = [&](QORBrpObject* node) { return node->GetCreatingScope() == scope || scope->Has(node); };
    if (std::all_of(nodes.begin(), nodes.end(), isThere)) return scope;
  }
  return nullptr;
}
