#pragma once
// Makes points, lines and planes of the wireframe workshop in a container.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORMathPoint;
class QORMathPlane;

class QORI3DWFFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DWFFactory, QORBaseUnknown, "9da7e92c-8e83-5714-ab8b-b1658e2b8366", "ShapeInterfaces")
  virtual QORISpecObject_var CreatePoint(const QORUnicodeString& name, const QORMathPoint& point) = 0;
  virtual QORISpecObject_var CreateLine(const QORUnicodeString& name, const QORMathPoint& start,
                                        const QORMathPoint& end) = 0;
  virtual QORISpecObject_var CreatePlane(const QORUnicodeString& name, const QORMathPlane& plane) = 0;
};
QOR_HANDLE(QORI3DWFFactory)
