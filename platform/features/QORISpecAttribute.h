#pragma once
// One attribute of one feature. Position 0 is the single value, elements of lists count from 1.
#include "features/CORBAAny.h"
#include "features/QORIDomain.h"
#include "features/feature_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)

class QORISpecAttribute : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecAttribute, QORBaseUnknown, "2091e3bb-40d5-5058-bb94-8125b7d989d9", "QORObjectSpecsModeler")
  virtual QORUnicodeString GetName() const = 0;
  virtual QORISpecObject_var GetOwner() const = 0;
  virtual TCKind GetType() const = 0;
  virtual TCKind GetElementType() const = 0;
  virtual QORAttrInOut GetQuality() const = 0;
  virtual void SetQuality(QORAttrInOut quality) = 0;

  // On a start-up, a value is the default of its instances.
  virtual int TestValue() = 0;
  virtual void ClearValue() = 0;
  virtual int GetInteger(int position = 0) = 0;
  virtual double GetDouble(int position = 0) = 0;
  virtual int GetBoolean(int position = 0) = 0;
  virtual QORUnicodeString GetString(int position = 0) = 0;
  virtual _SEQUENCE_octet GetOctets() = 0;
  virtual void* GetPointer() = 0;
  virtual QORISpecObject_var GetSpecObject(int position = 0) = 0;
  virtual HRESULT SetInteger(int value, int position = 0) = 0;
  virtual HRESULT SetDouble(double value, int position = 0) = 0;
  virtual HRESULT SetBoolean(int value, int position = 0) = 0;
  virtual HRESULT SetString(const QORUnicodeString& value, int position = 0) = 0;
  virtual HRESULT SetOctets(const _SEQUENCE_octet& value) = 0;
  virtual HRESULT SetPointer(void* value) = 0;
  virtual HRESULT SetSpecObject(const QORBaseUnknown_var& value, int position = 0) = 0;
  virtual int Size() = 0;
  virtual void SetSetting(int value) = 0;  // kept with the declaration, without effect

  // The attribute follows another one; GetReferred answers that one, empty for a value of its own.
  virtual HRESULT Refer(const QORISpecAttribute_var& other) = 0;
  virtual QORISpecAttribute_var GetReferred() = 0;
  // The attributes that follow this one, whose owners answer the interface and whose name is equal unless empty.
  virtual QORListValQORISpecAttribute_var* InverseAttrLink(const char* interfaceName, const QORUnicodeString& name) = 0;

  // Of the feature that computes the value; an empty domain will do.
  virtual int IsUpToDate(QORIDomain_var domain) = 0;
  virtual int Update(QORIDomain_var domain) = 0;
};
QOR_HANDLE(QORISpecAttribute)
