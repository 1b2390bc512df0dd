#pragma once
// Bodies of a part for drawings.
#include "system/component.h"

class QORUnicodeString;

class QORIPartRequest : public QORBaseUnknown {
  QOR_INTERFACE(QORIPartRequest, QORBaseUnknown, "ef04261c-12a1-11d3-b666-006094eb7e43", "MecModInterfaces")
  virtual HRESULT GetMainBody(const QORUnicodeString& mode, QORBaseUnknown_var& body) = 0;
  virtual HRESULT GetSolidBodies(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& bodies) = 0;
  virtual HRESULT GetGeometricalSets(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& sets) = 0;
  virtual HRESULT GetAllBodies(const QORUnicodeString& mode, QORListValQORBaseUnknown_var& bodies) = 0;
};
QOR_HANDLE(QORIPartRequest)
