// How an element in space takes its colours. A solid is one of many shapes in the picture of a body: it colours the
// faces that it brought in, and those of them that have colours of their own.
#include "PartDesk/display/QORMechGeomVisu.h"
#include "PartDesk/display/contributed_cells.h"
#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/interfaces/QORIColorFace.h"
#include "PartDesk/services/QORMMUIResultAccess.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORIDescendants.h"
#include "features/QORILineicGraphicProperties.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/notices/graphic_properties.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "scene/viewers/QORViewer.h"
#include "system/errors.h"

void QORMechGeomVisu::SetGraphicAttribut() {
  QORISpecObject_var self = GetImpl();
  bool isSolid = QORMuiGeometryOwner(GetImpl()).IsSolid();
  if (BodyDrawing::IsOn() && isSolid) return;
  QORMMUITimer timer("QORMechGeomVisu::SetGraphicAttribut", self->GetName());
  if (!self->IsUpToDate(nullptr)) {
    if (!isSolid) ShowOutOfDate();
  } else {
    if (isSolid) {
      ForceColorOnShape();
      ForceColorOnFaces();
    } else {
      QORMMVisu::SetGraphicAttribut();
    }
    SetGraphicMaterial();
  }
  ApplyShowAttribute();
  QORIPrtBooleanOperation_var operation = GetImpl();
  if (QORI3DVisuAttribute_var operand = operation ? operation->GetSecondOperand() : nullptr)
    operand->SetGraphicAttribut();
}

// Only the surface warns; lines keep the look of the feature.
void QORMechGeomVisu::ShowOutOfDate() {
  QORBaseUnknown_var geometry = FindGeometry();
  QORIVisu* display = GetDisplayOf(geometry);
  if (!display) return;
  QORBaseUnknown_var colors = QORViewer::GetCurrentViewer() ? GetOutOfDateColor() : QORBaseUnknown_var(GetImpl());
  if (QORMMUIEditMode::Get()->GetMode() != QORMMUIEditMode::Defining)
    display->ModifyRep(QORModifyAttribut(GetImpl(), colors, QORIMeshGraphicProperties::ClassId()));
  display->ModifyRep(QORModifyAttribut(GetImpl(), GetImpl(), QORILineicGraphicProperties::ClassId()));
}

namespace {
struct SurfaceColor {
  int red = 0, green = 0, blue = 0, opacity = 0;

  explicit SurfaceColor(const QORIMeshGraphicProperties_var& properties) {
    if (!properties) return;
    properties->GetColor(red, green, blue);
    opacity = properties->GetOpacity();
  }

  bool operator==(const SurfaceColor&) const = default;
};
}  // namespace

static bool LiesIn(QORISpecObject_var feature, const QORBaseUnknown_var& shape) {
  while (feature && !(feature == shape)) feature = GetVisuFather(feature);
  return bool(feature);
}

// A chamfer has no form of its own, only the whole body after it: what it brought in is found by its name.
static void RemoveOthers(const QORBaseUnknown_var& shape, QORListValQORBaseUnknown_var& selections) {
  QORListValQORBaseUnknown_var own;
  for (const QORIBRepAccess_var selection : selections)
    if (LiesIn(selection->GetInitialFeature(), shape)) own.Append(selection);
  selections = own;
}

QORListValQORBaseUnknown_var ListContributedCells(const QORBaseUnknown_var& shape, const QORISpecObject_var& drawn) {
  QORListValQORBaseUnknown_var selections, cells;
  QORIMfGeometryAccess_var local = QORMMUIResultAccess::GetFeature(shape);
  QORIGeometricalElement_var global = QORMMUIResultAccess::GetResult(drawn);
  if (!local || !global) return cells;
  QORIShapeFeatureProperties_var properties = shape;
  Flush(qor::Guard([&] {
    if (!properties || !properties->IsAContextualFeature()) {
      local->GetCells(global, cells);
      return;
    }
    local->GetBReps(global, selections);
    RemoveOthers(shape, selections);
    for (const QORIBRepAccess_var selection : selections) cells.Append(selection->GetSelectingCell());
  }));
  return cells;
}

// A shape without a colour of its own looks like its body; an operation has that of the body that it takes in.
void QORMechGeomVisu::ForceColorOnShape() {
  if (!IsMeshPropertyDefined(GetImpl()) && !QORIPrtBooleanOperation_var(GetImpl())) return;
  QORISpecObject_var shape;
  QORBody_var body;
  GetRepresentative(shape, body);
  if (!shape || !body || SurfaceColor(GetImpl()) == SurfaceColor(GetVisuFather(GetImpl()))) return;
  QORIVisu* display = GetDisplayOf(body);
  if (!display) return;
  for (const QORBaseUnknown_var& cell : ListContributedCells(GetImpl(), shape))
    display->ModifyRep(
        QORModifyAttribut(shape, GetImpl(), QORIMeshGraphicProperties::ClassId(), 0, QORPathElement(cell)));
}

void QORMechGeomVisu::ForceColorOnFaces() {
  QORISpecObject_var shape;
  QORBody_var body;
  GetRepresentative(shape, body);
  QORIDescendants_var below = GetImpl();
  if (!shape || !body || !below) return;
  QORListValQORISpecObject_var faces;
  below->GetAllChildren(QORIColorFace::ClassName(), faces);
  for (const QORIColorFace_var face : faces) face->Color(shape, body);
}
