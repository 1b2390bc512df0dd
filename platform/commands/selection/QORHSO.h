#pragma once
// The highlighted objects.
#include "commands/selection/QORXSO.h"

class QORHSO : public QORXSO {
  QOR_CLASS(QORHSO, QORXSO)
};
QOR_DECLARE(QORHSO)
