#pragma once
// How the closed outlines of a drawing lie to each other. A shape has a hole where one lies in another one, so none may
// come out of there, nor get into one, because a value changed.
#include <vector>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
enum class Lying { Apart, Within, Across };  // within: also as a notch, with a piece of a side in common

// An outline that lies to another one in another way than before.
struct Stray {
  Lying was, is;
  int element;  // of it
  int passed;   // the side of the other one that came past that element, or -1
};

// Of the outlines that the profile of the picture consists of.
std::vector<Stray> FindStrays(const Picture& before, const Picture& now);

// Whether the element of the profile has the inside of its outline on its other side now. One that only turned has not.
bool IsInsideOut(const Picture& before, const Picture& now, int element);
}  // namespace neighbours
