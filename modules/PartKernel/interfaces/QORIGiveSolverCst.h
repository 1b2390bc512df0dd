#pragma once
// Gives the constraint as the solver knows it. Nothing here implements or calls it: it stands for other
// applications, which rely on its identifier and on the number of its operations.
#include "system/component.h"

class QORIGiveSolverCst : public QORBaseUnknown {
  QOR_INTERFACE(QORIGiveSolverCst, QORBaseUnknown, "810090e2-3f87-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual void GiveSolverCst() = 0;
};
QOR_HANDLE(QORIGiveSolverCst)
