#pragma once
// Keeps the command headers of an editor in step with a part.
#include "system/component.h"

QOR_DECLARE(QORIPrtPart)
class QORMMUIModelHeader;

class QORIMMUICmdHeaderManager : public QORBaseUnknown {
  QOR_INTERFACE(QORIMMUICmdHeaderManager, QORBaseUnknown, "adbc3d6f-79da-5fba-b520-7e7c1521b84a", "RidadudovaZavuzazUI")
  virtual int SetPart(QORIPrtPart_var part) = 0;  // follows this one from now on
  virtual int Register(QORMMUIModelHeader* header) = 0;
  virtual int Unregister(QORMMUIModelHeader* header) = 0;
};
QOR_HANDLE(QORIMMUICmdHeaderManager)
