#pragma once
// Results of one body.
#include "system/component.h"

class QORUnicodeString;

class QORIBodyRequest : public QORBaseUnknown {
  QOR_INTERFACE(QORIBodyRequest, QORBaseUnknown, "ebf15e18-12a1-11d3-b666-006094eb7e43", "MecModInterfaces")
  virtual HRESULT GetResults(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& results) = 0;
};
QOR_HANDLE(QORIBodyRequest)
