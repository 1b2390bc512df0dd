// Which results several selected faces have in common, which features made them, and what moves with them.
#include <memory>

#include "PartFacets/interfaces/QORISpecificElement.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_labels.h"
#include "features/QORISpecObject.h"
#include "products/QORIMove.h"

using Objects = QORMfBRepResolve::Objects;
using Scopes = QORMfBRepResolve::Scopes;

// --- Faces in scopes ---

void QORMfBRepResolve::GetCreatingScopes(Objects& faces, Scopes& scopes) {
  for (QORIBRepAccess_var face : faces) scopes.Append(face ? face->GetCreatingScope() : nullptr);
}

// All pairs in which the scope lists the face's node. Former results of features have neither scopes nor faces.
void QORMfBRepResolve::SearchRSursPosition(Scopes& scopes, Objects& faces, QORRawCollint& scopePositions,
                                           QORRawCollint& facePositions) {
  for (int i = 1; i <= scopes.Size(); ++i)
    for (int j = 1; scopes[i] && j <= faces.Size(); ++j) {
      QORIBRepAccess_var face = faces[j];
      if (!face || !face->IsInScope(scopes[i])) continue;
      scopePositions.Append(i);
      facePositions.Append(j);
    }
}

void QORMfBRepResolve::SearchRSurPosition(Scopes& scopes, Objects& faces, int& scope, int& face) {
  QORRawCollint scopePositions, facePositions;
  SearchRSursPosition(scopes, faces, scopePositions, facePositions);
  scope = scopePositions.First();
  face = facePositions.First();
}

static Objects Taken(const QORListPtrQORIBRepAccess& accesses) {
  Objects objects;
  for (QORIBRepAccess* access : accesses) objects.Append(qor::Take(access));
  return objects;
}

// What the face was before, and the face.
static Objects History(const QORIBRepAccess_var& face) {
  Objects history = Taken(face->ListAncestorAccesses(nullptr, 0));
  history.Append(face);
  return history;
}

template <class List>
static void Cut(List& list, int size) {
  while (list.Size() > size) list.RemovePosition(list.Size());
}

// --- Common results ---

// As the faces are in the result of whichever was made later.
static void MeetInOneResult(QORIBRepAccess_var& face1, QORIBRepAccess_var& face2) {
  auto descendant = [](const QORIBRepAccess_var& face, const QORISpecObject_var& result) -> QORIBRepAccess_var {
    Objects descendants = Taken(face->ListDescendantAccesses(result, 0));
    return descendants.First();
  };
  QORISpecObject_var result1 = QORMfBRepUtils::GetResultFeature(face1->GetLastFeature());
  QORISpecObject_var result2 = QORMfBRepUtils::GetResultFeature(face2->GetLastFeature());
  QORIBRepAccess_var later1 = descendant(face1, result2), later2 = descendant(face2, later1 ? result2 : result1);
  if (!later1 && later2) later1 = descendant(face1, result1);
  if (later1) face1 = later1;
  if (later2) face2 = later2;
}

QORBrpScope* QORMfBRepResolve::SearchScopeAncestor(const QORIBRepAccess_var& given1, const QORIBRepAccess_var& given2) {
  MfAssert(given1, "Rsur1");
  MfAssert(given2, "Rsur2");
  QORIBRepAccess_var face1 = given1, face2 = given2;
  MeetInOneResult(face1, face2);
  Objects history1 = History(face1), history2 = History(face2);
  history1.RemoveDuplicates();
  history2.RemoveDuplicates();

  Scopes scopes1, scopes2;
  int scope1 = 0, face = 0, scope2 = 0;
  GetCreatingScopes(history1, scopes1);
  SearchRSurPosition(scopes1, history2, scope1, face);
  if (scope1) {
    Cut(history1, scope1);
    Cut(history2, face);
  }
  GetCreatingScopes(history2, scopes2);
  SearchRSurPosition(scopes2, history1, scope2, face);
  if (scope2) return scopes2[scope2];
  if (scope1) return scopes1[scope1];
  for (QORBrpScope* scope : scopes1)
    if (scope && scopes2.Locate(scope)) return scope;
  return nullptr;
}

void QORMfBRepResolve::SearchScopesAncestor(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2,
                                            Scopes& scopes) {
  MfAssert(face1, "!!rsur1");
  MfAssert(face2, "!!rsur2");
  Objects history1 = History(face1), history2 = History(face2);
  Scopes scopes1, scopes2;
  QORRawCollint found1, found2, faces;
  GetCreatingScopes(history1, scopes1);
  SearchRSursPosition(scopes1, history2, found1, faces);
  if (!found1.Size()) return;
  Cut(history1, found1[found1.Size()]);
  Cut(history2, faces[faces.Size()]);
  GetCreatingScopes(history2, scopes2);
  SearchRSursPosition(scopes2, history1, found2, faces);

  Scopes& candidates = found2.Size() ? scopes2 : scopes1;
  Cut(candidates, found2.Size() ? found2.Size() : found1.Size());
  scopes.Append(candidates);
}

QORBrpScope* QORMfBRepResolve::SearchScopeAncestor(Objects& faces) {
  if (!faces.Size()) MfRefuse("empty rsur list");
  Scopes common;
  for (int i = 1; i <= faces.Size(); ++i)
    for (int j = i + 1; j <= faces.Size(); ++j) {
      Scopes ofPair, kept;
      SearchScopesAncestor(faces[i], faces[j], ofPair);
      if (!ofPair.Size()) MfRefuse("no scope found for rsurs");
      bool isFirst = i == 1 && j == 2;
      for (QORBrpScope* scope : isFirst ? ofPair : common)
        if (ofPair.Locate(scope)) kept.Append(scope);
      common = kept;
    }
  if (common.Size() != 1) MfRefuse("invalid number of scope found");
  return common[1];
}

// --- Masters ---

// The name by which the selector means one of the faces: a merged face bears those of several features.
static std::unique_ptr<QORReportSelect> NameOfFace(QORReportSelect* selector, const QORIBRepAccess_var& face) {
  std::unique_ptr<QORListPtrQORString> labels(selector ? selector->GetSupportLabel() : new QORListPtrQORString);
  std::unique_ptr<QORReportSelect> name;
  for (QORString* text : *labels) {
    std::unique_ptr<QORString> label(text);
    if (name) continue;
    name.reset(QORReportSelect::GetSelect(label.get()));
    QORMfBRepResolve::Nodes nodes;
    Flush(qor::Guard([&] { QORMfBRepResolve::ResolveBrpObject(name.get(), face->GetSelectingScope(), nodes); }));
    if (!nodes.Locate(face->GetBrpObject())) name.reset();
  }
  return name;
}

int QORMfBRepResolve::GetInitialMasterFeatures(QORReportSelect* selector, Objects& faces, Features& masters,
                                               Nodes& nodes) {
  for (QORIBRepAccess_var face : faces) {
    MfAssert(face, "!!rsur");
    Nodes ancestors;
    MfAssert(GetAllAncestors(NameOfFace(selector, face).get(), face->GetBrpObject(), ancestors), "nbAncestors");
    QORBrpObject* oldest = ancestors[ancestors.Size()];
    MfAssert(oldest->GetCreatingScope(), "ScopeAncestor");
    QORISpecObject_var master = QORMfFindFeature(oldest->GetCreatingScope());
    QORIGeometricalElement_var reference = master ? QORMfBRepUtils::GetReferenceFeature(master) : nullptr;
    if (reference) master = reference;
    if (!master || masters.Locate(master)) continue;
    if (reference && !face->IsInScopeOf(reference)) {
      Objects there = Taken(face->ListAncestorAccesses(reference, 0));
      if (there.Size()) oldest = QORIBRepAccess_var(there[1])->GetBrpObject();
    }
    masters.Append(master);
    nodes.Append(oldest);
  }
  return masters.Size();
}

// The master moves, or what it says stands behind that face of it.
int QORMfBRepResolve::GetMovable(QORReportSelect* selector, Objects& faces, Objects& movables) {
  Features masters;
  Nodes nodes;
  GetInitialMasterFeatures(selector, faces, masters, nodes);
  for (int i = 1; i <= masters.Size(); ++i) {
    QORISpecificElement_var specific = masters[i];
    Objects elements;
    int found = 1;
    if (specific && nodes[i]) specific->GetElementsFromKey(QORMfGetKey(masters[i], nodes[i]), elements, found);
    if (!found) return 0;
    if (!elements.Size()) movables.Append(masters[i]);
    for (auto& element : elements) {
      QORIMove_var move = element;
      if (move && !(element == masters[i]))
        movables.Append(move->GetMovable());
      else
        movables.Append(element);
    }
  }
  movables.RemoveDuplicates();
  return movables.Size();
}
