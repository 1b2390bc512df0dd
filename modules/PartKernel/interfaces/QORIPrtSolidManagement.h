#pragma once
// Result attribute at the current feature.
#include "system/component.h"

QOR_DECLARE(QORISpecAttribute)

class QORIPrtSolidManagement : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtSolidManagement, QORBaseUnknown, "b29fbae0-1646-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecAttribute_var GetResultAttribute() = 0;
};
QOR_HANDLE(QORIPrtSolidManagement)
