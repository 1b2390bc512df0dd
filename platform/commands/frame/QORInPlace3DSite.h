#pragma once
// Where an object stands that is edited in place.
#include "system/component.h"

class QORMathTransformation;

class QORInPlace3DSite : public QORBaseUnknown {
  QOR_INTERFACE(QORInPlace3DSite, QORBaseUnknown, "9f0f8e4e-b94b-565b-b32b-ad6f6ec8df78", "ApplicationFrame")
  virtual HRESULT GetTransformation(QORMathTransformation& position) = 0;
};
QOR_HANDLE(QORInPlace3DSite)
