#pragma once
// Copy and paste rules of a feature.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORISpecObject)
class QORPathElement;

class QORIMechanicalCCP : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalCCP, QORBaseUnknown, "99c60072-1666-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListValQORISpecObject_var GiveMeYourFavoriteSpecifications() const = 0;
  virtual int IsElementValidForPaste(QORPathElement* path) const = 0;
  virtual QORMathPoint GetAnchorPoint() const = 0;
  virtual QORMathDirection GetReferenceNormal() const = 0;
  virtual int CanBeDeleted(QORListValQORISpecObject_var deleted) const = 0;
  virtual int CanBeCopied() const = 0;
};
QOR_HANDLE(QORIMechanicalCCP)
