#pragma once
// Geometries of a feature's result.
#include "system/component.h"

QOR_DECLARE(QORGeometry)

class QORIMfGeom : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfGeom, QORBaseUnknown, "5bafbe64-1642-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void GetQORGeometry(QORListValQORBaseUnknown_var* geometries) = 0;
  virtual QORGeometry_var GetQORGeometry() = 0;
};
QOR_HANDLE(QORIMfGeom)
