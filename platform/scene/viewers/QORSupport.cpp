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

void QORSupport::Draw() { image ? viewer.DrawInto(*image) : viewer.Draw(); }

QORSupport* createSupport(QORSupport* of, QORPixelImage* image) { return new QORSupport(of->viewer, image); }
