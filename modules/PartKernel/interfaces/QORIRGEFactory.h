#pragma once
// Creates tolerancing surface elements.
#include "system/component.h"

QOR_DECLARE(QORIRGE)
class QORMathRGE;

class QORIRGEFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIRGEFactory, QORBaseUnknown, "ccbb0c10-b441-11d2-bc8d-006094eb3062", "RidadudovaZavuzaz")
  virtual HRESULT CreateRGE(QORMathRGE& math, QORIRGE_var& rge) = 0;
  // takes duplicates out of rges
  virtual HRESULT CreateRGE(QORListValQORBaseUnknown_var& rges, QORIRGE_var& rge) = 0;
  virtual HRESULT CreateRGE(QORIRGE_var& rge1, QORIRGE_var& rge2, QORIRGE_var& rge12) = 0;
  virtual HRESULT CreateRGE(QORBaseUnknown_var& geometry, QORIRGE_var& rge) = 0;
};
QOR_HANDLE(QORIRGEFactory)
