#pragma once
// Turns a selection into a B-Rep feature.
#include "system/component.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORISpecObject)

class QORIFeaturize : public QORBaseUnknown {
  QOR_INTERFACE(QORIFeaturize, QORBaseUnknown, "21a92858-1666-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORISpecObject_var FeaturizeF(const QORIContainer_var& container, const QORIContainer_var& option) = 0;
  virtual QORISpecObject_var FeaturizeF(unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeF() = 0;

  virtual QORISpecObject_var FeaturizeR(const QORIContainer_var& container, const QORISpecObject_var& support,
                                        const QORIContainer_var& option) = 0;
  virtual QORISpecObject_var FeaturizeR(const QORIContainer_var& container) = 0;
  virtual QORISpecObject_var FeaturizeR(const QORISpecObject_var& support, unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeR(const QORISpecObject_var& support) = 0;
  virtual QORISpecObject_var FeaturizeR(unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeR() = 0;

  virtual QORISpecObject_var FeaturizeBorder(const QORIContainer_var& container, const QORISpecObject_var& support) = 0;
  virtual QORISpecObject_var FeaturizeBorder(const QORIContainer_var& container) = 0;
  virtual QORISpecObject_var FeaturizeBorder(const QORISpecObject_var& support, unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeBorder(const QORISpecObject_var& support) = 0;
  virtual QORISpecObject_var FeaturizeBorder(unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeBorder() = 0;

  virtual QORISpecObject_var FeaturizeWire(const QORIContainer_var& container, const QORISpecObject_var& support) = 0;
  virtual QORISpecObject_var FeaturizeWire(const QORIContainer_var& container) = 0;
  virtual QORISpecObject_var FeaturizeWire(const QORISpecObject_var& support, unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeWire(const QORISpecObject_var& support) = 0;
  virtual QORISpecObject_var FeaturizeWire(unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeWire() = 0;

  virtual QORISpecObject_var FeaturizeIntersection(const QORISpecObject_var& support, unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeIntersection(const QORISpecObject_var& support) = 0;
  virtual QORISpecObject_var FeaturizeIntersection(unsigned long flags) = 0;
  virtual QORISpecObject_var FeaturizeIntersection() = 0;
};
QOR_HANDLE(QORIFeaturize)
