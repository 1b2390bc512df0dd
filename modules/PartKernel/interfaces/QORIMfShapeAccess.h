#pragma once
// The boolean operation that consumes a body.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfShapeAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfShapeAccess, QORBaseUnknown, "fdee3488-e2c6-11d3-be01-0004ac9617e5", "RidadudovaZavuzaz")
  virtual HRESULT GetShapeFeatures(QORListValQORISpecObject_var& features) = 0;
};
QOR_HANDLE(QORIMfShapeAccess)
