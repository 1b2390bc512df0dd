#pragma once
// The interactive objects: drawn although they are in no document.
#include "commands/selection/QORXSO.h"

class QORISO : public QORXSO {
  QOR_CLASS(QORISO, QORXSO)
};
QOR_DECLARE(QORISO)
