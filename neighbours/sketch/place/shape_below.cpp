#include "neighbours/sketch/place/shape_below.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/merged_faces.h"
#include "commands/history/turn.h"
#include "features/QORISpecAttribute.h"
#include "geometry/QORCell.h"
#include "geometry/QORDistanceMin.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/commands/part_at_work.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/place/position.h"
#include "system/errors.h"

namespace neighbours {
QORIGeometricalElement_var SolidBelow(const QORISpecObject_var& sketch) {
  QORISpecObject_var holder = sketch->GetFather();
  QORISpecAttribute_var solid;
  if (QORIShapeInOutAccess_var shape = holder)
    shape->GetResultINAttribute(solid);
  else if (QORIPrtSolidManagement_var body = holder)
    solid = body->GetResultAttribute();
  return solid ? solid->GetSpecObject() : nullptr;
}

static QORCell_var NearestFace(const QORIMfBRep_var& support, const QORIGeometricalElement_var& solid,
                               const QORMathPoint& place) {
  QORListValQORCell_var faces;
  for (QORCell* owned : support->ListFaces(solid, 0)) faces.Append(qor::Take(owned));
  auto distance = [&](const QORCell_var& face) { return DistanceTo(place, face); };
  return faces.Size() ? *std::ranges::min_element(faces, {}, distance) : nullptr;
}

QORMathPoint PlaceOfDrawing(const QORISpecObject_var& sketch) {
  const QORMathPoint2D middle = MiddleOfDrawing(sketch);
  return FrameOfAxis(AxisOf(sketch)) * QORMathPoint(middle.GetX(), middle.GetY(), 0);
}

bool StandOnShapeBelow(const QORISpecObject_var& sketch) {
  const QORISpecObject_var axis = AxisOf(sketch);
  const QORISpecObject_var selection = axis->GetAttribute("GenerElts")->GetSpecObject();
  const QORIMfBRep_var support = selection;
  const bool isOwn = support && selection->GetFather() == sketch;  // others may stand on what is not
  const QORIGeometricalElement_var solid = isOwn ? SolidBelow(sketch) : nullptr;
  if (!solid || QORISketch_var(sketch)->IsEmpty()) return false;
  bool isOther = false;
  Flush(qor::Guard([&] {  // a support that is lost is told by the update
    const QORMathTransformation frame = FrameOfAxis(axis);
    const QORMathPoint place = PlaceOfDrawing(sketch);
    const QORIBRepAccess_var face = QORBRepDecode(NearestFace(support, solid, place), solid);
    isOther = IsMerged(face) && support->Modify(PartAt(face, place));
    if (isOther) AwaitPlace(axis, frame);
  }));
  return isOther;
}

void FollowShapeBelow(const QORISpecObject_var& sketch) {
  if (!qor::Turn::Get().ServesUser()) return;
  qor::Turn::Get().Soon([sketch] {
    if (sketch->GetFather() && StandOnShapeBelow(sketch)) UpdateIfAutomatic(qor::PartIn(sketch->GetFeatContainer()));
  });
}
}  // namespace neighbours
