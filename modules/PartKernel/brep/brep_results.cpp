// What others read from a feature for selected cells: bodies, cells and geometry, and whether the cells are there.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORIDescendants.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpScope.h"

// --- Bodies ---

QORBody_var QORMfBRep::GetBodyOf(const QORBrpScope* scope) {
  return scope && scope->GetNbAssociatedObjects() == 1 ? QORBody_var(scope->GetAssociatedObject(1)) : nullptr;
}

QORBody_var QORMfBRep::GetBody() { return HasUpdateError() ? nullptr : GetBodyOf(GetScope()); }

QORBody_var QORMfBRep::GetBody(int buildMode) {
  if (HasUpdateError()) return nullptr;
  if (buildMode == BodyMode::Permanent && GetBodyMode() != BodyMode::Permanent) {
    SetBodyMode(BodyMode::Permanent);
    DeleteScope();
  }
  return NeedBody();
}

QORBody_var QORMfBRep::NeedBody() {
  if (QORBody_var body = GetBodyOf(GetScope())) return body;
  QORError* error = qor::Guard([&] { Build(); });
  if (error && !error->IsAKindOf(QORMfErrBRepUpdate::ClassName())) qor::Raise(error);
  Flush(error);
  return GetBodyOf(GetScope());
}

// People are shown where a selection was that is lost now; a sound one shows itself.
bool QORMfBRep::IsInTrouble() { return HasUpdateError() || (!IsUpToDate(nullptr) && !IsSolvable(OwnSupport)); }

QORBody_var QORMfBRep::GetBodyOnError() {
  if (!IsInTrouble()) return nullptr;
  QORBody_var last = GetBodyOf(GetScope(nullptr, 1));
  return last ? last : NeedBody();
}

QORBody_var QORMfBRep::GetStoredBodyOnError() { return IsInTrouble() ? GetBodyOf(GetScope(nullptr, 1)) : nullptr; }

// --- Cells ---

template <class I>
static void AppendOwned(QORListPtr<I*>& list, const qor::Var<I>& object) {
  object->AddRef();
  list.Append(object);
}

QORListPtrQORCell QORMfBRep::OwnedCells(const Objects& objects) {
  QORListPtrQORCell cells;
  for (QORCell_var cell : objects)
    if (cell) AppendOwned(cells, cell);
  return cells;
}

QORListPtrQORCell QORMfBRep::ListCells(const QORIGeometricalElement_var& element) {
  Objects cells;
  ResolveCells(element, cells);
  return OwnedCells(cells);
}

QORListPtrQORCell QORMfBRep::ListCellsOnError() {
  Objects cells;
  if (IsInTrouble()) ListStoredCells(cells, 1);
  return OwnedCells(cells);
}

QORListPtrQORCell QORMfBRep::ListFaces(const QORIGeometricalElement_var& element, int side) {
  QORBrpScope* scope = GetSupportScope(element);
  return scope ? ListFaces(scope, side) : QORListPtrQORCell();
}

QORListPtrQORGeometry QORMfBRep::ListGeometries(const QORIGeometricalElement_var& element) {
  Objects cells;
  ResolveCells(element, cells);
  return OwnedGeometries(cells);
}

QORListPtrQORGeometry QORMfBRep::OwnedGeometries(const Objects& cells) {
  Objects known;
  QORListPtrQORGeometry geometries;
  for (QORCell_var cell : cells) {
    QORGeometry_var geometry = QORMfTopoServices::GetCellGeometry(cell);
    if (!geometry || known.Locate(geometry)) continue;
    known.Append(geometry);
    AppendOwned(geometries, geometry);
  }
  return geometries;
}

QORListPtrQORIRSur QORMfBRep::OwnedFaces(const Objects& selections) {
  QORListPtrQORIRSur faces;
  for (QORIRSur_var face : selections)
    if (face) AppendOwned(faces, face);
  return faces;
}

QORListPtrQORIRSur QORMfBRep::ListPickedFaces(const QORIGeometricalElement_var& element, int selection) {
  Objects faces;
  if (QORBrpScope* scope = GetSupportScope(element))
    QORMfBRepResolve::ResolveNodes(UsedSelector(*this, scope), scope, selection, faces);
  return OwnedFaces(faces);
}

short QORMfBRep::GetDimensionAround(short (*ofCells)(const QORBody_var& body, const Objects& cells)) {
  QORIGeometricalElement_var support = GetSupport();
  QORBody_var body = support ? QORMfBRepUtils::GetElementBody(support) : nullptr;
  Objects cells;
  return body && ResolveCells(support, cells) ? ofCells(body, cells) : -1;
}

short QORMfBRep::GetLowDimension() { return GetDimensionAround(&QORMfTopoServices::GetLowDimension); }

short QORMfBRep::GetHighDimension() { return GetDimensionAround(&QORMfTopoServices::GetHighDimension); }

QORListValQORBaseUnknown_var* QORMfBRep::GetImplementationValue(const char* interfaceName) {
  bool isBody = interfaceName == std::string_view(QORBody::ClassName());
  Objects results;
  if (!isBody) {
    ResolveCells(OwnSupport, results);
  } else if (HasUpdateError()) {
    RaiseLost();
  } else if (QORBody_var body = GetBody()) {
    results.Append(body);
  }
  if (!results.Size()) return nullptr;
  auto* values = new Objects;
  for (const QORBaseUnknown_var& result : results)
    if (QORBaseUnknown_var answered = qor::Take(result->QueryInterface(interfaceName))) values->Append(answered);
  return values;
}

// --- Are the cells there? ---

QORMfConnexityType QORMfBRep::GetConnexity(const QORIGeometricalElement_var& element) {
  QORBrpScope* scope = GetSupportScope(element);
  return scope ? QORMfBRepResolve::GetConnexity(UsedSelector(*this, scope), scope) : UnknownConnexity;
}

int QORMfBRep::IsSolvableInScope(QORBrpScope* scope, int noCache) {
  MfAssert(scope, "scope");
  if (scope == GetSupportScope(OwnSupport)) {
    Objects cells;
    if (HasUpdateError()) return 0;
    if (!noCache && ListStoredCells(cells, 0)) return 1;
  }
  int isSolvable = 0;
  ByKindOfSelection([&] { isSolvable = QORMfBRepResolve::IsSolvable(UsedSelector(*this, scope), scope); },
                    [&](auto several) { isSolvable = several->IsSolvable(scope, ResolveBy::Everything); },
                    [&](auto& shape1, auto& shape2) {
                      isSolvable = QORMfBRepResolve::IsSolvableIntersection(shape1, shape2, scope);
                    });
  return isSolvable;
}

int QORMfBRep::IsSolvableInSupport(const QORIGeometricalElement_var& element) {
  QORBrpScope* scope = GetSupportScope(element);
  return scope ? IsSolvableInScope(scope) : 0;
}

static QORISpecObject_var BodyOf(const QORISpecObject_var& shape) {
  for (const QORISpecObject_var& father : QORIMechanicalFeature_var(shape)->ListMechanicalFathers())
    if (QORIMechanicalTool_var(father)) return father;
  return nullptr;
}

// A shape sees the support when that comes before it: in its own body, or in one that an operation before it used.
int QORMfBRep::IsShapeSolvable(const QORIGeometricalElement_var& element) {
  QORISpecObject_var support = GetSupport();
  if (!element) return IsSolvableInSupport(element);
  if (!support) return 0;
  QORISpecObject_var shapeSolve = MasterOf(element), shapeSupport = MasterOf(support);
  MfAssert(shapeSolve, "!!shapeSolve");
  MfAssert(shapeSupport, "!!shapeSupport");
  if (shapeSupport == shapeSolve) return 1;
  QORISpecObject_var toolSolve = BodyOf(shapeSolve), tool = BodyOf(shapeSupport);
  MfAssert(toolSolve, "!!QORIMechanicalTool_var(toolSolve)");
  MfAssert(tool, "!!QORIMechanicalTool_var(toolSupport)");
  QORIDescendants_var tree = toolSolve;
  MfAssert(tree, "!!tree");

  QORISpecObject_var member = shapeSupport;
  while (!(tool == toolSolve)) {
    member = tool ? QORIMechanicalTool_var(tool)->GetBooleanOperation() : nullptr;
    if (!member) return 0;
    tool = BodyOf(member);
  }
  return tree->GetPosition(member) <= tree->GetPosition(shapeSolve) ? IsSolvableInSupport(element) : 0;
}
