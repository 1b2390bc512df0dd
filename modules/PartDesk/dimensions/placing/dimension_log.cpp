#include "PartDesk/dimensions/placing/dimension_log.h"

#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartFacets/interfaces/ZALVOConstraint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scripting/QORIExecLogEnv.h"

void qor::LogDimensionPlace(const QORBaseUnknown_var& constraint) {
  QORIDimCst_var dimension = constraint;
  QORCstDimType* type = dimension ? QORCstDimType::GetCstDimType(dimension) : nullptr;
  QORI3DGeoVisu_var display = constraint;
  if (!type || type->HasIconicLook() || !type->IsManipulable(dimension) || !display || !display->GiveRep()) return;
  QORMathPoint place;
  QORMathDirection axis;
  dimension->GetPosition(place, axis);
  LogCall("SetConstraintVisuLocation", 0, ZALVOConstraint_var(constraint), [&](QORICallTrac2& call) {
    call.SetReal(1, place.GetX());
    call.SetReal(2, place.GetY());
    call.SetReal(3, place.GetZ());
  });
}
