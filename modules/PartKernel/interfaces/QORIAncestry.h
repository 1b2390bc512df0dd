#pragma once
// What positions an element.
#include "system/component.h"
#include "system/lists.h"

class QORIAncestry : public QORBaseUnknown {
  QOR_INTERFACE(QORIAncestry, QORBaseUnknown, "b6da0a16-1641-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListValQORBaseUnknown_var GetAncestry() const = 0;
};
QOR_HANDLE(QORIAncestry)
