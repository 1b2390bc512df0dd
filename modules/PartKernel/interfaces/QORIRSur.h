#pragma once
// Face selection.
#include "PartKernel/interfaces/QORIBRepAccess.h"

QOR_DECLARE(QORFace)
QOR_DECLARE(QORIMfBRepFeature)
QOR_DECLARE(QORIMfFsur)
QOR_DECLARE(QORIPrtContainer)

class QORIRSur : public virtual QORIBRepAccess {
  QOR_INTERFACE(QORIRSur, QORIBRepAccess, "569bd208-91c4-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListPtrQORFace ListFaces() = 0;
  virtual QORIMfFsur_var CreateFsurFeature(const QORIPrtContainer_var& container, unsigned long flags) = 0;
  virtual QORIMfBRepFeature_var CreateRsurFeature(const QORIPrtContainer_var& container,
                                                  const QORISpecObject_var& support, unsigned long flags) = 0;
};
QOR_HANDLE(QORIRSur)
