#pragma once
// Relimited face.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfRsur : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfRsur, QORIMfBRep, "640a5570-be50-11d1-a5d1-00a0c9564992", "RidadudovaZavuzaz")
  virtual QORListValQORBaseUnknown_var ListSketchElements() = 0;
};
QOR_HANDLE(QORIMfRsur)
