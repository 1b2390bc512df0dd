#pragma once
// Adds commands and toolbars to "PRDWorkshop", in which products are edited.
#include "commands/workshops/QORIWorkbenchAddin.h"

class QORIPrdWorkshopAddin : public virtual QORIWorkbenchAddin {
  QOR_INTERFACE(QORIPrdWorkshopAddin, QORIWorkbenchAddin, "fa8cdba8-efd3-4f18-afdb-db8118e237b0", "ProductStructure")
};
QOR_HANDLE(QORIPrdWorkshopAddin)
