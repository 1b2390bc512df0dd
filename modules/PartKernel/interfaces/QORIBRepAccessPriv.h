#pragma once
// Marks selection objects.
#include "system/component.h"

class QORIBRepAccessPriv : public QORBaseUnknown {
  QOR_INTERFACE(QORIBRepAccessPriv, QORBaseUnknown, "0616c5f0-fc98-11d2-b406-0004ac961e06", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIBRepAccessPriv)
