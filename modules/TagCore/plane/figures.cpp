#include "TagCore/plane/figures.h"

#include "NumKit/QORMathConstants.h"
#include "scene/QOR2DAnnotationTextGP.h"
#include "scene/QOR2DArcCircleGP.h"
#include "scene/QOR2DLineGP.h"
#include "scene/QOR2DRectangleGP.h"

// A fifth of the length is the head, half as wide to each side.
static QORGraphicPrimitive* MakeArrow(const QORMathPoint2Df& tail, const QORMathPoint2Df& tip) {
  QORMathVector2Df along = tip - tail, across(along.y, -along.x);
  QORMathPoint2Df back = tail + 0.8f * along;
  return new QOR2DPolylineGP({tail, back, back + 0.1f * across, tip, back + -0.1f * across, back});
}

QORGraphicPrimitive* markers::MakeFigure(QOR2DMarkerType type, const std::vector<QORMathPoint2Df>& points,
                                         const QORUnicodeString& text) {
  if (points.size() < (type == QOR2DMarkerText ? 1 : 2)) return nullptr;
  const QORMathPoint2Df &first = points.front(), &second = points[type != QOR2DMarkerText];
  switch (type) {
    case QOR2DMarkerLine:
      return new QOR2DLineGP(first, second);
    case QOR2DMarkerPen:
      return new QOR2DPolylineGP(points);
    case QOR2DMarkerCircle:
      return new QOR2DArcCircleGP(first, first.DistanceTo(second), 0, float(QOR2PI));
    case QOR2DMarkerRectangle:
      return new QOR2DRectangleGP(first, second);
    case QOR2DMarkerArrow:
      return MakeArrow(first, second);
    case QOR2DMarkerText:
      return new QOR2DAnnotationTextGP(first, text, 3);
  }
  return nullptr;
}
