#pragma once
// Mechanical features on their way through the clipboard. Nothing here implements or calls it: it stands for other
// applications, which rely on its identifier and on the number of its operations.
#include "system/component.h"

class QORIMechanicalCutAndPastable : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalCutAndPastable, QORBaseUnknown, "6cf27690-69a7-11d2-adee-00805f9ba2f6",
                "RidadudovaZavuzaz")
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
  virtual void Reserved14() = 0;
  virtual void Reserved15() = 0;
  virtual void Reserved16() = 0;
  virtual void Reserved17() = 0;
};
QOR_HANDLE(QORIMechanicalCutAndPastable)
