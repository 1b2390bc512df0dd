#include "scene/viewers/QORSupport.h"

#include <memory>

#include "scene/viewers/QORViewer.h"

float QORSupport::GetRatioWH() const {
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  return width / height;
}

QORPixelImage* QORSupport::GrabPixelImage(float x, float y, float width, float height) const {
  if (width < 1 || height < 1) return nullptr;
  return viewer.GetImage().Extract(int(x), int(y), int(width), int(height));
}

void QORSupport::SetBackground(float red, float green, float blue) {
  background[0] = red;
  background[1] = green;
  background[2] = blue;
}

void QORSupport::Draw() {
  if (!image) return viewer.Draw();
  unsigned char behind[3];
  for (int i = 0; i < 3; ++i) behind[i] = static_cast<unsigned char>(background[i] * 255 + 0.5f);
  viewer.DrawInto(*image, behind);
}

QORSupport* createSupport(QORSupport* of, QORPixelImage* image) { return new QORSupport(of->viewer, image); }
