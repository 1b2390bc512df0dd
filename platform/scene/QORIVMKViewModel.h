#pragma once
// What windows of the navigator show of a document: objects that were added to the view.
#include "system/component.h"

class QORIVMKViewModel : public QORBaseUnknown {
  QOR_INTERFACE(QORIVMKViewModel, QORBaseUnknown, "6813f2a2-824f-47af-913d-dc5260851a21", "Navigator")
  virtual void AddObject(QORBaseUnknown_var object) = 0;  // its displays are told
};
QOR_HANDLE(QORIVMKViewModel)
