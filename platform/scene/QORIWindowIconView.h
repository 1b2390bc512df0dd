#pragma once
// Icons in windows.
#include "scene/QORIVisu.h"

class QORIWindowIconView : public QORIVisu {
  QOR_INTERFACE(QORIWindowIconView, QORIVisu, "5128e134-9872-44a1-b74f-cfa9cbf0c8e6", "Visualization")
};
QOR_HANDLE(QORIWindowIconView)
