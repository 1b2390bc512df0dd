#pragma once
// Axis of a face.
#include "PartKernel/interfaces/QORIBRepAccess.h"

QOR_DECLARE(QORIRSur)

class QORICharacteristicAxis : public virtual QORIBRepAccess {
  QOR_INTERFACE(QORICharacteristicAxis, QORIBRepAccess, "f8af5d5e-9308-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORIRSur_var GetSupportRSur() = 0;
};
QOR_HANDLE(QORICharacteristicAxis)
