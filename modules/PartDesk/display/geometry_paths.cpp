// Elements in space and paths: which feature and which face, edge or vertex was picked, and what lights up for a path.
#include "PartDesk/display/QORMechGeomVisu.h"
#include "PartDesk/display/contributed_cells.h"
#include "PartDesk/interfaces/QORIDecodeMethod.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIResultAccess.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/hierarchies.h"
#include "PartKernel/interfaces/QORIFVertexAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIREdgeAccess.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/merged_faces.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "products/services.h"
#include "scene/displays/QORRepPath.h"
#include "system/errors.h"

QORBaseUnknown_var QORMechGeomVisu::FindGeometry() const {
  QORISpecObject_var result = QORMMUIResultAccess::GetResult(GetImpl());
  return qor::ResultsOf(result, QORGeometry::ClassName()).First();
}

// --- Picks ---

QORIBRepAccess_var QORMechGeomVisu::Select(QORBaseUnknown* cell) const {
  QORIGeometricalElement_var element = QORMMUIResultAccess::GetResult(GetImpl());
  if (!element) element = QORMMUIResultAccess::GetFeature(GetImpl());
  return element ? QORBRepDecode(QORCell_var(cell), element) : nullptr;
}

QORISpecObject_var QORMechGeomVisu::FindInitialFeature(const QORIBRepAccess_var& selection) const {
  QORISpecObject_var initial;
  QORIDecodeMethod_var method = GetImpl();
  if (!method || method->Decode(selection, initial) < 0 || !initial) initial = GetImpl();
  QORISpecObject_var father = initial->GetFather();
  QORISlaveGeometry_var slave = initial;
  bool isInside = slave ? slave->IsSlave() : QORIShapeFeatureBody_var(initial) && QORIShapeFeatureBody_var(father);
  return father && isInside ? father : initial;
}

// The features between the father of this element, which is on the path already, and the one that made the face.
void QORMechGeomVisu::AddInitialFeature(QORPathElement& path, const QORISpecObject_var& initial) const {
  QORISpecObject_var meeting = GetVisuFather(GetImpl()), father = GetVisuFather(initial);
  QORListValQORISpecObject_var between;
  while (father && !(father == meeting)) {
    if (!father->IsSubTypeOf("FplTool")) between.InsertAt(1, father);
    father = GetVisuFather(father);
  }
  if (!father) return path.AddChildElement(GetImpl());
  for (const QORISpecObject_var& feature : between) path.AddChildElement(feature);
  path.AddChildElement(initial);
}

int QORMechGeomVisu::DecodeGraphic(QORRepPath& picked, QORPathElement& path) {
  QORIVisu* geometry = GetDisplayOf(FindGeometry());
  QORRepPath below(picked);
  QORRep* next = below.NextChildRep();
  if (!geometry || !next || geometry->GiveRep() != next) return QORExtIVisu::DecodeGraphic(picked, path);
  QORPathElement found;
  geometry->DecodeGraphic(below, found);
  QORCell_var cell = found.GetLeafElement();
  if (!cell) {
    path.AddChildElement(GetImpl());
    return S_OK;
  }
  QORIBRepAccess_var selection = Select(cell);
  if (picked.GetPoint()) selection = PartAt(selection, ComputeTransfo(path).Inverse() * *picked.GetPoint());
  if (!selection) return E_FAIL;
  AddInitialFeature(path, FindInitialFeature(selection));
  path.AddChildElement(selection);
  path.FindElement(selection);
  for (const QORBaseUnknown_var& beside : ListCharacteristics(selection)) path.AddBrotherElement(beside);
  return S_OK;
}

// --- Looks ---

template <class List>
static QORListValQORBaseUnknown_var Held(const List& owned) {
  QORListValQORBaseUnknown_var all;
  for (auto* one : owned) all.Append(qor::Take(static_cast<QORBaseUnknown*>(one)));
  return all;
}

// An error is told to developers, and there is nothing to light up.
template <class Ask>
static QORListValQORBaseUnknown_var AskCells(Ask&& ask) {
  QORListValQORBaseUnknown_var cells;
  if (QORError* error = qor::Guard([&] { cells = ask(); })) {
    visuTrace("Major trouble in QORMechGeomVisu::BuildHighlightLook: ", error->GetNLSMessage());
    Flush(error);
  }
  return cells;
}

// False when this kind of element is not drawn by cells.
bool QORMechGeomVisu::AddCells(QORPathElement& path, QORRepPath& reps, Action action) {
  QORBaseUnknown_var element = path.GetFollowingElement();
  QORISpecObject_var result = QORMMUIResultAccess::GetResult(GetImpl());
  QORListValQORBaseUnknown_var cells;
  if (!element) {
    if (!QORMuiGeometryOwner(GetImpl()).IsSolid()) return false;
    element = GetImpl();
  }
  if (QORIBRepAccess_var selection = element;
      QORIRSur_var(selection) || QORIREdgeAccess_var(selection) || QORIFVertexAccess_var(selection)) {
    cells = AskCells([&] { return selection->ResolveCells(result, SelectorMode::Usual); });
    if (!cells.Size()) cells = AskCells([&] { return QORListValQORBaseUnknown_var{selection->GetSelectingCell()}; });
  } else if (QORIShapeFeatureBody_var(element)) {
    if (!qor::IsInactive(element)) cells = ListContributedCells(element, GetImpl());
  } else if (QORIMfBRep_var feature = element) {
    cells = AskCells([&] { return Held(feature->ListCells(result)); });
  } else if (!element->IsAKindOf("Behaviour")) {
    return false;
  }
  for (const QORBaseUnknown_var& cell : cells) {
    QORPathElement alone(cell);
    alone.InitToTopElement();
    (GetDisplayOf(FindGeometry())->*action)(alone, reps);
  }
  if (reps.GetLeafRep() == GiveRep()) reps.Clear();  // else all of it would be meant
  return true;
}

template <class Default>
int QORMechGeomVisu::GenericRepPath(QORPathElement& path, QORRepPath& reps, Action action, Default&& byDefault) {
  QORRep* own = GiveRep();
  reps.AddRep(own);
  if (GetDisplayOf(FindGeometry()) && AddCells(path, reps, action)) return S_OK;
  reps.RemoveRep(own);
  byDefault();
  if (own && own->GetChildren().empty()) reps.RemoveRep(own);
  return S_OK;
}

int QORMechGeomVisu::BuildRepPath(QORPathElement& path, QORRepPath& reps) {
  return GenericRepPath(path, reps, &QORIVisu::BuildRepPath, [&] { QORExtIVisu::BuildRepPath(path, reps); });
}

int QORMechGeomVisu::BuildHighlightLook(QORPathElement& path, QORRepPath& reps) {
  return GenericRepPath(path, reps, &QORIVisu::BuildHighlightLook,
                        [&] { QORExtIVisu::BuildHighlightLook(path, reps); });
}
