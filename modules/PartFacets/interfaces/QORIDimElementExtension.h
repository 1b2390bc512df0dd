#pragma once
// How dimensions end on an element.
#include "NumKit/QORMathPoint.h"
#include "system/component.h"

QOR_DECLARE(QORIDimIconPlug)
class QORDimMath;
class QORGraphicPrimitive;

class QORIDimElementExtension : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimElementExtension, QORBaseUnknown, "1ac57898-b6f6-1020-86f9-08006909900e", "MecModInterfaces")
  virtual QORMathPoint AdjustPoint(const QORMathPoint& point, const QORMathPoint& reference) = 0;
  // new array, null when count is 0
  virtual QORGraphicPrimitive** GetExtensionPrimitives(const QORDimMath& math, int index, int& count) = 0;
  virtual QORIDimIconPlug_var GetIconPlug() = 0;
  virtual void Reserved(int argument) = 0;
};
QOR_HANDLE(QORIDimElementExtension)
