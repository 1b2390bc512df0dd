#pragma once
// A name by which a container is found again; saved with it.
#include "system/component.h"
#include "system/text.h"

class QORIUserId : public QORBaseUnknown {
  QOR_INTERFACE(QORIUserId, QORBaseUnknown, "d649ea31-687f-5ed1-8cf6-408085173365", "QORObjectModelerBase")
  virtual void SetUserId(const QORUnicodeString& identifier) = 0;
  virtual QORUnicodeString GetUserId() = 0;
};
QOR_HANDLE(QORIUserId)
