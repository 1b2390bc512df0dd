#pragma once
// Prepares a document or a container for work, after its creation or its loading.
#include "features/QORISpecObject.h"  // with qor::Take for what GetRootContainer gives

class QORInit : public QORBaseUnknown {
  QOR_INTERFACE(QORInit, QORBaseUnknown, "b0f993d5-7efa-54fa-a5f5-caf71f1bcf9d", "QORObjectModelerBase")
  virtual void Init(int flag) = 0;
  // One reference for the caller; null when there is none or it lacks the interface.
  virtual QORBaseUnknown* GetRootContainer(const char* interfaceName) = 0;
};
QOR_HANDLE(QORInit)
