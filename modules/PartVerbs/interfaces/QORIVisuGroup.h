#pragma once
// A group of displayed elements. Nothing here implements or calls it: it stands for other applications, which rely
// on its identifier.
#include "system/component.h"

class QORIVisuGroup : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuGroup, QORBaseUnknown, "85202c4f-9b4a-0000-0280-020a79000000", "MechanicalCommands")
};
QOR_HANDLE(QORIVisuGroup)
