#pragma once
// The elements of a sketch as features, and what they look like.
#include "features/QORISpecObject.h"
#include "neighbours/sketch/settling/Drawn.h"

class QORMathBox;

namespace neighbours {
// Each end of an element has the number of its corner there.
inline constexpr const char* Corners = "Corners";

Drawn ReadDrawn(const QORISpecObject_var& element);  // nothing for features that are no element of a sketch
void WriteDrawn(const QORISpecObject_var& element, const std::vector<double>& numbers);
Drawn Mirrored(const Drawn& drawn, const Drawn& line);
void Mirror(const QORISpecObject_var& element, const Drawn& line);
QORMathBox ExtentOfDrawing(const QORISpecObject_var& sketch);  // of all that bounds the profile; at least the origin
std::vector<QORMathBox> ExtentsOfFigures(const QORISpecObject_var& sketch);  // of each that lies apart from others
QORMathPoint2D MiddleOf(const QORMathBox& extent);
QORMathPoint2D MiddleOfDrawing(const QORISpecObject_var& sketch);
bool IsPartOfAxis(const QORISpecObject_var& element);  // the same in every sketch
}  // namespace neighbours
