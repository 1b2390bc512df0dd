#pragma once
// Elements behind a face keyword.
#include "system/component.h"

class QORUnicodeString;

class QORISpecificElement : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecificElement, QORBaseUnknown, "c23fd32a-913f-11d3-b827-0008c73f25e8", "MecModInterfaces")
  virtual void GetElementsFromKey(const QORUnicodeString& key, QORListValQORBaseUnknown_var& elements, int& found) = 0;
};
QOR_HANDLE(QORISpecificElement)
