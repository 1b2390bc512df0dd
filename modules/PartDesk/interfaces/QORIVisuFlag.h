#pragma once
// Asks the display of an element for a new representation.
#include "system/component.h"

class QORIVisuFlag : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuFlag, QORBaseUnknown, "b0d4fa87-8876-5ad2-82f2-957041d19085", "RidadudovaZavuzazUI")
  virtual void SetFlag(int* rebuild) = 0;  // 1: the next time that it is asked for its representation
  virtual int GetFlag() = 0;
};
QOR_HANDLE(QORIVisuFlag)
