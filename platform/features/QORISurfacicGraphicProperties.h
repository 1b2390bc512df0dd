#pragma once
// How an object's surfaces are drawn: their mode and the number of isoparametric curves.
#include "system/component.h"

QOR_DECLARE(QORISurfacicGraphicProperties)

class QORISurfacicGraphicProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORISurfacicGraphicProperties, QORBaseUnknown, "678e4584-491e-5496-b058-cff78ceb6809", "SysKernel")
  virtual void SetVisualizationMode(int mode) = 0;
  virtual int GetVisualizationMode() = 0;
  virtual void SetIsoparsNumberInU(int number) = 0;
  virtual int GetIsoparsNumberInU() = 0;
  virtual void SetIsoparsNumberInV(int number) = 0;
  virtual int GetIsoparsNumberInV() = 0;
  virtual void SetValue(const QORISurfacicGraphicProperties_var& other) = 0;  // all values of another object
};
QOR_HANDLE(QORISurfacicGraphicProperties)
