#include "TagLink/display/room.h"

#include "features/QORISpecObject.h"
#include "scene/representations/QORRep.h"
#include "scene/representations/room.h"

QORMathBox RoomOf(const QORRep& shown) {
  return qor::MeasureWithout(shown, [](const QORRep& held) {
    QORISpecObject_var feature = QORBaseUnknown_var(held.GetModelIdentificator().GetObject());
    return feature && feature->IsSubTypeOf("Constraint");
  });
}
