#pragma once
// Answered by the container of a part that has materials: where they are kept.
#include "system/component.h"

QOR_DECLARE(QORIContainer)

class QORIMaterialStorage : public QORBaseUnknown {
  QOR_INTERFACE(QORIMaterialStorage, QORBaseUnknown, "34d50826-0d91-5afa-9174-2b9f78784140", "RidadudovaZavuzaz")
  virtual QORIContainer_var GetMaterialContainer() = 0;
};
QOR_HANDLE(QORIMaterialStorage)
