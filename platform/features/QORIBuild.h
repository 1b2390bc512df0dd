#pragma once
// Computes a feature from its inputs, for features whose extension does not override Build.
#include "system/component.h"

class QORIBuild : public QORBaseUnknown {
  QOR_INTERFACE(QORIBuild, QORBaseUnknown, "db437e0c-03a6-5a0a-86a6-b543aa3fc754", "QORObjectSpecsModeler")
  virtual HRESULT Build() = 0;
};
QOR_HANDLE(QORIBuild)
