#pragma once
// The start-up of an enumerated parameter: its values in order.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIEnumere : public QORBaseUnknown {
  QOR_INTERFACE(QORIEnumere, QORBaseUnknown, "95592535-6c30-57d5-9fdd-343bd1a6bb29", "KnowledgeItf")
  virtual QORListValQORUnicodeString Values() = 0;
  virtual QORUnicodeString Default() = 0;  // the first value, unless another text was put into the start-up
};
QOR_HANDLE(QORIEnumere)
