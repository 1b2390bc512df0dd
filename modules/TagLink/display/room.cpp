#include "TagLink/display/room.h"

#include <functional>

#include "features/QORISpecObject.h"
#include "scene/QOR3DRep.h"
#include "scene/QORPrimitives.h"
#include "scene/representations/room.h"

static bool IsConstraint(const QORRep& held) {
  QORISpecObject_var feature = QORBaseUnknown_var(held.GetModelIdentificator().GetObject());
  return feature && feature->IsSubTypeOf("Constraint");
}

static bool HasFaces(const QORRep& held) {
  auto* figures = dynamic_cast<const QORPrimitives<QOR3DRep>*>(&held);
  for (int i = figures ? figures->GetGPNumber() : 0; i > 0; --i)
    if (figures->GetGP(i)->GetKind() == QORRender::Kind::Face) return true;
  return false;
}

// Planes and points at the origin of a part tell nothing about where its body is.
QORMathBox RoomOf(const QORRep& shown) {
  const QORMathBox faces = qor::MeasureWithout(
      shown, [](const QORRep& held) { return IsConstraint(held) || (held.GetChildren().empty() && !HasFaces(held)); });
  return faces.IsEmpty() ? qor::MeasureWithout(shown, IsConstraint) : faces;
}
