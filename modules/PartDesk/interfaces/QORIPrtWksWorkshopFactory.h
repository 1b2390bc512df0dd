#pragma once
// Makes the part workshop.
#include "commands/workshops/QORIGenericFactory.h"

class QORIPrtWksWorkshopFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIPrtWksWorkshopFactory, QORIGenericFactory, "8cff7906-b338-5f58-a2f2-e7d6f774276f",
                "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIPrtWksWorkshopFactory)
