#pragma once
// Start-ups of a part container.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)
class QORUnicodeString;

class QORIPrtStartUps : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtStartUps, QORBaseUnknown, "0bdb8372-91b4-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var FindStartUp(const QORUnicodeString& name) = 0;
  virtual QORListValQORISpecObject_var* ListStartUps() = 0;  // new list, the caller deletes it
  virtual void CreateStartUps() = 0;
};
QOR_HANDLE(QORIPrtStartUps)
