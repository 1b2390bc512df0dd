#pragma once
// The project flags that were read with a container; none for a new one.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIStoredProjectFlag : public QORBaseUnknown {
  QOR_INTERFACE(QORIStoredProjectFlag, QORBaseUnknown, "d799c2a5-766a-5b5a-9635-e0e57fe0239f", "QORObjectModelerBase")
  virtual QORListValQORUnicodeString GetStoredFlags() = 0;
};
QOR_HANDLE(QORIStoredProjectFlag)
