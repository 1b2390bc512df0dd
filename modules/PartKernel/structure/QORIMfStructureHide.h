#pragma once
// Which attributes of a feature refer to others without making them parents or children. Either answer of 1 hides one.
#include "system/component.h"

QOR_DECLARE(QORISpecAttrKey)

class QORIMfStructureHide : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfStructureHide, QORBaseUnknown, "7a547864-cce0-11d2-99b0-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int IsNotExposed(const QORISpecAttrKey_var& key) = 0;
  virtual int IsHidden(const QORISpecAttrKey_var& key) = 0;
};
QOR_HANDLE(QORIMfStructureHide)
