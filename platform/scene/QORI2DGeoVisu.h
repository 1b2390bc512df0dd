#pragma once
// Displays in a plane.
#include "scene/QORIVisu.h"

class QORI2DGeoVisu : public QORIVisu {
  QOR_INTERFACE(QORI2DGeoVisu, QORIVisu, "1c6322bd-870f-4a75-bdef-e9427179d062", "Visualization")
};
QOR_HANDLE(QORI2DGeoVisu)
