#pragma once
// Marks a feature that holds others without depending on them.
#include "system/component.h"

class QORIFederate : public QORBaseUnknown {
  QOR_INTERFACE(QORIFederate, QORBaseUnknown, "fcf03d6b-43ea-57e6-8668-34fadbbdaabc", "QORObjectSpecsModeler")
};
QOR_HANDLE(QORIFederate)
