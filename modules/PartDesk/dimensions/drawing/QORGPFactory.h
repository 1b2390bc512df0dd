#pragma once
// Makes the primitives of dimensions, each with one reference for the caller.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "PartDesk/dimensions/drawing/QORGPIconAttributes.h"
#include "system/text.h"

class QORD3DynamicIconGP;
class QORDimIconConstraint;
class QORGraphicPrimitive;

class QORGPFactory {
 public:
  static QORGraphicPrimitive* Line(const QORMathPoint& from, const QORMathPoint& to);
  static QORGraphicPrimitive* Marker(const QORMathPoint& at, int symbol);
  static QORGraphicPrimitive* ConcentricMarker(const QORMathPoint& at);
  static QORGraphicPrimitive* Annotation(const QORMathPoint& at, const QORUnicodeString& text);  // framed
  static QORGraphicPrimitive* UnborderdedAnnotation(const QORMathPoint& at, const QORUnicodeString& text);
  static QORGraphicPrimitive* PerpendicularCorner(const QORMathDirection& a, const QORMathDirection& b,
                                                  const QORMathPoint& at);
  static QORGraphicPrimitive* Tangency(const QORMathPoint& at, const QORMathDirection& direction);
  static QORGraphicPrimitive* Parallel(const QORMathPoint& from, const QORMathPoint& to,
                                       const QORMathDirection& direction);

  // dx and dy move the icon on the screen, in pixels to the right and up.
  static QORD3DynamicIconGP* Icon(const QORMathPoint& at, const QORString& name, const QORGPIconAttributes& attributes,
                                  int dx, int dy);
  static QORD3DynamicIconGP* Icon(const QORMathPoint& at, const QORString& name, int dx, int dy);
  // In the cell of a palette, whose reference it takes.
  static QORD3DynamicIconGP* Icon(QORDimIconConstraint* entry, const QORString& name,
                                  const QORGPIconAttributes& attributes);

 private:
  static void PostFiltering(QORD3DynamicIconGP& icon, const QORString& name, const QORGPIconAttributes& attributes);
};
