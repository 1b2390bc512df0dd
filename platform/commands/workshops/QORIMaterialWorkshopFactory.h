#pragma once
// Makes the workshop in which libraries of materials are edited.
#include "commands/workshops/QORIGenericFactory.h"

class QORIMaterialWorkshopFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIMaterialWorkshopFactory, QORIGenericFactory, "ed7d66fe-7215-56f7-a7e1-2cd19ff0e9fa",
                "MaterialInterfaces")
};
QOR_HANDLE(QORIMaterialWorkshopFactory)
