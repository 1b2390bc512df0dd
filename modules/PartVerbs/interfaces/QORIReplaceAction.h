#pragma once
// Told that an element is the dialog's current row.
#include "system/component.h"

class QORIReplaceAction : public QORBaseUnknown {
  QOR_INTERFACE(QORIReplaceAction, QORBaseUnknown, "59d88896-c033-11d2-bc8d-006094eb3062", "MechanicalCommands")
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
};
QOR_HANDLE(QORIReplaceAction)
