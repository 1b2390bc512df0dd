#pragma once
// How a drawing is to be generated.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIDftGenContext : public QORBaseUnknown {
  QOR_INTERFACE(QORIDftGenContext, QORBaseUnknown, "8288ba50-7083-5f25-a8d9-78b03ab639fe", "DraftingInterfaces")
  virtual HRESULT GetOptions(QORListValQORUnicodeString& options) = 0;  // "Unfolded" among them: sheet metal is flat
};
QOR_HANDLE(QORIDftGenContext)
