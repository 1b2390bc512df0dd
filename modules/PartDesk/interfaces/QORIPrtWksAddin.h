#pragma once
// Adds commands to the workbenches of the part workshop.
#include "commands/workshops/QORIWorkbenchAddin.h"

class QORIPrtWksAddin : public virtual QORIWorkbenchAddin {
  QOR_INTERFACE(QORIPrtWksAddin, QORIWorkbenchAddin, "bfa6f9ce-c858-55fd-a062-42373b1311af", "RidadudovaZavuzazUI")
};
QOR_HANDLE(QORIPrtWksAddin)
