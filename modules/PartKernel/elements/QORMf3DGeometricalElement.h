#pragma once
// Elements in space: points, lines, planes, solids, shapes, axis systems. They remember how they were moved.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBiDimResult.h"
#include "PartKernel/interfaces/QORIMfLine.h"
#include "PartKernel/interfaces/QORIMfMonoDimResult.h"
#include "PartKernel/interfaces/QORIMfPlane.h"
#include "PartKernel/interfaces/QORIMfPoint.h"
#include "PartKernel/interfaces/QORIMfTriDimResult.h"
#include "PartKernel/interfaces/QORIMfZeroDimResult.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"

class QORMf3DGeometricalElement
    : public qor::Answers<QORMfGeometricalElement, QORI3DGeometricalElement, QORIMfTriDimResult, QORIMfBiDimResult,
                          QORIMfMonoDimResult, QORIMfZeroDimResult, QORIMfPlane, QORIMfPoint, QORIMfLine,
                          QORISlaveGeometry> {
  QOR_CLASS(QORMf3DGeometricalElement, QORMfGeometricalElement)
  int IsUpToDate(QORIDomain_var domain) override;

  void GetCharacteristicPoints(QORMathPoint& centre, QORMathPoint& low, QORMathPoint& high) override;  // of its box
  void GetCharacteristicDirections(QORMathDirection& first, QORMathDirection& second, QORMathDirection& third) override;

  // All moves since the feature was made, in one.
  void Move(const QORMathTransformation& move) override;
  int HasPositioningData() const;
  QORMathTransformation GetPositioningMatrix() const;
  void SetPositioningMatrix(const QORMathTransformation& move);  // adds this one

  // A slave is the output of another feature, its master.
  int IsSlave() const override;
  QORISpecObject_var IsSlaveTo() const override;
};
