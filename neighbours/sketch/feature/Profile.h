#pragma once
// The result of a sketch: a wire for each row of elements that follow each other.
#include "NumKit/QORMathPlane.h"
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"

namespace neighbours {
struct Profile {
  QORBody_var body;                         // empty when nothing is drawn but points and construction elements
  QORListValQORBaseUnknown_var cells = {};  // its edges and free ends,
  QORListValQORUnicodeString names = {};  // and how faces drawn from them are named: r1, and r1.1 and r1.2 at its ends
};

bool IsInProfile(const QORISpecObject_var& element);  // neither a point nor a construction element
Profile MakeProfile(const QORListValQORISpecObject_var& elements, const QORMathPlane& plane,
                    const QORGeoFactory_var& factory);
}  // namespace neighbours
