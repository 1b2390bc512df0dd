#pragma once
// Base of factories of workshops.
#include "commands/workshops/QORIGenericFactory.h"

class QORWorkshopFactory : public qor::Object {
  QOR_CLASS(QORWorkshopFactory, QORBaseUnknown)
};
