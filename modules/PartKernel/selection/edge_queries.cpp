// What selected edges and vertices are like, and the faces around them.
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/selector_answers.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "naming/QORBrpGraph.h"

using Objects = QORListValQORBaseUnknown_var;

void QORMfBRepResolve::ResolveEdgeOrientations(QORReportSelect* selector, QORBrpScope* scope, Objects& cells,
                                               QORRawCollint& orientations) {
  MfAssert(selector, "Selector");
  Objects found = AskForCells(selector, scope);
  std::unique_ptr<QORRawCollint> foundOrientations(selector->GetOrientations(nullptr));  // of the cells just found
  TraceResolved("orients", *foundOrientations);
  if (found.Size() != foundOrientations->Size()) MfRefuse("Invalid Orientation List");
  for (int i = 1; i <= found.Size(); ++i) {
    if (!found[i]) continue;
    cells.Append(found[i]);
    orientations.Append((*foundOrientations)[i]);
  }
}

QORMfConnexityType QORMfBRepResolve::GetConnexity(QORReportSelect* selector, QORBrpScope* scope) {
  MfAssert(selector, "Selector");
  if (scope) {
    GraphOf(scope);
    TraceResolution("cells", selector, scope);
    if (!IsFound([&] { FindCells(selector, scope); })) return UnknownConnexity;
  }
  int connexity = selector->GetConnexity();
  return connexity == 0 || connexity == 1 ? connexity : UnknownConnexity;
}

// --- Faces, side by side as the nodes of the selection are ---

namespace {
struct SelectedFaces {
  std::unique_ptr<Objects> faces;  // null when the scope has no cells at all
  std::unique_ptr<QORRawCollint> cards;

  void Find(QORReportSelect* selector, QORBrpScope* scope) {
    QORRawCollint* given = nullptr;
    faces.reset(selector->GetRsurBrep(scope, given));
    cards.reset(given);
    if (faces) TraceResolved("cells appuis", *faces);
  }

  const QORRawCollint& Cards() const {
    if (!cards) MfRefuse("CardList doesn t exist");
    return *cards;
  }
};

SelectedFaces AskForFaces(QORReportSelect* selector, QORBrpScope* scope) {
  MfAssert(selector, "Selector");
  SelectedFaces found;
  Ask("cells appuis", selector, scope, [&] { found.Find(selector, scope); });
  return found;
}

// Appends the faces of one group, or with group 0 all of them.
void AppendGroup(const SelectedFaces& found, int group, Objects& faces) {
  int first = 1, last = found.faces->Size();
  if (group > 0) {
    for (int before = 1; before < group; ++before) first += found.Cards()[before];
    last = std::min(last, first + found.Cards()[group] - 1);
  }
  for (int i = first; i <= last; ++i)
    if ((*found.faces)[i]) faces.Append((*found.faces)[i]);
}
}  // namespace

void QORMfBRepResolve::GetFacesToEdge(QORReportSelect* selector, QORBrpScope* scope, int side, Objects& faces) {
  SelectedFaces found = AskForFaces(selector, scope);
  if (!found.faces) return;
  if (found.Cards().Size() != 2) MfRefuse("invalid CardList");
  if (side < 0 || side > 2) qor::Raise(new QORMfErrOutOfRange("numSur", side, 1, 2));
  AppendGroup(found, side, faces);
}

void QORMfBRepResolve::GetFacesToVertex(QORReportSelect* selector, QORBrpScope* scope, int group, Objects& faces) {
  SelectedFaces found = AskForFaces(selector, scope);
  if (!found.faces) return;
  int groups = found.Cards().Size();
  if (groups < 3) MfRefuse("invalid CardList");
  if (group < 0 || group > groups) qor::Raise(new QORMfErrOutOfRange("nCard", group, 0, groups));
  AppendGroup(found, group, faces);
}

void QORMfBRepResolve::GetFacesToEdge(QORReportSelect* selector, QORBrpScope* scope, Objects& faces,
                                      QORRawCollint& cards) {
  SelectedFaces found = AskForFaces(selector, scope);
  if (!found.faces) return;
  const QORRawCollint& foundCards = found.Cards();
  AppendGroup(found, 0, faces);
  cards.Append(foundCards);
}

void QORMfBRepResolve::GetFacesToVertex(QORReportSelect* selector, QORBrpScope* scope, Objects& faces,
                                        QORRawCollint& cards) {
  GetFacesToEdge(selector, scope, faces, cards);
}

// All edges are alike, or the answer is undetermined.
QORMfSharpnessType QORMfBRepResolve::IsSharp(QORReportSelect* selector, QORBrpScope* scope) {
  MfAssert(selector, "Selector");
  SelectedFaces found;
  TraceResolution("cells appuis", selector, scope);
  if (!IsFound([&] { found.Find(selector, scope); }) || !found.faces) return Sharpness::Undetermined;
  const QORRawCollint& cards = found.Cards();
  if (cards.Size() != 2) MfRefuse("invalid CardList");
  GraphOf(scope);
  if (cards[1] != cards[2]) MfRefuse("CardList(1)!=CardList1(2) for this edge label");
  int count = cards[1];
  if (!count) MfRefuse("no edge found for this label");
  Objects edges = AskForCells(selector, scope);
  if (edges.Size() != count) MfRefuse("invalid CardList for this edge");

  int counts[2] = {};  // smooth, sharp
  for (int i = 1; i <= count; ++i) {
    QOREdge_var edge = edges[i];
    QORFace_var face1 = (*found.faces)[i], face2 = (*found.faces)[count + i];
    int sharpness =
        edge && face1 && face2 ? QORMfTopoServices::GetSharpness(edge, face1, face2) : Sharpness::Undetermined;
    if (sharpness != Sharpness::Undetermined) ++counts[sharpness];
  }
  if (counts[Sharpness::Sharp] == count) return Sharpness::Sharp;
  return counts[Sharpness::Smooth] == count ? Sharpness::Smooth : Sharpness::Undetermined;
}
