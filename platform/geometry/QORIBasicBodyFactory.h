#pragma once
#include "system/component.h"
QOR_DECLARE(QORBody)
QOR_DECLARE(QORIBasicBodyFactory)

class QORIBasicBodyFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIBasicBodyFactory, QORBaseUnknown, "2bd9b44e-1ac2-48dd-81ce-1c643e100caa", "QORTopologicalObjects")

  // The body of the unbounded plane that carries the skin. Callers give 5, 11, the skin, 0, 1 and 0.
  virtual QORBody_var createInfinitePlane(int, int, const QORBody_var& skin, double, int, int) = 0;
};
QOR_HANDLE(QORIBasicBodyFactory)
