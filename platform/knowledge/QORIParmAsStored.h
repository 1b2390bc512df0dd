#pragma once
// The number of a parameter in the unit of the model: millimetres, degrees, else MKS.
#include "system/component.h"

class QORIParmAsStored : public QORBaseUnknown {
  QOR_INTERFACE(QORIParmAsStored, QORBaseUnknown, "6bd55fba-635f-5d86-99d8-1d3941a20d47", "KnowledgeItf")
  virtual double Get() = 0;
  virtual HRESULT Set(double value) = 0;  // sends the value event like any write
};
QOR_HANDLE(QORIParmAsStored)
