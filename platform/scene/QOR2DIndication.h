#pragma once
// The place that belongs to a notification of an indicator or selector; ask it for its command-specific object.
#include "NumKit/plane/QORMathPoint2Df.h"
#include "system/component.h"

class QOR2DIndication : public qor::Object {
  QOR_CLASS(QOR2DIndication, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QOR2DIndication(const QORMathPoint2Df& position, const QORMathPoint2Df& pixel) : position(position), pixel(pixel) {}

  const QORMathPoint2Df& GetPosition() const { return position; }  // in the plane of the viewpoint

  const QORMathPoint2Df& GetPixel() const { return pixel; }  // from the lower left corner of the viewer

 private:
  QORMathPoint2Df position, pixel;
};
