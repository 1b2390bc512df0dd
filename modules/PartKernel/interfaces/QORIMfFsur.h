#pragma once
// Functional face.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfFsur : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfFsur, QORIMfBRep, "3ab4e910-919e-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListValQORBaseUnknown_var ListSketchElements() = 0;
};
QOR_HANDLE(QORIMfFsur)
