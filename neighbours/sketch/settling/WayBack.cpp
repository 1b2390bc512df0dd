#include "neighbours/sketch/settling/WayBack.h"

#include <algorithm>

#include "neighbours/sketch/settling/Upright.h"

namespace neighbours {
Picture WayBack::With(const Numbers& one) const {
  Picture drawing = picture;
  auto number = one.begin();
  for (int element : picture.ListRemembered())
    for (int place : drawing.elements[std::size_t(element)].places) drawing.numbers[std::size_t(place)] = *number++;
  return drawing;
}

bool WayBack::Return(const std::function<void()>& pass) {
  const Picture there = picture;
  for (std::size_t i = former.size(); i-- > 0;) {
    picture = With(former[i]);
    pass();
    if (picture.HoldsAsIn(there)) return true;
    picture = there;
  }
  return false;
}

void WayBack::Mend(const Settle& settle) {
  const Picture there = picture;
  const int found = CountPlaces(picture.Seen());
  const Numbers* best = nullptr;
  int least = found;
  for (const Numbers& one : former) {
    picture = With(one);
    if (const int count = CountPlaces(picture.Seen()); count < found && count <= least && picture.KeepsHeldOf(there)) {
      best = &one;
      least = count;
    }
    picture = there;
  }
  if (!best) return;
  picture = With(*best);
  if (!settle().conditions.empty() || CountPlaces(picture.Seen()) > least) picture = there;
}

// Whether a line points the other way, or something lies on another side of what it is measured from.
bool WayBack::HasLeftSides(const Picture& before, const Picture& now) {
  auto sideIn = [](const Picture& drawing, const Picture::Condition& condition) {
    auto& [first, second, third] = condition.elements;
    return condition.relation->SideOf(drawing.Look(first), drawing.Look(second), drawing.Look(third));
  };
  for (int i : now.ListRemembered())
    if (now.IsLine(i) && before.Look(i).Along() * now.Look(i).Along() < 0) return true;
  return std::ranges::any_of(now.conditions,
                             [&](auto& condition) { return sideIn(before, condition) * sideIn(now, condition) < 0; });
}

bool WayBack::TakeSidesAgain(const Settle& settle) {
  if (former.empty()) return false;
  const Picture there = picture, first = With(former.front());
  if (!HasLeftSides(first, there)) return false;
  const auto last =
      std::find_if(former.rbegin(), former.rend(), [&](const Numbers& one) { return !HasLeftSides(first, With(one)); });
  if (last == former.rbegin()) return false;  // it was tried just now
  picture = With(*last);
  if (picture.KeepsHeldOf(there) && settle().conditions.empty() && !HasLeftSides(first, picture)) return true;
  picture = there;
  return false;
}
}  // namespace neighbours
