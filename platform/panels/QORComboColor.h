#pragma once
// A combo of colours. A colour that is not among its lines gets one.
#include "panels/QORDlgCombo.h"

class QORComboColor : public QORDlgCombo {
 public:
  // Red, green and blue from 0 to 255; the last argument has no effect.
  QORComboColor(QORDialog* parent, const QORString& name, unsigned long style, int red, int green, int blue, int = 0);
  void SetSelectedColor(int red, int green, int blue, int notify = 0);
  void GetSelectedColor(int& red, int& green, int& blue) const;

 private:
  struct Color {
    int red, green, blue;
    bool operator==(const Color&) const = default;
  };

  void AddColor(const QORUnicodeString& text, const Color& color);

  std::vector<Color> colors;  // one for each line
};
