#include "PartDesk/services/QORMuiGeometryOwner.h"

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORIFederate.h"

QORISpecObject_var QORMuiGeometryOwner::GetFederatingFeature() {
  QORISpecObject_var feature = object;
  for (QORISpecObject_var father = feature; father && (father = father->GetFather());) {
    if (QORIFederate_var(father)) return feature;
    feature = father;
  }
  return object;
}

// Of a chain of shapes only the first one is there by itself: the others show in the solid of the body.
static QORISpecObject_var DisplayedInBody(const QORISpecObject_var& element, const QORIMechanicalTool_var& body) {
  QORIShapeFeatureBody_var shape = element;
  QORISpecObject_var result = shape ? shape->GetResultOUT() : nullptr;
  return !result || result == element || body->GetFirstShapeFeature() == element ? element : nullptr;
}

QORISpecObject_var QORMuiGeometryOwner::GetDisplayedFeature() {
  QORISpecObject_var element = object;
  if (!QORI3DGeometricalElement_var(object)) return element;
  QORISpecObject_var father = element ? element->GetFather() : nullptr;
  if (!father) return nullptr;
  if (QORIHSXTool_var(father)) return element;
  if (QORIMechanicalTool_var body = father) return DisplayedInBody(element, body);
  QORISlaveGeometry_var slave = object;
  if (!slave) return element;
  return slave->IsSlave() ? slave->IsSlaveTo() : nullptr;
}

// Every element of a body counts as a solid for the modeler. Points, lines and planes among them have no part in the
// solid that the body shows.
int QORMuiGeometryOwner::IsSolid() {
  QORIMf3DBehavior_var behavior = QORIShapeFeatureBody_var(object) ? object : nullptr;
  return behavior && behavior->IsASolid() >= 0;
}
