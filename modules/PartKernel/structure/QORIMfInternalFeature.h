#pragma once
// Features inside of others: people see the public feature above them.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfInternalFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfInternalFeature, QORBaseUnknown, "125a01a0-c7f1-11d2-99b0-0004ac9617e5", "RidadudovaZavuzaz")
  // The feature itself when it is public, else the nearest public one above it, or the stop when that comes first.
  virtual QORISpecObject_var GetPublicFeature(const QORBaseUnknown_var& stop) = 0;
};
QOR_HANDLE(QORIMfInternalFeature)
