#pragma once
// One of the six planes around a prism or a revolution, as a feature. It is worked out each time somebody asks: above
// and below from the faces that end the shape, the sides from the profile that it was drawn with.
#include "NumKit/QORMathPlane.h"
#include "PartKernel/elements/QORMfGeom.h"
#include "PartKernel/interfaces/QORIMfBoundingPlane.h"
#include "geometry/QORPlane.h"
#include "products/QORIMove.h"

QOR_DECLARE(QORISketch)

class QORMfBoundingPlane : public qor::Answers<QORMfGeom, QORIMfBoundingPlane, QORPlane, QORIMove> {
  QOR_CLASS(QORMfBoundingPlane, QORMfGeom)
  QORISpecObject_var GetSupport() override;
  QORUnicodeString GetSide() override;
  int Init(const QORBaseUnknown_var& support, const QORUnicodeString& side) override;

  QORMathPlane GetMathPlane() override;
  using QORPlane::GetMathPlane;
  int genericOperation(int position) override;

  void Move(const QORMathTransformation&) override;  // refused: it lies where its support does

  QORListValQORBaseUnknown_var GetMovable() override { return {GetSupport()}; }

 private:
  QORMathPlane ComputePrismPlane(const QORISpecObject_var& support, const QORUnicodeString& side);
  QORMathPlane ComputeRevolPlane(const QORISpecObject_var& support, const QORUnicodeString& side);
};
