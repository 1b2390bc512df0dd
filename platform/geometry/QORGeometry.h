#pragma once
// Base of all points, curves, surfaces, bodies and cells.
#include "geometry/QORIZRKObject.h"
class QORMathBox;
QOR_DECLARE(QORGeometry)

class QORGeometry : public virtual QORIZRKObject {
  QOR_INTERFACE(QORGeometry, QORIZRKObject, "ac4d31d7-2f41-414a-b652-daf5c12b15e7", "QORGeometricObjects")

  virtual QORMathBox box();                        // without any tolerance; empty when unknown
  virtual QORListValQORGeometry_var geometries();  // all geometries that a body stands on, none for other objects
};
QOR_HANDLE(QORGeometry)
