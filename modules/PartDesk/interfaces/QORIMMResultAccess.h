#pragma once
// The results that displays read unless somebody chooses others.
#include "PartDesk/interfaces/QORIResultAccess.h"

class QORIMMResultAccess : public virtual QORIResultAccess {
  QOR_INTERFACE(QORIMMResultAccess, QORIResultAccess, "d5420401-9ba7-514e-916d-a8c1f40645a7", "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIMMResultAccess)
