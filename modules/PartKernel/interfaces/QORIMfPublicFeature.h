#pragma once
// Marks a public feature.
#include "system/component.h"

class QORIMfPublicFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPublicFeature, QORBaseUnknown, "0e0ee58e-c7f1-11d2-99b0-0004ac9617e5", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfPublicFeature)
