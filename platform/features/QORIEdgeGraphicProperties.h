#pragma once
// How an object's edges look.
#include "system/component.h"

QOR_DECLARE(QORIEdgeGraphicProperties)

class QORIEdgeGraphicProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIEdgeGraphicProperties, QORBaseUnknown, "4bd94956-2b43-5135-a809-2afd4dfefe90", "SysKernel")
  // Red, green and blue from 0 to 255.
  virtual void SetColor(int red, int green, int blue) = 0;
  virtual int GetColor(int& red, int& green, int& blue) = 0;
  virtual void SetThickness(int thickness) = 0;  // below 16
  virtual int GetThickness() = 0;
  virtual void SetLineType(int type) = 0;  // below 64; 1: solid
  virtual int GetLineType() = 0;
  // 1: shown, and can be picked; 0: not.
  virtual void SetShowMode(int shown) = 0;
  virtual int GetShowMode() = 0;
  virtual void SetPickMode(int pickable) = 0;
  virtual int GetPickMode() = 0;
  virtual void SetValue(const QORIEdgeGraphicProperties_var& other) = 0;  // all values of another object
  virtual int MigrateToVisProperties() = 0;  // from the storage of older documents; 0: nothing to do
};
QOR_HANDLE(QORIEdgeGraphicProperties)
