#pragma once
// What a generated drawing asks of a body. All answer 0.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORBody)
class QORMathLine;

class QORIGenBodyRequest : public QORBaseUnknown {
  QOR_INTERFACE(QORIGenBodyRequest, QORBaseUnknown, "81424c5b-99a7-50c4-8010-4a4d70e4d32d", "DraftingInterfaces")
  virtual int GetBodies(int request, const QORUnicodeString& mode, QORListValQORBody_var& bodies) = 0;
  virtual int GetLines(int request, QORListPtr<QORMathLine*>& lines) = 0;  // the lines stay their features'
};
QOR_HANDLE(QORIGenBodyRequest)
