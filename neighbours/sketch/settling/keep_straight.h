#pragma once
// Lines that lay along an axis of the sketch stay so as long as nothing asks them to turn. A small turn of all may be
// the shortest way to a new value, but a square profile would slant.
#include <functional>
#include <set>
#include <utility>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
// The picture was solved from how it was before. When lines slant now, it is solved again with these kept, as far as
// nothing asks them to turn. A value for which one of them would have to shrink to nothing is refused by a clash.
Clash KeepStraight(const Picture& before, Picture& picture, const std::function<Clash()>& solve);

// Where the numbers of both ends across a line along an axis stand.
std::pair<int, int> PlacesAcross(const Picture& picture, int line);

std::set<int> FindStillStraight(const Picture& before, const Picture& now);

// Settles the picture with these lines kept along their axis.
Clash SolveWith(const std::set<int>& straight, Picture& picture, const std::function<Clash()>& solve);
}  // namespace neighbours
