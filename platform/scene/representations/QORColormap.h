#pragma once
// The table that colour indices of attribute sets stand for.
#include <array>

class QORColormap {
 public:
  enum Index {
    OutOfDate = 240,
    Preselection = 243,
    Trouble = 244,
    ActivePart = 245,
    Marker = 246,
    RubberBand = 247,
    Text = 248,
    Highlight = 249,
    InactivePart = 252,
    White = 253,
    Axis = 254
  };

  struct Color {
    int red = 0, green = 0, blue = 0;
  };

  QORColormap();

  const Color& GetColor(int index) const { return colors[index & 255]; }

  void GetColor(int index, int& red, int& green, int& blue) const;

  void SetColor(int index, int red, int green, int blue) { colors[index & 255] = {red, green, blue}; }

 private:
  std::array<Color, 256> colors;
};
