#pragma once
// Answered by the late type of a workbench with "_mark" behind its name, when markers can be drawn there.
#include "system/component.h"

class QORIMarkerWorkbench : public QORBaseUnknown {
  QOR_INTERFACE(QORIMarkerWorkbench, QORBaseUnknown, "f7db39d7-f790-4810-b241-637a6fb94620", "Navigator")
};
QOR_HANDLE(QORIMarkerWorkbench)
