#include "panels/QORComboColor.h"

#include <algorithm>
#include <cstdio>

QORComboColor::QORComboColor(QORDialog* parent, const QORString& name, unsigned long style, int red, int green,
                             int blue, int)
    : QORDlgCombo(parent, name, style) {
  static constexpr struct {
    const char* name;
    Color color;
  } usual[] = {
      {"White", {255, 255, 255}}, {"Black", {0, 0, 0}},       {"Grey", {128, 128, 128}}, {"Red", {255, 0, 0}},
      {"Orange", {255, 128, 0}},  {"Yellow", {255, 255, 0}},  {"Green", {0, 255, 0}},    {"Cyan", {0, 255, 255}},
      {"Blue", {0, 0, 255}},      {"Magenta", {255, 0, 255}},
  };

  for (const auto& one : usual) AddColor(GetResourceValueFromKey(one.name, one.name), one.color);
  SetSelectedColor(red, green, blue);
}

// The icon is a drawing: a square in this colour.
void QORComboColor::AddColor(const QORUnicodeString& text, const Color& color) {
  char icon[60];
  std::snprintf(icon, sizeof icon, "fill #%02x%02x%02x 2 4 20 4 20 18 2 18", color.red & 255, color.green & 255,
                color.blue & 255);
  SetLine(text);
  SetLineIcon(GetLineCount() - 1, icon);
  colors.push_back(color);
}

void QORComboColor::SetSelectedColor(int red, int green, int blue, int notify) {
  Color wanted{red, green, blue};
  auto found = std::find(colors.begin(), colors.end(), wanted);
  int line = int(found - colors.begin());
  if (found == colors.end())
    AddColor(std::to_string(red) + " " + std::to_string(green) + " " + std::to_string(blue), wanted);
  SetSelect(line, notify);
}

void QORComboColor::GetSelectedColor(int& red, int& green, int& blue) const {
  const Color& color = colors[std::max(GetSelect(), 0)];
  red = color.red;
  green = color.green;
  blue = color.blue;
}
