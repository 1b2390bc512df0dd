// The displays that gather the dimensions of constraints under the shape or the sketch that they belong to.
#include "PartDesk/display/QORCstShapeVisu.h"
#include "PartDesk/display/QORCstSketchShapeVisu.h"
#include "PartDesk/display/QORMMUIRepBag.h"
#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/interfaces/QORIPrtHole.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIDimGraphicalAnnotation.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "commands/workshops/QORIEdit.h"
#include "features/QORIDescendants.h"
#include "features/notices/QORExtIModelEvents.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketchBasedShape.h"
#include "scene/render/giving_way.h"

static void AddDimensions(QORMMUIRepBag& bag, const QORISpecObject_var& feature) {
  for (const QORISpecObject_var& dimension : qor::DescendantsOf(feature, QORIDimGraphicalAnnotation::ClassName()))
    if (IsInSketch(dimension) == IsInSketch(feature)) bag.AddObjectRep(dimension);
}

// They are shown to be edited, and most lie inside the solid that was made from them.
static QORRep* SeenThroughSolid(const QORMMUIRepBag& bag) {
  QORGraphicAttributeSet look;
  look.SetType(qor::SeenThrough);
  bag.Bag()->SetGraphicAttributeSet(look);
  return bag.Filled();
}

// --- Those of a shape ---

QOR_REGISTER(QORCstShapeVisu, Implementation, "RidadudovaZavuzazUI")
QOR_DISPLAYS(QORCstShapeVisu, QORI3DGeoVisu)

QORRep* QORCstShapeVisu::BuildRep() {
  visuTrace("QORCstShapeVisu::BuildRep");
  QORMMUIRepBag bag(QORI3DGeoVisu::ClassId());
  if (QORIEdit_var(shape)) AddDimensions(bag, shape);
  return SeenThroughSolid(bag);
}

class QORCstShapeModelEvent : public QORExtIModelEvents {
  QOR_CLASS(QORCstShapeModelEvent, QORExtIModelEvents)
};
QOR_REGISTER(QORCstShapeModelEvent, DataExtension, "RidadudovaZavuzazUI", "QORCstShapeVisu")
QOR_ANSWERS(QORCstShapeModelEvent, QORIModelEvents)

// --- Those of its sketches ---

QOR_REGISTER(QORCstSketchShapeVisu, Implementation, "RidadudovaZavuzazUI")
QOR_DISPLAYS(QORCstSketchShapeVisu, QORI3DGeoVisu)

void QORCstSketchShapeVisu::SetShape(const QORISpecObject_var& shape) {
  shown.RemoveAll();
  sketches.RemoveAll();
  if (QORIPrtHole_var hole = shape) {
    sketches.Append(hole->GetSketch());
    shown = sketches;
    return;
  }
  if (QORIShapeFeatureProperties_var properties = shape) shown = properties->GiveMeYourFavoriteSketches();
  if (QORIDescendants_var below = shape) below->GetDirectChildren(QORISketch::ClassName(), sketches);
  shown.Append(sketches);
  shown.RemoveDuplicates();
  sketches.RemoveDuplicates();
}

void QORCstSketchShapeVisu::Show(const QORISpecObject_var& shape) {
  for (const QORIMmuShowManage_var feature : shown)
    if (feature) feature->RestoreShow();
  SetShape(shape);
  if (!ZALVOSketchBasedShape_var(shape)) return;
  for (const QORIMmuShowManage_var feature : shown)
    if (feature) feature->ForceShow(1, 1);
}

QORRep* QORCstSketchShapeVisu::BuildRep() {
  QORMMUIRepBag bag(QORI3DGeoVisu::ClassId());
  for (const QORISpecObject_var& feature : shown) AddDimensions(bag, feature);
  return SeenThroughSolid(bag);
}
