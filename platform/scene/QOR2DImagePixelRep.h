#pragma once
// An image whose lower left corner lies at a point of a plane.
#include "scene/QOR2DRep.h"
#include "scene/images/QORPixelImage.h"

class QOR2DImagePixelRep : public QOR2DRep {
  QOR_CLASS(QOR2DImagePixelRep, QOR2DRep)
  static constexpr bool CreatedByName = false;
  QOR2DImagePixelRep(const QORPixelImage& image, const QORMathPoint2Df& corner, int = 1, int = 0, int = 0, int = 0);
  void Draw(QORRender& render) override;

 protected:
  QORMathBox Measure() const override;

 private:
  QORPixelImage image;  // a copy
  QORMathPoint2Df corner;
};
