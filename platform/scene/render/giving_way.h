#pragma once

namespace qor {
// Type of a QORGraphicAttributeSet: lines and points in the same place are picked before it, and seen before it when
// they are drawn later. Files know the types 0 to 3.
constexpr int GivingWay = 4;

// For the border of a plane: where one looks along the plane, that is a line across what one looks at. Whatever else is
// seen there is picked before it, faces too.
constexpr int GivingWayOnEdge = 5;

// The opposite of giving way: picked before all other lines and points near the mouse.
constexpr int GoingFirst = 6;

// For a representation with all that it holds, which people work in: seen and picked also where faces hide it, or where
// what holds it is hidden.
constexpr int SeenThrough = 7;

// For a representation with all that it holds, which only shows where others lie, such as a plane at the origin. Where
// those are smaller, they alone fill the picture.
constexpr int Surroundings = 8;

// The same for what has no ends, such as the axes of a sketch: where there is anything else, the view does not follow
// it. Who asks to see all sees it, too, and has room for dimensions beside the drawing.
constexpr int EndlessSurroundings = 9;
}  // namespace qor
