#pragma once
// Plane that bounds a prism or revolution.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORIMfBoundingPlane : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBoundingPlane, QORBaseUnknown, "4ff12cc2-1668-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var GetSupport() = 0;
  virtual QORUnicodeString GetSide() = 0;
  virtual int Init(const QORBaseUnknown_var& support, const QORUnicodeString& side) = 0;
};
QOR_HANDLE(QORIMfBoundingPlane)
