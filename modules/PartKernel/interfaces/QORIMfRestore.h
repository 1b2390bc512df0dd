#pragma once
// Restores delegated interfaces after load or undo.
#include "system/component.h"

class QORIMfRestore : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfRestore, QORBaseUnknown, "87500a4f-c85e-0000-0280-020cd6000000", "RidadudovaZavuzaz")
  virtual int RestoreDelegatedInterfaces() = 0;
};
QOR_HANDLE(QORIMfRestore)
