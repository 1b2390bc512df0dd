// Points, lines and planes of components, as the product worked in sees them: agents give what was picked at the place
// where people picked it.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/paths/QORPathElement.h"
#include "geometry/placed.h"
#include "products/services.h"
#include "system/at_load.h"

static QORBaseUnknown_var Placed(const QORBaseUnknown_var& geometry, const QORPathElement* path) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORMathTransformation active = editor ? ComputeTransfo(editor->GetUIActiveObject()) : QORMathTransformation(),
                        place = active.Inverse() * ComputeTransfo(path);
  if (place.IsIdentity()) return geometry;
  if (QORPoint_var point = geometry) return qor::PlacedPoint(place * point->GetPoint());
  if (QORLine_var line = geometry)
    return qor::PlacedLine(place * line->GetOrigin(), QORMathDirection(place * QORMathVector(line->GetDirection())));
  if (QORPlane_var plane = geometry) return qor::PlacedPlane(place * plane->GetMathPlane());
  return geometry;
}

QOR_AT_LOAD { QORSelectPathAgent::SetGeometryPlacer(Placed); };
