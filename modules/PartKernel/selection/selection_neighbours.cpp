// What a selection is in a scope, and what lies around it there.
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/selection/BRepSelection.h"
#include "PartKernel/selection/QORMfBRepResolve.h"

using Objects = QORListValQORBaseUnknown_var;
using Topology = QORMfTopoServices;
using namespace ElementType;

// --- The selection itself ---

QORListPtrQORBrpObject BRepSelection::ResolveBrpObjects() {
  if (nodes.Size() || !GetSelectingFeature()) return nodes;
  QORListPtrQORBrpObject found;
  LentSelector selector(*this, GetSelector());
  if (selector) QORMfBRepResolve::ResolveUniqueBrpObject(selector, GetSelectingScope(), found);
  return nodes = found;
}

Objects BRepSelection::ResolveCells(QORBrpScope* scope, int mode) {
  bool here = scope == NeedScope();
  auto exists = [](const QORBaseUnknown_var& cell) { return bool(cell); };
  Objects found;
  if (here && cells.Size() && std::ranges::all_of(cells, exists)) {
    found = cells;
  } else {
    LentSelector selector(*this, SelectorFor(scope, mode));
    if (selector) QORMfBRepResolve::Resolve(selector, scope, found);
    if (here) cells = found;
  }
  found.RemoveDuplicates();
  return found;
}

// Inner edges and vertices lie between faces, wire vertices between wire edges;
// the others have a node themselves.
static QORMfBRepAccessElementType TypeOfNodes(QORMfBRepAccessElementType type) {
  static constexpr QORMfBRepAccessElementType types[] = {Face,         Face,     Face,    BorderEdge,
                                                         BorderVertex, WireEdge, WireEdge};
  if (type < 0 || type > 6) qor::Raise(new QORMfErrInternalError("invalide Brep Element type"));
  return types[type];
}

Objects BRepSelection::ResolveNodeAccesses(QORBrpScope* scope, int mode) {
  NeedValid();
  Objects found;
  if (scope == GetSelectingScope()) {
    int typeOfNodes = TypeOfNodes(GetBRepElementType());
    for (QORBrpObject* node : ResolveBrpObjects())
      found.Append(QORMfBRepUtils::GetNodeBRepAccess(node, scope, typeOfNodes));
  } else {
    LentSelector selector(*this, SelectorFor(scope, mode));
    QORMfBRepResolve::ResolveNodes(selector, scope, found);
  }
  return found;
}

Objects BRepSelection::ResolveBRep(QORBrpScope* scope, int mode) { return ResolveNodeAccesses(scope, mode); }

QORMfConnexityType BRepSelection::GetConnexity(QORBrpScope* scope, int mode) {
  MfAssert(scope, "scope");
  bool here = scope == NeedScope();
  LentSelector selector(*this, SelectorFor(scope, mode));
  if (!selector) return UnknownConnexity;
  if (here && !cells.Size()) QORMfBRepResolve::Resolve(selector, scope, cells);
  // A selector that is kept remembers what it found here.
  bool isKnown = here && static_cast<QORReportSelect*>(selector)->GetConnexity() != QORReportSelect::NothingAsked;
  return QORMfBRepResolve::GetConnexity(selector, isKnown ? nullptr : scope);
}

short BRepSelection::GetCellDimension() { return GetSelectingCell()->GetDimension(); }

// --- Neighbours ---

namespace {
enum Way { Nothing, Itself, Boundary, BoundaryOfBoundary, Bounded, Faces };

// A row for each type of selection, a column for each dimension that may be asked.
constexpr Way waysToCells[][3] = {
    {BoundaryOfBoundary, Boundary, Itself},  // face
    {Boundary, Itself, Faces},               // inner edge
    {Itself, Bounded, Faces},                // inner vertex
    {Boundary, Itself, Bounded},             // border edge
    {Itself, Bounded, Nothing},              // border vertex
    {Nothing, Nothing, Nothing},             // wire edge
    {Itself, Bounded, Nothing},              // wire vertex
};

struct Selected {  // as what the cells are selected; without a type the
                   // selection answers with its own

  enum { No, Nodes, Self, AsItIs, Cells } from;

  QORMfBRepAccessElementType type = NoElement, otherwise = NoElement;
};

constexpr Selected waysToAccesses[][3] = {
    {{Selected::Cells, Vertex}, {Selected::Cells, BorderEdge, Edge}, {Selected::Nodes}},
    {{Selected::Cells, Vertex}, {Selected::Self}, {Selected::Nodes}},
    {{Selected::Self}, {Selected::Cells, Edge}, {Selected::Nodes}},
    {{Selected::Cells, Vertex}, {Selected::Self}, {Selected::Cells, Face}},
    {{Selected::AsItIs}, {Selected::Cells, WireEdge}, {Selected::No}},
    {{Selected::No}, {Selected::No}, {Selected::No}},
    {{Selected::Self}, {Selected::Cells, WireEdge}, {Selected::No}},
};

template <class Row>
auto Find(const Row (&table)[7][3], int type, int dimension) {
  return type >= 0 && type < 7 && dimension >= 0 && dimension < 3 ? table[type][dimension] : Row{};
}
}  // namespace

Objects BRepSelection::ResolveCellsOfDimension(QORBrpScope* scope, int dimension, int mode) {
  NeedValid();
  auto own = [&] { return ResolveCells(scope, mode); };
  switch (Find(waysToCells, GetBRepElementType(), dimension)) {
    case Itself:
      return own();
    case Boundary:
      return Topology::GetBoundaryCells(own());
    case BoundaryOfBoundary:
      return Topology::GetBoundaryCells(Topology::GetBoundaryCells(own()));
    case Bounded:
      return Topology::GetBoundedCells(own(), QORMfBRepUtils::GetBodyOfScope(scope));
    case Faces: {
      Objects faces;
      QORRawCollint counts;
      LentSelector selector(*this, scope == GetSelectingScope() ? GetSelector(mode) : SelectorFor(scope, mode));
      QORMfBRepResolve::GetFacesToEdge(selector, scope, faces, counts);
      return faces;
    }
    default:
      return {};
  }
}

Objects BRepSelection::ResolveAccessesOfDimension(QORBrpScope* scope, int dimension, int mode) {
  NeedValid();
  Selected way = Find(waysToAccesses, GetBRepElementType(), dimension);
  if (way.from == Selected::Nodes) return ResolveNodeAccesses(scope, mode);
  if (way.from == Selected::Self) return ResolveBRep(scope, mode);
  if (way.from == Selected::AsItIs) return {Self()};
  Objects found;
  if (way.from == Selected::No) return found;
  for (auto& cell : ResolveCellsOfDimension(scope, dimension, mode)) {
    auto select = [&](int type) { return QORMfBRepUtils::GetBRepAccess(cell, scope, type, 1); };
    QORIBRepAccess_var neighbour = select(way.type);
    if (!neighbour && way.otherwise != NoElement) neighbour = select(way.otherwise);
    if (neighbour) found.Append(neighbour);
  }
  found.RemoveDuplicates();
  return found;
}

Objects BRepSelection::ResolveSupportCells(QORBrpScope* scope, QORRawCollint& counts, int mode) {
  Objects faces;
  QORMfBRepAccessElementType own = GetBRepElementType();
  if (own == Face || own == BorderEdge) {
    faces = ResolveCellsOfDimension(scope, 2, mode);
    counts.Append(faces.Size());
  } else if (own == Edge || own == Vertex) {
    LentSelector selector(*this, SelectorFor(scope, mode));
    QORMfBRepResolve::GetFacesToEdge(selector, scope, faces, counts);
  }
  return faces;
}

// --- The same in the result of a feature, or where the selection was picked
// ---

Objects BRepSelection::ResolveNodeAccesses(const QORISpecObject_var& feature, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? ResolveNodeAccesses(scope, mode) : Objects();
}

Objects BRepSelection::ResolveAccessesOfDimension(const QORISpecObject_var& feature, int dimension, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? ResolveAccessesOfDimension(scope, dimension, mode) : Objects();
}

Objects BRepSelection::ResolveBRep(const QORISpecObject_var& feature, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? ResolveBRep(scope, mode) : Objects();
}

QORMfConnexityType BRepSelection::GetConnexity(const QORISpecObject_var& feature, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? GetConnexity(scope, mode) : 2;
}

Objects BRepSelection::ResolveCellsOfDimension(const QORISpecObject_var& feature, int dimension, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? ResolveCellsOfDimension(scope, dimension, mode) : Objects();
}

Objects BRepSelection::ResolveCells(const QORISpecObject_var& feature, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? ResolveCells(scope, mode) : Objects();
}

Objects BRepSelection::ResolveSupportCells(const QORISpecObject_var& feature, QORRawCollint& counts, int mode) {
  QORBrpScope* scope = QORMfBRepUtils::GetScope(feature);
  return scope ? ResolveSupportCells(scope, counts, mode) : Objects();
}

Objects BRepSelection::ResolveNodeAccesses() { return ResolveNodeAccesses(NeedScope(), SelectorMode::Usual); }

Objects BRepSelection::ResolveAccessesOfDimension(int dimension) {
  return ResolveAccessesOfDimension(NeedScope(), dimension, SelectorMode::Usual);
}

Objects BRepSelection::ResolveBRep() { return ResolveBRep(NeedScope(), SelectorMode::Usual); }

QORMfConnexityType BRepSelection::GetConnexity() { return GetConnexity(NeedScope(), SelectorMode::Usual); }

Objects BRepSelection::ResolveCellsOfDimension(int dimension) {
  return ResolveCellsOfDimension(NeedScope(), dimension, SelectorMode::Usual);
}

Objects BRepSelection::ResolveCells() { return ResolveCells(NeedScope(), SelectorMode::Usual); }

Objects BRepSelection::ResolveSupportCells(QORRawCollint& counts) {
  return ResolveSupportCells(NeedScope(), counts, SelectorMode::Usual);
}
