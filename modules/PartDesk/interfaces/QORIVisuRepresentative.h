#pragma once
// What shows a geometrical element: for one that became part of a solid, the shape and the body that are drawn.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIVisuRepresentative : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuRepresentative, QORBaseUnknown, "001922cc-2876-5f02-86ef-da56c43389ba", "RidadudovaZavuzazUI")
  virtual HRESULT GetRepresentative(QORISpecObject_var& feature, QORBaseUnknown_var& body) = 0;  // both may stay empty
};
QOR_HANDLE(QORIVisuRepresentative)
