#pragma once
// Geometry in space, seen in the plane of a sketch. Constraints can refer to it; it follows its source and is no part
// of the profile.
#include "NumKit/QORMathPlane.h"
#include "features/QORISpecObject.h"
#include "neighbours/sketch/settling/Relation.h"

namespace neighbours {
// The numbers of a point, a line, or a circle or arc that is parallel to the plane; of another plane those of the line
// where it crosses. Nothing for other geometry.
Numbers Project(const QORBaseUnknown_var& source, const QORMathPlane& plane);
// Planes and directions of an axis have no ends, nor has what was brought in from them. They are drawn 1 mm long.
bool IsEndless(const QORBaseUnknown_var& source);

// The new element, or nothing when the geometry gives none.
QORISpecObject_var MakeProjection(const QORISpecObject_var& sketch, const QORBaseUnknown_var& geometry,
                                  const QORMathPlane& plane);

// Other geometry may take the place of the source when it is of the same kind. Raises an error when the sketch sees it
// as something else.
bool SuitsProjection(const QORISpecObject_var& projection, const QORBaseUnknown_var& geometry);
void ExchangeSource(const QORISpecObject_var& projection, const QORBaseUnknown_var& geometry);

// An element that was brought in, and where its source lies now.
struct BroughtIn {
  QORISpecObject_var element;
  Numbers numbers;
};

// Those in its part that can be seen in that plane; nothing changes.
std::vector<BroughtIn> SeeSources(const QORISpecObject_var& sketch, const QORMathPlane& plane);
// The element where its source lies now, which its sketch could not follow perhaps. Nothing when the source is lost.
Drawn SeeAtSource(const QORISpecObject_var& element);
// Raises an error when a source is lost.
std::vector<BroughtIn> FindSources(const QORISpecObject_var& sketch, const QORMathPlane& plane);
// The links of the sketch to what was brought in.
QORListValQORISpecAttribute_var ListSources(const QORISpecObject_var& sketch);
bool IsInPartOf(const QORISpecObject_var& sketch, const QORISpecObject_var& source);
// Of a sketch that was pasted: what is not in its part or gives it nothing there, with the constraints on that. False:
// there was none.
bool LeaveSourcesBehind(const QORISpecObject_var& sketch);
}  // namespace neighbours
