#pragma once
// What a viewer draws on. Without a screen a pixel is a quarter of a millimetre.
#include "scene/images/QORPixelImage.h"

class QORViewer;

class QORSupport {
 public:
  explicit QORSupport(QORViewer& viewer, QORPixelImage* image = nullptr) : viewer(viewer), image(image) {}

  float GetMMInSupportUnit() const { return MillimetresOfPixel; }

  float GetRatioWH() const;  // width divided by height
  // A new image of the rectangle, counted from the lower left corner; null when it is empty. Tells nobody of a drawing.
  QORPixelImage* GrabPixelImage(float x, float y, float width, float height) const;

  void Draw();  // into the image, when it has one

  static constexpr float MillimetresOfPixel = 0.25f;

 private:
  friend QORSupport* createSupport(QORSupport*, QORPixelImage*);
  QORViewer& viewer;
  QORPixelImage* image;
};

// Draws what the viewer of the support shows into the image; for the caller to delete.
QORSupport* createSupport(QORSupport* of, QORPixelImage* image);
