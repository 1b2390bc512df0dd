#include "scene/representations/QORColormap.h"

QORColormap::QORColormap() {
  // The colours that are not listed are black.
  const struct {
    int index;
    Color color;
  } known[] = {{OutOfDate, {255, 0, 0}},  {Preselection, {90, 200, 255}}, {Trouble, {255, 0, 0}},
               {ActivePart, {0, 0, 255}}, {Highlight, {255, 115, 0}},     {InactivePart, {192, 192, 192}},
               {White, {255, 255, 255}},  {Text, {255, 255, 255}},        {Axis, {0, 255, 0}}};

  for (auto& [index, color] : known) colors[std::size_t(index)] = color;
}

void QORColormap::GetColor(int index, int& red, int& green, int& blue) const {
  const Color& color = GetColor(index);
  red = color.red;
  green = color.green;
  blue = color.blue;
}
