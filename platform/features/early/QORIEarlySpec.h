#pragma once
// The attributes of an early feature, one at a time: select one, then read and write its places, which count from 1.
#include "features/QORISpecObject.h"

class QORIEarlySpec : public QORBaseUnknown {
  QOR_INTERFACE(QORIEarlySpec, QORBaseUnknown, "6e0ebb3c-083c-4c55-aaaf-c339f337f5db", "QORObjectSpecsModeler")
  virtual HRESULT SelectAttribute(const QORUnicodeString& name) = 0;  // E_FAIL: the feature has no such attribute

  virtual int GetInteger(int position) = 0;
  virtual HRESULT SetInteger(int value, int position) = 0;
  // A feature that the attribute refers to, or a component that it owns. Places up to the written one may stay empty.
  virtual QORISpecObject_var GetSpecObject(int position) = 0;
  virtual HRESULT SetSpecObject(const QORISpecObject_var& feature, int position) = 0;
  virtual void ListSpecObjects(const char* interfaceName,
                               QORListValQORBaseUnknown_var& features) = 0;  // no empty places
  virtual HRESULT RemoveSpecObject(const QORISpecObject_var& feature) = 0;
};
QOR_HANDLE(QORIEarlySpec)
