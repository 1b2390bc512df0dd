#pragma once
// Creates associated tolerancing surfaces.
#include "system/component.h"

QOR_DECLARE(QORITTRS)

class QORITTRSFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORITTRSFactory, QORBaseUnknown, "1397824c-c5bf-11d2-bdb6-0004ac961c60", "RidadudovaZavuzaz")
  // takes duplicates out of components
  virtual HRESULT CreateTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) = 0;
  // takes duplicates out of components
  virtual HRESULT CreateLightTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs, int* existed) = 0;
};
QOR_HANDLE(QORITTRSFactory)
