#include "PartKernel/constraints/making/element_dimension.h"

#include "knowledge/outside/IDMCircle2D.h"
#include "knowledge/outside/IDMCurve2D.h"
#include "knowledge/outside/IDMEllipse2D.h"
#include "knowledge/outside/IDMLine2D.h"
#include "knowledge/outside/IDMPoint2D.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DPointOnCurve.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/QORISketchElement.h"

// The axis of a sketch lies in it, but may also be tied to something in space.
enum class ElementDim { Flat, SketchAxis, Space };

static ElementDim GetElementDim(const QORBaseUnknown_var& element) {
  bool flat = QORI2DWFGeometry_var(element) || QORI2DImportedGeometry_var(element) || QORI2DPointOnCurve_var(element) ||
              IDMCircle2D_var(element) || IDMCurve2D_var(element) || IDMEllipse2D_var(element) ||
              IDMLine2D_var(element) || IDMPoint2D_var(element);
  QORBaseUnknown* object = element ? element->GetImpl() : nullptr;
  if (!flat) return object && object->IsAKindOf("DrwConnector") ? ElementDim::Flat : ElementDim::Space;
  for (const char* axis : {"2DAxis_HDirection", "2DAxis_VDirection", "2DAxis_Origin"})
    if (object->IsAKindOf(axis)) return ElementDim::SketchAxis;
  return ElementDim::Flat;
}

static bool InDifferentSketches(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2) {
  QORISketchElement_var inSketch1 = element1, inSketch2 = element2;
  return inSketch1 && inSketch2 && !(inSketch1->GetSketch(IID_QORISketch) == inSketch2->GetSketch(IID_QORISketch));
}

CstDimension GetCstDim(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2) {
  ElementDim dim1 = GetElementDim(element1);
  if (dim1 == ElementDim::Space)
    return element2 && GetElementDim(element2) == ElementDim::Flat ? CstDimension_Mixed : CstDimension_Space;
  if (!element2) return CstDimension_Sketch;
  if (GetElementDim(element2) == ElementDim::Space)
    return dim1 == ElementDim::Flat ? CstDimension_Mixed : CstDimension_Space;
  return InDifferentSketches(element1, element2) ? CstDimension_Mixed : CstDimension_Sketch;
}
