#pragma once
// Features that a body exports.
#include "system/component.h"

class QORIMechanicalExport : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalExport, QORBaseUnknown, "c8bf3ba2-935a-11d2-adf5-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual int ListExportableFeatures(QORListValQORBaseUnknown_var& features) = 0;
};
QOR_HANDLE(QORIMechanicalExport)
