#pragma once
// Type of a sketch element.
#include "knowledge/outside/sketch_codes.h"
#include "system/component.h"

class QORI2DProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DProperties, QORBaseUnknown, "1b89f6aa-e384-5326-91df-08e08fc6b277", "SketcherInterfaces")
  virtual int GetElementType() = 0;                        // bits of QOREltType
  virtual HRESULT GetConstruction(int& construction) = 0;  // 1: no part of the profile
};
QOR_HANDLE(QORI2DProperties)
