#pragma once
// Texts that tell by which level of the software a container was saved. The lists belong to the caller.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIProjectFlag : public QORBaseUnknown {
  QOR_INTERFACE(QORIProjectFlag, QORBaseUnknown, "452baa33-f897-51c7-af5d-dbf24e54724a", "QORObjectModelerBase")
  virtual QORListValQORUnicodeString* GetFlagOnWriteEvent() = 0;
  virtual QORListValQORUnicodeString* GetFlagOnReadEvent() = 0;
};
QOR_HANDLE(QORIProjectFlag)
