#pragma once
// List of tolerancing surfaces, counted from 0.
#include "system/component.h"

QOR_DECLARE(QORITTRS)

class QORITTRSList : public QORBaseUnknown {
  QOR_INTERFACE(QORITTRSList, QORBaseUnknown, "04d75d80-6054-11d3-a932-006094b99c4b", "MecModInterfaces")
  virtual HRESULT GetCount(int* count) = 0;
  virtual HRESULT GetItem(unsigned index, QORITTRS** item) = 0;
  virtual HRESULT InsertItem(unsigned index, QORITTRS* item) = 0;
  virtual HRESULT RemoveItem(QORITTRS* item) = 0;
};
QOR_HANDLE(QORITTRSList)
