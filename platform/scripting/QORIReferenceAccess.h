#pragma once
// Makes the references of a part's container.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(ZALVOReference)

class QORIReferenceAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIReferenceAccess, QORBaseUnknown, "70513db5-0ca4-53a8-b4df-c6f894eed576", "SysKernel")
  virtual ZALVOReference_var GetReferenceFromObject(const QORBaseUnknown_var& object) = 0;
  virtual ZALVOReference_var CreateSpecReferenceFromName(const QORUnicodeString& name) = 0;
  virtual ZALVOReference_var CreateReferenceFromName(const QORUnicodeString& name) = 0;
};
QOR_HANDLE(QORIReferenceAccess)
