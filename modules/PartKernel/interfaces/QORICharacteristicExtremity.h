#pragma once
// Centre or apex of a face.
#include "PartKernel/interfaces/QORIBRepAccess.h"

QOR_DECLARE(QORIRSur)

class QORICharacteristicExtremity : public virtual QORIBRepAccess {
  QOR_INTERFACE(QORICharacteristicExtremity, QORIBRepAccess, "854e1156-4a66-0000-0280-020cc6000000",
                "RidadudovaZavuzaz")
  virtual QORIRSur_var GetSupportRSur() = 0;
};
QOR_HANDLE(QORICharacteristicExtremity)
