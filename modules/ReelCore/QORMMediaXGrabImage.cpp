#include "ReelCore/QORMMediaXGrabImage.h"

#include <algorithm>

int QORMMediaXGrabImage::GetData(unsigned char*& bytes) {
  bytes = data.empty() ? nullptr : data.data();
  return int(data.size());
}

void QORMMediaXGrabImage::SetData(const unsigned char* bytes, int length) {
  if (bytes && length > 0) data = {bytes, bytes + length};  // they may be its own
}

int QORMMediaXGrabImage::GetColorMap(unsigned char** red, unsigned char** green, unsigned char** blue) {
  if (type == TrueColor || !red || !green || !blue) return 0;
  *red = maps[0].data();
  *green = maps[1].data();
  *blue = maps[2].data();
  return 1;
}

void QORMMediaXGrabImage::SetColorMap(const unsigned char* red, const unsigned char* green, const unsigned char* blue) {
  std::copy_n(red, 256, maps[0].data());
  std::copy_n(green, 256, maps[1].data());
  std::copy_n(blue, 256, maps[2].data());
}
