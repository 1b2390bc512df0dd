#pragma once
// An input that a part takes from elsewhere in the assembly, by a connector.
#include "system/component.h"

QOR_DECLARE(QORIConnector)

class QORIPrdContextInput : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrdContextInput, QORBaseUnknown, "edf79184-5885-57c5-b8ac-3d357f7e09af", "QORProductStructure1")
  virtual HRESULT GetConnector(QORIConnector_var& connector) = 0;  // E_FAIL: there is none
  virtual int LinkTo(const QORIConnector_var& connector) = 0;      // negative: refused
};
QOR_HANDLE(QORIPrdContextInput)
