#pragma once
// Makes the geometry of a sketch; answered by the sketch.
#include "system/component.h"

QOR_DECLARE(QORI2DConstraint)

class QORMathPoint2D;

class QORI2DWFFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DWFFactory, QORBaseUnknown, "9e79f28d-092f-5bbd-8dfe-ae51162a2c86", "SketcherInterfaces")
  virtual QORBaseUnknown_var CreatePoint(const QORMathPoint2D& point) = 0;
  virtual QORBaseUnknown_var CreateLine(const QORMathPoint2D& start, const QORMathPoint2D& end) = 0;
  virtual QORBaseUnknown_var CreateCircle(const QORMathPoint2D& center, double radius) = 0;
  // From one angle to the other, in radians and counterclockwise.
  virtual QORBaseUnknown_var CreateArc(const QORMathPoint2D& center, double radius, double from, double to) = 0;
  virtual QORBaseUnknown_var ImportGeometry(const QORBaseUnknown_var& geometry) = 0;  // empty: it yields nothing here

  // Elements may be empty from the end. reference: 1 measures, 0 drives. flag: 1 solves the sketch.
  virtual QORI2DConstraint_var CreateConstraint(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                                const QORBaseUnknown_var& element3, int type, int reference,
                                                int flag) = 0;
};
QOR_HANDLE(QORI2DWFFactory)
