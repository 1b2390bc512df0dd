#pragma once
// The attributes of a feature by key. Position 0 is the single value, elements of lists count from 1.
#include "features/CORBAAny.h"
#include "features/QORISpecAttrKey.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORISpecObject)

class QORISpecAttrAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecAttrAccess, QORBaseUnknown, "cd7e9259-1d26-55d0-bb03-70a43aee8183", "QORObjectSpecsModeler")
  virtual QORISpecAttrKey_var GetKey(const QORUnicodeString& name) = 0;  // empty: this feature has no such attribute
  virtual QORListValQORISpecAttrKey_var ListKeys() = 0;                  // as declared, supertypes first
  // 1 for a written value, a broken external link and any list, even an empty one. A default value is not written.
  virtual int TestAttributeValue(const QORISpecAttrKey* key) = 0;

  // When there is no such attribute, or no value of that type, these answer 0, empty or null.
  virtual int GetInteger(const QORISpecAttrKey* key, int position = 0) = 0;
  virtual double GetDouble(const QORISpecAttrKey* key, int position = 0) = 0;
  virtual int GetBoolean(const QORISpecAttrKey* key, int position = 0) = 0;
  virtual QORUnicodeString GetString(const QORISpecAttrKey* key, int position = 0) = 0;
  virtual _SEQUENCE_octet GetOctets(const QORISpecAttrKey* key) = 0;
  virtual void* GetPointer(const QORISpecAttrKey* key) = 0;
  virtual QORISpecObject_var GetSpecObject(const QORISpecAttrKey* key, int position = 0) = 0;
  virtual QORBaseUnknown_var GetExternal(const QORISpecAttrKey* key, int position = 0) = 0;  // empty when broken
  virtual _SEQUENCE_octet GetExternalName(const QORISpecAttrKey* key, int position = 0) = 0;

  // Position 0 sets a single value and appends to a list; above 0 it replaces that element, one past the end appends.
  // E_FAIL: no such attribute, or one of another kind.
  virtual HRESULT SetInteger(const QORISpecAttrKey* key, int value, int position = 0) = 0;
  virtual HRESULT SetDouble(const QORISpecAttrKey* key, double value, int position = 0) = 0;
  virtual HRESULT SetBoolean(const QORISpecAttrKey* key, int value, int position = 0) = 0;
  virtual HRESULT SetString(const QORISpecAttrKey* key, const QORUnicodeString& value, int position = 0) = 0;
  virtual HRESULT SetOctets(const QORISpecAttrKey* key, const _SEQUENCE_octet& value) = 0;
  virtual HRESULT SetPointer(const QORISpecAttrKey* key, void* value) = 0;
  virtual HRESULT SetSpecObject(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position = 0) = 0;
  virtual HRESULT SetExternal(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position = 0) = 0;
  virtual void Unset(const QORISpecAttrKey* key) = 0;  // afterwards not even the default shows

  // Lists.
  virtual int Size(const QORISpecAttrKey* key) = 0;
  virtual HRESULT Append(const QORISpecAttrKey* key, const QORBaseUnknown_var& value) = 0;
  virtual HRESULT InsertAt(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position) = 0;
  virtual int Locate(const QORISpecAttrKey* key, const QORBaseUnknown_var& value) = 0;  // 0 when absent
  virtual HRESULT RemoveValue(const QORISpecAttrKey* key, const QORBaseUnknown_var& value) = 0;
  virtual HRESULT RemovePosition(const QORISpecAttrKey* key, int position) = 0;
  virtual HRESULT MoveToPosition(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position) = 0;

  // The attribute follows that of another feature: its values are read through the whole chain.
  virtual HRESULT Refer(const QORISpecAttrKey* key, const QORISpecAttrKey* otherKey,
                        const QORBaseUnknown_var& other) = 0;
  // The first attribute on that way and its owner; both empty when the attribute holds a value of its own, or none.
  virtual QORISpecAttrKey_var GetReferred(const QORISpecAttrKey* key, QORISpecObject_var& owner) = 0;
  // The last one on that way and its owner: this very attribute when it refers to none, both empty for a loop.
  virtual QORISpecAttrKey_var GetFinal(const QORISpecAttrKey* key, QORISpecObject_var& owner) = 0;

  virtual QORAttrInOut GetQuality(const QORISpecAttrKey* key) = 0;
  virtual void SetQuality(const QORISpecAttrKey* key, QORAttrInOut quality) = 0;

  // The values that answer the interface, in a new list for the caller.
  virtual QORListValQORBaseUnknown_var* ListValues(const QORISpecAttrKey* key, const char* interfaceName) = 0;
  // The features with a link to this one that answer the interface, once for each link, in a new list for the caller.
  virtual QORListValQORBaseUnknown_var* ListPointingFeatures(const char* interfaceName) = 0;
};
QOR_HANDLE(QORISpecAttrAccess)
