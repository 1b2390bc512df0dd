#pragma once
// Plane of a face.
#include "PartKernel/interfaces/QORIBRepAccess.h"

QOR_DECLARE(QORIRSur)

class QORICharacteristicPlanarSubElement : public virtual QORIBRepAccess {
  QOR_INTERFACE(QORICharacteristicPlanarSubElement, QORIBRepAccess, "e155404e-c00f-11d2-bdb3-0004ac961c60",
                "RidadudovaZavuzaz")
  virtual QORIRSur_var GetSupportRSur() = 0;
};
QOR_HANDLE(QORICharacteristicPlanarSubElement)
