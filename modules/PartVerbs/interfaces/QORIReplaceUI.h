#pragma once
// Finds the replacement in a picked path.
#include "system/component.h"

class QORPathElement;
class QORUnicodeString;

class QORIReplaceUI : public QORBaseUnknown {
  QOR_INTERFACE(QORIReplaceUI, QORBaseUnknown, "ff4ee5be-a3d1-11d2-a60b-00a0c95af84c", "MechanicalCommands")
  virtual HRESULT FindReplacingElement(const QORUnicodeString& attributeName, const QORPathElement* pickedPath,
                                       QORBaseUnknown* element, QORBaseUnknown*& found) = 0;
};
QOR_HANDLE(QORIReplaceUI)
