#include "neighbours/sketch/follow_wall.h"

#include <cmath>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/label_feature.h"
#include "neighbours/catalog.h"
#include "neighbours/shapes/keep_faces.h"
#include "neighbours/sketch/Drawn.h"
#include "neighbours/sketch/position.h"

namespace neighbours {
using qor::naming::Label;

// The ends of the line from which the wall was drawn when the axis was built last.
static constexpr const char* WallLine = "WallLine";

namespace {
// The face itself, or the only wall beside the edge that it was made from, such as a chamfer.
const Label* WallIn(const Label* face) {
  if (!face) return nullptr;
  const Label *source = face->parts.size() == 1 ? face->parts.front() : nullptr, *wall = nullptr;
  if (face->kind == Label::Node && source && source->kind == Label::Node && source->parts.empty()) return face;
  for (const Label* part : face->parts) {
    const Label* found = WallIn(part);
    if (found && wall) return nullptr;
    if (found) wall = found;
  }
  return wall;
}

struct Wall {
  QORISpecObject_var shape, sketch, line;  // no line: it is none, round, or made by a revolution

  explicit Wall(const QORIMfBRep_var& face);
  Drawn See() const;  // in the plane that faces of the shape count from
  QORMathVector InSpace(const QORMathVector2D& way) const;
};

Wall::Wall(const QORIMfBRep_var& face) {
  const Label* wall = face ? WallIn(qor::naming::ReadLabelFeature(face->GetLabel())) : nullptr;
  if (!wall) return;
  const QORINamingContext_var context = QORISpecObject_var(face)->GetFeatContainer();
  shape = QORMfFindSpecObject(wall->tag, context);
  sketch = QORMfFindSpecObject(wall->parts.front()->tag, context);
  const QORIShapeFeatureProperties_var kind = shape;
  const bool isDrawnStraight = kind && !kind->HasAnAxis() && QORISketch_var(sketch);
  if (!isDrawnStraight || !shape->GetAttribute(SteadyFaces)->GetInteger()) return;
  for (const QORISpecObject_var& element : qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName()))
    if (QORI2DGeomReport_var(element)->GetReportName() == wall->parts.front()->name &&
        ReadDrawn(element).shape == Drawn::Line)
      line = element;
}

Drawn Wall::See() const {
  const QORMathPlane drawing = PlaneOfAxis(AxisOf(sketch)), faces = PlaneOfFaces(shape);
  Drawn seen{Drawn::Line};
  for (int end : {0, 1}) {
    const QORMathPoint2D place = ReadDrawn(line).At(end);
    const QORMathVector way = drawing.EvalPoint(place.GetX(), place.GetY()) - faces.GetOrigin();
    seen.numbers.push_back(way * faces.GetFirstDirection());
    seen.numbers.push_back(way * faces.GetSecondDirection());
  }
  return seen;
}

QORMathVector Wall::InSpace(const QORMathVector2D& way) const {
  const QORMathPlane faces = PlaneOfFaces(shape);
  return way.GetX() * faces.GetFirstDirection() + way.GetY() * faces.GetSecondDirection();
}

QORMathVector2D Along(const Drawn& line) { return (line.At(1) - line.At(0)) / line.At(0).DistanceTo(line.At(1)); }

// Faces count from where the origin is seen on them, so what stands there only goes along across the wall. Along it, it
// keeps its distance to an end that stays; when both move, each counts as much as the other one moves. So it goes with
// the whole wall, and stays where it is while that gets longer on both sides.
QORMathVector2D WayAlong(const Drawn& before, const Drawn& now) {
  const QORMathVector2D along = Along(now), formerly = Along(before);
  double ways[2], moved[2];
  for (int end : {0, 1}) {
    const QORMathPoint2D from = before.At(end), to = now.At(end);
    ways[end] = (to - QORMathPoint2D()) * along - (from - QORMathPoint2D()) * formerly;
    moved[end] = std::abs((to - from) * (along + formerly));
  }
  const double sum = moved[0] + moved[1];
  return (sum > 0 ? (ways[0] * moved[1] + ways[1] * moved[0]) / sum : ways[0]) * along;
}
}  // namespace

void ForgetWall(const QORISpecObject_var& axis) { axis->GetAttribute(WallLine)->ClearValue(); }

void FollowWall(const QORISpecObject_var& axis) {
  const Wall wall(axis->GetAttribute("GenerElts")->GetSpecObject());
  if (!wall.line) return;
  QORISpecAttribute_var known = axis->GetAttribute(WallLine);
  const Drawn now = wall.See();
  if (known->Size()) {
    Drawn before{Drawn::Line};
    for (int i = 1; i <= known->Size(); ++i) before.numbers.push_back(known->GetDouble(i));
    if (before.numbers == now.numbers) return;
    PullAxis(axis, QORMathTransformation(wall.InSpace(WayAlong(before, now))));
  }
  for (int i = 0; i < 4; ++i) known->SetDouble(now.numbers[std::size_t(i)], i + 1);
}
}  // namespace neighbours
