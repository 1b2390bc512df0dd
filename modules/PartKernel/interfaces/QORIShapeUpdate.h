#pragma once
// Rebuilds one shape feature for the constraints.
#include "system/component.h"

class QORIShapeUpdate : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeUpdate, QORBaseUnknown, "cedbc0aa-d234-11d2-99b7-0004ac9617e5", "RidadudovaZavuzaz")
  virtual bool IsShapeUpToDate() = 0;
  virtual int UpdateShape() = 0;
};
QOR_HANDLE(QORIShapeUpdate)
