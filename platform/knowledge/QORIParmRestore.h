#pragma once
// Connects an object to its parameters again after loading.
#include "system/component.h"

class QORIParmRestore : public QORBaseUnknown {
  QOR_INTERFACE(QORIParmRestore, QORBaseUnknown, "c845e18c-42f1-5ca5-ac7b-750e806f6cdb", "KnowledgeItf")
  virtual void Restore() = 0;
};
QOR_HANDLE(QORIParmRestore)
