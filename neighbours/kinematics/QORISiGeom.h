#pragma once
// What people picked to place a joint. It is a connector.
#include "system/component.h"
#include "system/lists.h"

class QORISiGeom : public QORBaseUnknown {
  QOR_INTERFACE(QORISiGeom, QORBaseUnknown, "55250ec4-93b0-40f4-a5a0-dbb522f504f8", "QORKiiKinematicsItf")
};
QOR_HANDLE(QORISiGeom)
