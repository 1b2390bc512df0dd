#pragma once
// Update errors stored on a feature.
#include "system/component.h"
#include "system/text.h"

class QORMfErrUpdate;

class QORIUpdateError : public QORBaseUnknown {
  QOR_INTERFACE(QORIUpdateError, QORBaseUnknown, "b08fb75e-166a-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void SetUpdateError(QORMfErrUpdate* error) = 0;
  virtual void UnsetUpdateError() = 0;
  virtual QORMfErrUpdate* GetUpdateError() = 0;
  virtual void SetFormUpdateError(QORMfErrUpdate* error) = 0;
  virtual void UnsetFormUpdateError() = 0;
  virtual QORMfErrUpdate* GetFormUpdateError() = 0;
  virtual QORUnicodeString GetFullDiagnostic(int indent) = 0;
  virtual int TestExistingUpdateError() = 0;
  virtual void BuildErrorRep() = 0;
  virtual void UnreferenceErrorRep() = 0;
};
QOR_HANDLE(QORIUpdateError)
