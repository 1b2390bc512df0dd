#pragma once
// The workbenches of the part workshop.
#include "commands/workshops/QORIWorkbench.h"

class QORIPrtWksConfiguration : public virtual QORIWorkbench {
  QOR_INTERFACE(QORIPrtWksConfiguration, QORIWorkbench, "db01c4e5-3241-51a5-b72f-52d75ef948cc", "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIPrtWksConfiguration)
