#pragma once
// Displays in space, in windows of the navigator.
#include "scene/QORIVisu.h"

class QORIVMKGeoVisu : public QORIVisu {
  QOR_INTERFACE(QORIVMKGeoVisu, QORIVisu, "bdd1191d-e7ca-41e9-9540-9fc9f877cd51", "Visualization")
};
QOR_HANDLE(QORIVMKGeoVisu)
