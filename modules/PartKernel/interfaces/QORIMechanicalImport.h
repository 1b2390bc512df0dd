#pragma once
// Import feature linked to its reference.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMechanicalImport : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalImport, QORBaseUnknown, "4cb3c36c-9359-11d2-adf5-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual QORBaseUnknown_var GetRelayFeature() = 0;
  virtual QORISpecObject_var GetProductInWork() = 0;
  virtual QORISpecObject_var GetSourceProduct() = 0;
  virtual QORISpecObject_var GetImportedFrom() = 0;
  virtual int IsImported() = 0;
  virtual int IsResultSynchronized() = 0;
  virtual void SynchronizeResult() = 0;
  virtual QORISpecObject_var GetDirectlyImportedFrom() = 0;
  virtual QORISpecObject_var GetSelectedFeatureInSourceProduct() = 0;
  virtual HRESULT BreakLink() = 0;
};
QOR_HANDLE(QORIMechanicalImport)
