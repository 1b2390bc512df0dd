#pragma once
// Tells whether an element may carry a constraint.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"

class QORICstElement : public QORBaseUnknown {
  QOR_INTERFACE(QORICstElement, QORBaseUnknown, "896469f2-5415-0000-0280-020b87000000", "RidadudovaZavuzaz")
  virtual QORCstElemValidity ValidElement(const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3) = 0;
  virtual QORCstElemValidity ValidElement(const QORBaseUnknown_var& element2) = 0;
  virtual QORCstElemValidity ValidElement() = 0;
};
QOR_HANDLE(QORICstElement)
