#pragma once
// Lets the replacing object take part in a replacement.
#include "system/component.h"

class QORCommand;

class QORIOnReplace : public QORBaseUnknown {
  QOR_INTERFACE(QORIOnReplace, QORBaseUnknown, "3adf5206-e678-11d2-b0f8-006094eb3062", "MechanicalCommands")
  virtual HRESULT OnReplace(QORBaseUnknown* element, QORCommand* command, QORCommand** subCommand, int flag) = 0;
  virtual HRESULT EndReplace() = 0;
};
QOR_HANDLE(QORIOnReplace)
