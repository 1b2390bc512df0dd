#pragma once
// Loads a constraint for an update solve.
#include "system/component.h"

class QORSolverSet;

class QORILoadForUpdate : public QORBaseUnknown {
  QOR_INTERFACE(QORILoadForUpdate, QORBaseUnknown, "dffacf6c-3e9e-11d3-b811-0008c73f25e8", "RidadudovaZavuzaz")
  virtual int LoadForUpdate(QORSolverSet* set, int priority) = 0;
};
QOR_HANDLE(QORILoadForUpdate)
