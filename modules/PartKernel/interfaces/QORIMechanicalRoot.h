#pragma once
// The root of a mechanical model. Nothing here implements or calls it: it stands for other applications, which rely
// on its identifier and on the number of its operations.
#include "system/component.h"

class QORIMechanicalRoot : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalRoot, QORBaseUnknown, "95743cfc-163c-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void Reserved1() = 0;
  virtual void Reserved2() = 0;
  virtual void Reserved3() = 0;
  virtual void Reserved4() = 0;
  virtual void Reserved5() = 0;
  virtual void Reserved6() = 0;
  virtual void Reserved7() = 0;
  virtual void Reserved8() = 0;
  virtual void Reserved9() = 0;
  virtual void Reserved10() = 0;
  virtual void Reserved11() = 0;
  virtual void Reserved12() = 0;
  virtual void Reserved13() = 0;
};
QOR_HANDLE(QORIMechanicalRoot)
