#pragma once
// Keeps what went wrong while documents were opened and saved; answered by the session.
#include "system/component.h"
#include "system/lists.h"

class QORSaveLoadError;

class QORISaveLoadError : public QORBaseUnknown {
  QOR_INTERFACE(QORISaveLoadError, QORBaseUnknown, "0fe12f48-fde6-5eac-87d9-d36582bf146c", "ApplicationFrame")
  virtual QORListPtr<QORSaveLoadError*> GetErrors() = 0;  // borrowed
  virtual void AddError(QORSaveLoadError*) = 0;           // takes the error over
};
QOR_HANDLE(QORISaveLoadError)
