#pragma once
// Lines that get another direction, and what turns with them.
#include <set>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
// Whether it asks for another direction than the drawn one.
bool AsksToTurn(const Picture& picture, const Picture::Condition& condition);
// Of two that get another direction to each other it is enough that one turns: the one that lay slanted, or else the
// second one. -1 when both are held.
int ChooseTurning(const Picture& picture, const Picture::Condition& condition);

// Lines that have to turn, and those that keep their direction to them.
std::set<int> FindTurning(const Picture& picture);
std::set<int> WithFollowers(const Picture& picture, std::set<int> turning);

// Where a line gets another direction to something beside its figure, this turns as a whole, with what is drawn in it:
// its sides would glide along each other or shrink. What lies along the axes of the sketch stays so unless it is tied
// to that line. Answers whether anything turned.
bool TurnFigures(Picture& picture);
}  // namespace neighbours
