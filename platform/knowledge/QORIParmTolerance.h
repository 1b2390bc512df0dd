#pragma once
// Tolerance of a parameter, relative to its value and in the unit of the model.
#include "system/component.h"

class QORIParmTolerance : public QORBaseUnknown {
  QOR_INTERFACE(QORIParmTolerance, QORBaseUnknown, "016de262-de88-53c1-ba7e-b4567bff591b", "KnowledgeItf")
  virtual int IsInForce() = 0;  // every number answers this interface: ask here whether it has a tolerance
  virtual double Minimum() = 0;
  virtual double Maximum() = 0;
  virtual void SetMinimum(double value) = 0;
  virtual void SetMaximum(double value) = 0;
  virtual void Remove() = 0;
};
QOR_HANDLE(QORIParmTolerance)
