#pragma once
// An icon at a point, moved by pixels to the right and up.
#include "scene/QORDynamicGP.h"

class QORDimIconConstraint;
class QORPixelImage;

class QORD3DynamicIconGP : public QORDynamicGP {
  QOR_CLASS(QORD3DynamicIconGP, QORDynamicGP)
  static constexpr bool CreatedByName = false;

  // Images are borrowed from QORGPIconAttributes.
  QORD3DynamicIconGP(const QORMathPointf& point, const QORPixelImage* image, int dx, int dy);
  // Takes the reference of the entry, and its place from it.
  QORD3DynamicIconGP(QORDimIconConstraint* entry, const QORPixelImage* image);
  ~QORD3DynamicIconGP() override;

  void SetAlternateImage(const QORPixelImage* image) { alternate = image; }  // drawn while it is highlighted

  const QORMathPointf& GetPoint() const { return point; }

  void GetOffset(int& right, int& up) const {
    right = dx;
    up = dy;
  }

  Kind GetKind() const override { return Kind::Text; }

  void ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) override;

 private:
  QORMathPointf point;
  const QORPixelImage *image, *alternate;
  int dx = 0, dy = 0;
  bool hidden = false;
  QORDimIconConstraint* entry = nullptr;
};
