#pragma once
// Images of icons by name, as they are or worked over. Each is read from its file once and kept.
#include "scene/images/QORPixelImage.h"
#include "system/text.h"

class QORGPIconAttributes {
 public:
  enum Flag { Rescaled = 1, Transparent = 2, Inverted = 4, Colored = 8, Highlighted = 0x10 };

  QORGPIconAttributes() = default;

  explicit QORGPIconAttributes(int flags) : flags(flags) {}

  void Rescale(int newWidth, int newHeight);
  void SetColor(int newRed, int newGreen, int newBlue);

  void SetColor(const int* color) { SetColor(color[0], color[1], color[2]); }

  int GetFlags() const { return flags; }

  const QORPixelImage* Get(const QORString& name) const;  // borrowed; null when its file cannot be read

 private:
  QORString MakeName(const QORString& name) const;
  int flags = Transparent | Inverted | Highlighted;
  int width = 0, height = 0;
  int red = 0, green = 0, blue = 0;
};
