#pragma once
// Kind, polarity, sketches, axis of a shape feature.
#include "NumKit/QORMathPlane.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORIShapeFeatureProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeFeatureProperties, QORBaseUnknown, "4f205d52-166a-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual int IsAContextualFeature() const = 0;
  virtual int IsAFreeFormFeature() const = 0;
  virtual QORUnicodeString GetPolarity() const = 0;
  virtual QORListValQORISpecObject_var GiveMeYourFavoriteSketches() const = 0;
  virtual QORListValQORISpecObject_var GiveMeYourBRepSpecifications() const = 0;
  virtual int HasAnAxis(QORBaseUnknown_var element) const = 0;
  virtual int HasAnAxis() const = 0;
  virtual QORMathPlane GetBoundingPlane(QORUnicodeString& side) const = 0;
  virtual int CanBePatterned() const = 0;
};
QOR_HANDLE(QORIShapeFeatureProperties)
