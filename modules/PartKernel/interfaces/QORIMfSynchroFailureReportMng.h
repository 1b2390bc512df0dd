#pragma once
// Records failed synchronisations of a part.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)
class QORUnicodeString;

class QORIMfSynchroFailureReportMng : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfSynchroFailureReportMng, QORBaseUnknown, "981e46f6-d62f-11d2-99bd-0004ac9617e5",
                "RidadudovaZavuzaz")
  virtual HRESULT AddFailure(const QORISpecObject_var& feature, const QORUnicodeString& message) = 0;
  virtual HRESULT RemoveFailure(const QORISpecObject_var& feature) = 0;
  virtual HRESULT ResetReport() = 0;
};
QOR_HANDLE(QORIMfSynchroFailureReportMng)
