#include "PartKernel/features/QORMmLevelManager.h"

#include "system/environment.h"

int QORMmLevelManager::OPENFEATURE_JWR3() {
  static const int set = QORGetEnvValue("OPENFEATURE_JWR3");
  return set;
}

int QORMmLevelManager::NoAutoVisu() {
  static const int set = QORGetEnvValue("NoAutoVisu");
  return set;
}
