#pragma once
// How an object's faces look.
#include "system/component.h"

QOR_DECLARE(QORIMeshGraphicProperties)

class QORIMeshGraphicProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIMeshGraphicProperties, QORBaseUnknown, "0e31ba93-4777-5407-aa8e-7fff47dc2055", "SysKernel")
  // Red, green and blue from 0 to 255.
  virtual void SetColor(int red, int green, int blue) = 0;
  virtual int GetColor(int& red, int& green, int& blue) = 0;
  virtual void SetOpacity(int opacity) = 0;  // 255: opaque
  virtual int GetOpacity() = 0;
  // 1: shown, and can be picked; 0: not.
  virtual void SetShowMode(int shown) = 0;
  virtual int GetShowMode() = 0;
  virtual void SetPickMode(int pickable) = 0;
  virtual int GetPickMode() = 0;
  virtual void SetValue(const QORIMeshGraphicProperties_var& other) = 0;  // all values of another object
  virtual int MigrateToVisProperties() = 0;  // from the storage of older documents; 0: nothing to do
};
QOR_HANDLE(QORIMeshGraphicProperties)
