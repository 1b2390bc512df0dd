#pragma once
// Displays in space.
#include "scene/QORIVisu.h"

class QORI3DGeoVisu : public QORIVisu {
  QOR_INTERFACE(QORI3DGeoVisu, QORIVisu, "754cbccd-9878-4d16-bae6-df00d467f73e", "Visualization")
};
QOR_HANDLE(QORI3DGeoVisu)
