#pragma once
// Icon of an object in tree and graph.
#include "system/component.h"

class QORUnicodeString;

class QORIIcon : public QORBaseUnknown {
  QOR_INTERFACE(QORIIcon, QORBaseUnknown, "0b4aade6-a3df-11d2-a60b-00a0c95af84c", "MechanicalCommands")
  virtual HRESULT GetIconName(QORUnicodeString& iconName) = 0;
  virtual HRESULT SetIconName(const QORUnicodeString& iconName) = 0;
};
QOR_HANDLE(QORIIcon)
