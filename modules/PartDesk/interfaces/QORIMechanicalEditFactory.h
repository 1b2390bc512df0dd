#pragma once
// Makes the property page "Mechanical".
#include "commands/workshops/QORIGenericFactory.h"

class QORIMechanicalEditFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIMechanicalEditFactory, QORIGenericFactory, "1a3dbb21-2496-534d-b9fc-efd5faa898f1",
                "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIMechanicalEditFactory)
