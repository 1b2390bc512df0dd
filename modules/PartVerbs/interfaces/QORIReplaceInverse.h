#pragma once
// An element tells who points at it.
#include "system/component.h"
#include "system/lists.h"

class QORIReplaceInverse : public QORBaseUnknown {
  QOR_INTERFACE(QORIReplaceInverse, QORBaseUnknown, "6ec64434-03f6-11d4-b11d-006094eb3062", "MechanicalCommands")
  virtual HRESULT GetPointingElements(QORListValQORUnicodeString& attributeNames,
                                      QORListValQORBaseUnknown_var& elements) = 0;
};
QOR_HANDLE(QORIReplaceInverse)
