#pragma once
// How an object's points look.
#include "system/component.h"

QOR_DECLARE(QORIPointGraphicProperties)

class QORIPointGraphicProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIPointGraphicProperties, QORBaseUnknown, "e2431a7e-171e-59a5-8052-383b65d7011e", "SysKernel")
  // Red, green and blue from 0 to 255.
  virtual void SetColor(int red, int green, int blue) = 0;
  virtual int GetColor(int& red, int& green, int& blue) = 0;
  virtual void SetPointType(int type) = 0;
  virtual int GetPointType() = 0;
  // 1: shown, and can be picked; 0: not.
  virtual void SetShowMode(int shown) = 0;
  virtual int GetShowMode() = 0;
  virtual void SetPickMode(int pickable) = 0;
  virtual int GetPickMode() = 0;
  virtual void SetValue(const QORIPointGraphicProperties_var& other) = 0;  // all values of another object
  virtual int MigrateToVisProperties() = 0;  // from the storage of older documents; 0: nothing to do
};
QOR_HANDLE(QORIPointGraphicProperties)
