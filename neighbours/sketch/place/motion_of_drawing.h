#pragma once
// How a drawing has moved within its sketch, by way of several states of the same elements.
#include <array>

#include "NumKit/QORMathTransformation.h"
#include "neighbours/sketch/feature/elements.h"

namespace neighbours {
using Drawings = std::vector<std::vector<Drawn>>;

// As far as all of it went, whatever else changed: a bar that was shifted across and got longer has gone by that shift,
// as if one had come after the other. So has a lug that was turned and got longer by that turn.
QORMathTransformation MotionOf(const Drawings& drawings);
// How some of the elements moved when the whole drawing had gone so far. A stud on a disc may just have gone along.
QORMathTransformation MotionWithin(const Drawings& whole, const Drawings& some);

// The drawing's own axes, which are those of the sketch unless it lies at an angle.
std::array<QORMathVector2D, 2> AxesOf(const std::vector<Drawn>& drawing);
bool KeepsUpright(const std::vector<Drawn>& before, const std::vector<Drawn>& now);  // the same lines run along an axis

bool IsStill(const QORMathTransformation& motion);
bool Turns(const QORMathTransformation& motion);
}  // namespace neighbours
