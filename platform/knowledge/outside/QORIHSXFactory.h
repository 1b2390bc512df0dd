#pragma once
// Makes explicit points, lines, planes, wires and skins in a container. They have no father yet.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORMathPoint;
class QORMathPlane;

class QORIHSXFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIHSXFactory, QORBaseUnknown, "b5a95f50-0f3f-59e3-ad97-6dc698cbecbd", "ShapeInterfaces")
  virtual QORISpecObject_var CreatePoint(const QORMathPoint& point, const QORUnicodeString& name) = 0;
  virtual QORISpecObject_var CreateLine(const QORMathPoint& start, const QORMathPoint& end,
                                        const QORUnicodeString& name) = 0;
  virtual QORISpecObject_var CreatePlane(const QORMathPlane& plane, const QORUnicodeString& name) = 0;
  virtual QORISpecObject_var CreateElement(int dimension) = 0;  // 0, 1 or 2; without geometry

  // For imports, of the kind of the source: whoever imports it gives them its geometry, moved to the right place.
  virtual QORISpecObject_var CreatePointFrom(const QORBaseUnknown_var& source) = 0;
  virtual QORISpecObject_var CreateLineFrom(const QORBaseUnknown_var& source) = 0;
  virtual QORISpecObject_var CreatePlaneFrom(const QORBaseUnknown_var& source) = 0;
  virtual QORISpecObject_var CreateElementFrom(int dimension, const QORBaseUnknown_var& source) = 0;
};
QOR_HANDLE(QORIHSXFactory)
