#pragma once
// Turns the picked object into the replacing one.
#include "system/component.h"

class QORPathElement;
class QORUnicodeString;

class QORIReplaceSelect : public QORBaseUnknown {
  QOR_INTERFACE(QORIReplaceSelect, QORBaseUnknown, "f7da8d54-1d6d-11d3-b101-006094eb3062", "MechanicalCommands")
  virtual HRESULT GetReplacingElement(const QORUnicodeString& attributeName, QORBaseUnknown* element,
                                      QORBaseUnknown* picked, QORPathElement* pickedPath, QORPathElement* elementPath,
                                      QORBaseUnknown*& replacing) = 0;
};
QOR_HANDLE(QORIReplaceSelect)
