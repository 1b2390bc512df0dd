#pragma once
// Failed synchronisations of a part.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)
class QORUnicodeString;

class QORIMfSynchroFailureReport : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfSynchroFailureReport, QORBaseUnknown, "a5a4c7bc-d622-11d2-99bd-0004ac9617e5", "MecModInterfaces")
  virtual HRESULT GetNumberOfFailures(int& count) = 0;
  // index from 1
  virtual HRESULT GetFailure(int index, QORISpecObject_var& feature, QORUnicodeString& message) = 0;
  virtual HRESULT IsInFailure(const QORISpecObject_var& feature, int& flag) = 0;
};
QOR_HANDLE(QORIMfSynchroFailureReport)
