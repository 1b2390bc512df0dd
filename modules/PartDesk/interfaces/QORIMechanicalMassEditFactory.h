#pragma once
// Makes the property page "Mass".
#include "commands/workshops/QORIGenericFactory.h"

class QORIMechanicalMassEditFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIMechanicalMassEditFactory, QORIGenericFactory, "df13afde-71fa-5f11-9666-24bf26e26641",
                "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIMechanicalMassEditFactory)
