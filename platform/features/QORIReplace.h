#pragma once
// Swaps one element that a feature uses for another.
#include "system/component.h"
#include "system/text.h"

class QORIReplace : public QORBaseUnknown {
  QOR_INTERFACE(QORIReplace, QORBaseUnknown, "940178bc-54c4-57c8-9058-d5bc62c9c540", "QORObjectSpecsModeler")
  virtual HRESULT IsElementValidForReplace(const QORUnicodeString& attribute, const QORBaseUnknown_var& newElement,
                                           QORUnicodeString& message, int& valid,
                                           const QORBaseUnknown_var& oldElement) = 0;
  virtual HRESULT Replace(const QORUnicodeString& attribute, const QORBaseUnknown_var& newElement,
                          const QORBaseUnknown_var& oldElement) = 0;
};
QOR_HANDLE(QORIReplace)
