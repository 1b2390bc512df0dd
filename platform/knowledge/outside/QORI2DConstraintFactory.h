#pragma once
// Makes the constraints of a sketch; answered by the sketch.
#include "system/component.h"

QOR_DECLARE(QORI2DConstraint)

class QORI2DConstraintFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DConstraintFactory, QORBaseUnknown, "7190243d-743f-543a-af3f-69be33b3ce7a", "SketcherInterfaces")
  // A point (two doubles, or null) tells where the element before it was picked. reference and flag: as in
  // QORI2DWFFactory.
  virtual QORI2DConstraint_var CreateConstraint(const QORBaseUnknown_var& element1, const double* point1,
                                                const QORBaseUnknown_var& element2, const double* point2,
                                                const QORBaseUnknown_var& element3, const double* point3,
                                                const QORBaseUnknown_var& direction, int type, int reference,
                                                int flag) = 0;
};
QOR_HANDLE(QORI2DConstraintFactory)
