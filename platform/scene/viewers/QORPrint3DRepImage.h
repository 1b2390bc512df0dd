#pragma once
// A picture of one representation, without a viewer.
#include "scene/QOR3DViewpoint.h"
#include "scene/images/QORPixelImage.h"

class QORPrint3DRepImage {
 public:
  QORPrint3DRepImage(QORRep* rep, int width, int height);

  QOR3DViewpoint* GetViewpoint() { return &viewpoint; }

  // A new image for the caller. QORPixelImage::RGB; every other format has opacity too.
  QORPixelImage* RenderFormat(int format, int = 0);

 private:
  QOR3DViewpoint viewpoint;
  int width, height;
};
