#pragma once
// Displays in a plane, in windows of the navigator.
#include "scene/QORIVisu.h"

class QORI2dVMKGeoVisu : public QORIVisu {
  QOR_INTERFACE(QORI2dVMKGeoVisu, QORIVisu, "b1e2bbdf-12f1-442a-8eab-3bd5ae3a9844", "Visualization")
};
QOR_HANDLE(QORI2dVMKGeoVisu)
