#pragma once
// Passed on by every update and never read; an empty handle will do.
#include "system/component.h"

class QORIDomain : public QORBaseUnknown {
  QOR_INTERFACE(QORIDomain, QORBaseUnknown, "9b2265a9-ba1c-52c5-ac8c-616d0364d11d", "QORObjectSpecsModeler")
};
QOR_HANDLE(QORIDomain)
