#pragma once
// Answered by errors whose message alone does not say enough: what failed, and why.
#include "system/component.h"
#include "system/text.h"

class QORIErrorDetails : public QORBaseUnknown {
  QOR_INTERFACE(QORIErrorDetails, QORBaseUnknown, "63a4c5f7-8f0e-4a0b-9d2e-5c1f7a9be214", "SysKernel")
  virtual QORUnicodeString GetDetails() = 0;  // lines for the user, empty when nothing more is known
};
QOR_HANDLE(QORIErrorDetails)
