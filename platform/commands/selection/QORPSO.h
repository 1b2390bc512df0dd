#pragma once
// The preselected objects, under the mouse.
#include "commands/selection/QORXSO.h"

class QORPSO : public QORXSO {
  QOR_CLASS(QORPSO, QORXSO)
};
QOR_DECLARE(QORPSO)
