// The scope of a B-Rep feature: the cells that it stands for, named by the nodes that they have in the scope of its
// support, and a body of its own on them.
#include <memory>

#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/brep/body_errors.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "geometry/QOREdge.h"
#include "geometry/QORGeoFactory.h"
#include "naming/QORBrpGraph.h"

// --- Nodes ---

QORBrpObject* QORMfBRepUtils::CreateChildScopeNode(const Objects& objects, QORBrpScope* scope, const Nodes& fathers) {
  QORBrpObject* node = scope->CreateNode();
  if (fathers.Size()) node->SetFather(fathers);
  node->SetModificationNode(0);
  node->SetAssociatedObjects(objects);
  return node;
}

QORBrpObject* QORMfBRepUtils::CreateScopeNode(QORBrpScope* scope, const Objects& objects) {
  return CreateChildScopeNode(objects, scope, {});
}

namespace {
struct Names {
  QORBrpObject* own = nullptr;   // the node of the cell itself
  QORMfBRepUtils::Nodes around;  // else those of the cells that meet there
};

// What was selected, and where.
struct Selected {
  QORBrpScope* scope;
  QORBody_var body;
  const QORMfBRepUtils::Objects& cells;
  const QORMfBRepUtils::Selectors& selectors;

  QORReportSelect* SelectorOf(const QORCell_var& cell) const {
    int position = cells.Locate(cell);
    return position && position <= selectors.Size() ? selectors[position] : nullptr;
  }

  Names NamesOf(const QORCell_var& cell) const {
    Names names;
    if (QORReportSelect* selector = SelectorOf(cell))
      QORMfBRepResolve::ResolveUniqueBrpObject(selector, scope, names.around);
    if (names.around.Size() == 1) names.own = names.around[1];
    QORMfBRepUtils::Objects domains;
    QORMfTopoServices::GetDomain(cell, body, domains);
    if (names.around.Size() || !domains.Size()) return names;
    names.own = QORMfBRepUtils::GetFirstAssociatedNode(cell, scope);
    if (!names.own) QORMfBRepUtils::ResolveCellNodes(cell, nullptr, names.around, scope);
    return names;
  }
};

// The cell's own node stands for it here, too. A cell that several nodes name gets a new one, which bears a selection
// like all others.
void NameCell(const QORCell_var& cell, QORMfBRepAccessElementType type, const Selected& selected, QORBrpScope* scope) {
  Names names = selected.NamesOf(cell);
  if (!names.own && !names.around.Size()) return;
  QORBrpObject* node = names.own ? names.own : QORMfBRepUtils::CreateChildScopeNode({cell}, scope, names.around);
  if (names.own) scope->AddToScope(node, 1);
  QORIBRepAccess* access = QORMfBRepUtils::AsBRepAccess(node);
  if (!access) qor::Raise(new QORMfErrInternalError("Invalid BrepAccess"));
  if (!names.own) access->Init(cell, nullptr, scope, type);
}

void NameCells(const QORBody_var& body, int dimension, const Selected& selected, QORBrpScope* scope,
               QORCell_var& first) {
  QORMfBRepUtils::Objects named;
  QORRawCollint types, counts;
  QORMfTopoServices::GetBodyGNCells(body, named, types, counts);
  for (int i = 1; i <= named.Size(); ++i) {
    QORCell_var cell = named[i];
    MfAssert(cell, "!!cell");
    if (!first && cell->GetDimension() == dimension) first = cell;
    if (!QORMfBRepUtils::HasNode(types[i])) qor::Raise(new QORMfErrInternalError("type element de selection invalide"));
    NameCell(cell, types[i], selected, scope);
  }
}
}  // namespace

void QORMfBRepUtils::FillScope(const QORGeoFactory_var& factory, QORBrpScope* newScope, QORMfBRepBuildType bodyMode,
                               int dimension, double version, QORBrpScope* supportScope, const Objects& given,
                               const Selectors& givenSelectors, const QORRawCollint&, QORCell_var& firstCell) {
  MfAssert(newScope, "newScope");
  MfAssert(supportScope, "scopeSupport");
  Objects cells;
  Selectors selectors;
  for (int i = 1; i <= given.Size(); ++i) {
    if (!given[i]) continue;
    cells.Append(given[i]);
    if (i <= givenSelectors.Size()) selectors.Append(givenSelectors[i]);
  }
  if (!cells.Size()) return;
  if (bodyMode != BodyMode::Permanent) {
    CreateScopeNode(newScope, cells);
    firstCell = cells[1];
  }
  if (bodyMode == BodyMode::WithoutBody) return;

  Selected selected{supportScope, GetBodyOfScope(supportScope), cells, selectors};
  if (bodyMode == BodyMode::Permanent) MfAssert(selected.body, "!!MasterBody");
  QORRawCollint orientations;
  int labelCode;
  if (version >= MFBRepVersion_JWR3) ComputeEdgeOrientations(supportScope, cells, selectors, orientations);
  QORBody_var body = QORMfTopoServices::CreateInternalBody(factory, selected.body, cells, orientations, labelCode);
  if (bodyMode == BodyMode::Permanent) NameCells(body, dimension, selected, newScope, firstCell);
  if (body) newScope->AddAssociatedObject(body);
}

int QORMfBRepUtils::ListScopeCells(const QORBrpScope* scope, int dimension, Objects& cells) {
  int before = cells.Size();
  for (int i = 1; scope && i <= scope->GetNbNodes(); ++i)
    for (int j = 1; j <= scope->GetNode(i)->GetNbAssociatedObjects(); ++j) {
      QORCell_var cell = scope->GetNode(i)->GetAssociatedObject(j);
      if (cell && cell->GetDimension() == dimension) cells.Append(cell);
    }
  return cells.Size() - before;
}

static int OrientationOf(const QORCell_var& edge, QORReportSelect& selector, QORBrpScope* scope) {
  std::unique_ptr<QORMfBRepUtils::Objects> found(selector.GetBrep(scope, scope->GetGraph()));
  std::unique_ptr<QORRawCollint> orientations(selector.GetOrientations(nullptr));
  int position = found && orientations && found->Size() == orientations->Size() ? found->Locate(edge) : 0;
  return position ? (*orientations)[position] : 0;
}

void QORMfBRepUtils::ComputeEdgeOrientations(QORBrpScope* scope, const Objects& cells, const Selectors& selectors,
                                             QORRawCollint& orientations) {
  MfAssert(scope, "scope");
  MfAssert(scope->GetGraph(), "!!graph");
  for (int i = 1; i <= cells.Size(); ++i) {
    QOREdge_var edge = cells[i];
    QORReportSelect* selector = selectors.Size() == cells.Size() ? selectors[i] : nullptr;
    int orientation = 0;
    QORError* error = qor::Guard([&] {
      if (edge && selector) orientation = OrientationOf(edge, *selector, scope);
    });
    if (error) {
      TellBodyError("erreur dans calcul orientation edges pour BuildBody Topologique", error);
      qor::Raise(error);
    }
    orientations.Append(orientation);
  }
}
