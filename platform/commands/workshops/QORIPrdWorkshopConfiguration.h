#pragma once
// A workbench of "PRDWorkshop", in which products are edited.
#include "commands/workshops/QORIWorkbench.h"

class QORIPrdWorkshopConfiguration : public virtual QORIWorkbench {
  QOR_INTERFACE(QORIPrdWorkshopConfiguration, QORIWorkbench, "146a7729-0470-4b73-a02e-ca6ff422bddc", "ProductStructure")
};
QOR_HANDLE(QORIPrdWorkshopConfiguration)
