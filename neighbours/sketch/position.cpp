#include "neighbours/sketch/position.h"

#include "PartKernel/interfaces/QORIMfRestore.h"
#include "features/stored_values.h"
#include "geometry/QORBody.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/build_step.h"

namespace neighbours {
static constexpr const char *Support = "GenerElts", *Place = "Position";

void RestoreGeometry(const QORBaseUnknown_var& feature) {
  if (QORGeometry_var(feature)) return;
  if (QORIMfRestore_var loaded = feature) loaded->RestoreDelegatedInterfaces();
}

QORPlane_var PlaneOf(const QORBaseUnknown_var& support) {
  RestoreGeometry(support);
  return support;
}

QORISpecObject_var SketchAround(const QORISpecObject_var& element) {
  QORISpecObject_var father = element->GetFather();
  while (father && !QORISketch_var(father)) father = father->GetFather();
  return father;
}

QORISpecObject_var AxisOf(const QORISpecObject_var& sketch) {
  QORISpecObject_var axis = sketch->GetAttribute("AbsoluteAxis")->GetSpecObject();
  if (!axis || !axis->IsSubTypeOf("SketchSupport")) Refuse("The sketch has no axis system.");
  return axis;
}

// Carries the plane z = 0 onto the support. On a face the third direction points out of the material.
static QORMathTransformation FrameOf(const QORISpecObject_var& support) {
  if (!support) return {};
  QORPlane_var plane = PlaneOf(support);
  if (!plane) Refuse("What it stands on is no plane.");
  QORMathPlane frame = plane->GetMathPlane();
  QORIOrientation_var face = support;
  if (face && face->GetOrientation(nullptr) < 0)
    frame.SetDirections(frame.GetSecondDirection(), frame.GetFirstDirection());
  return {QORMath3x3Matrix(frame.GetFirstDirection(), frame.GetSecondDirection(), frame.GetNormal()),
          frame.GetOrigin() - QORMathO};
}

static QORMathTransformation PlaceOf(const QORISpecObject_var& axis) {
  return qor::ReadTransformation(axis->GetAttribute(Place));
}

static void SetPlace(const QORISpecObject_var& axis, const QORMathTransformation& place) {
  qor::WriteTransformation(axis->GetAttribute(Place), place);
}

static QORISpecObject_var SupportOf(const QORISpecObject_var& axis) {
  return axis->GetAttribute(Support)->GetSpecObject();
}

bool StandsOnFace(const QORISpecObject_var& sketch) { return !!QORIOrientation_var(SupportOf(AxisOf(sketch))); }

// A support that was deleted leaves its place unknown, unlike none, which means that the axis is free in space.
QORMathTransformation SupportFrame(const QORISpecObject_var& axis) {
  if (qor::IsLost(axis->GetAttribute(Support))) Refuse("What it stood on is gone. It needs a new support.");
  return FrameOf(SupportOf(axis));
}

QORMathPlane PlaneOfAxis(const QORISpecObject_var& axis) { return SupportFrame(axis) * PlaceOf(axis) * QORMathPlane(); }

void MoveAxis(const QORISpecObject_var& axis, const QORMathTransformation& motion) {
  QORMathTransformation frame = SupportFrame(axis);
  SetPlace(axis, frame.Inverse() * motion * frame * PlaceOf(axis));
}

void StayBehind(const QORISpecObject_var& axis, const QORMathTransformation& before) {
  QORMathTransformation now = SupportFrame(axis), motion = now * before.Inverse();
  QORMathVector normal = now.GetMatrix().GetThirdColumn();
  bool turned = (before.GetMatrix().GetThirdColumn() ^ normal).Norm() > QOREpsg;
  if (turned || motion.IsIdentity()) return;
  QORMathVector rise = (now.GetVector() - before.GetVector()) * normal * normal;
  SetPlace(axis, now.Inverse() * QORMathTransformation(rise) * before * PlaceOf(axis));
}

void SupportAxis(const QORISpecObject_var& axis, const QORBaseUnknown_var& support) {
  SetPlace(axis, support ? QORMathTransformation() : SupportFrame(axis) * PlaceOf(axis));
  if (support)
    axis->GetAttribute(Support)->SetSpecObject(support);
  else
    axis->GetAttribute(Support)->ClearValue();
}
}  // namespace neighbours
