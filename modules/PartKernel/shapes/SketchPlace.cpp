#include "PartKernel/shapes/SketchPlace.h"

#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORISpecObject.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"

SketchPlace::SketchPlace(QORBaseUnknown* shape) {
  QORIShapeFeatureProperties_var properties = shape;
  QORListValQORISpecObject_var sketches;
  if (properties) sketches = properties->GiveMeYourFavoriteSketches();
  QORISketch_var sketch = sketches.First();
  if (!sketch) return;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  if (QORPlane_var support = sketch->GetSupport()) normal = support->GetMathPlane().GetNormal();
}
