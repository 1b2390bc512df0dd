#pragma once
// Imports a selected element of another part.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)
class QORPathElement;

class QORIMechanicalImportFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalImportFactory, QORBaseUnknown, "f9e4fc16-9450-11d2-adf6-00805f9ba2f6",
                "RidadudovaZavuzaz")
  virtual QORISpecObject_var CreateAssociativeImport(QORPathElement* selection, const char* wantedInterface,
                                                     QORPathElement* active) = 0;
  virtual QORISpecObject_var CreateNonAssociativeImport(QORPathElement* selection, const char* wantedInterface,
                                                        QORPathElement* active) = 0;
};
QOR_HANDLE(QORIMechanicalImportFactory)
