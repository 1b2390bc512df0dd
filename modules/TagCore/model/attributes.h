#pragma once
// How markers read and write their attributes, by the functions that give the keys. Nothing is kept: what undo changes
// is read at once.
#include <utility>

#include "TagCore/model/QORKeySetQORVMKMarkerStUp.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecObject.h"

namespace markers {
using Keys = QORKeySetQORVMKMarkerStUp;

// One reference for the caller, null when the object does not answer.
template <class I>
I* Give(const qor::Var<I>& object) {
  if (!object) return nullptr;
  object->AddRef();
  return object;
}

inline QORBaseUnknown* Give(const QORBaseUnknown_var& object) {
  if (!object) return nullptr;
  object->AddRef();
  return object;
}

class Attributes {
 public:
  using Key = QORISpecAttrKey* (*)(QORISpecAttrAccess*);

  explicit Attributes(QORBaseUnknown* feature) : access(QORBaseUnknown_var(feature)) {}

  int ReadInteger(Key key, int otherwise) const { return access ? access->GetInteger(key(access)) : otherwise; }

  double ReadDouble(Key key, double otherwise) const { return access ? access->GetDouble(key(access)) : otherwise; }

  QORUnicodeString ReadText(Key key) const { return access ? access->GetString(key(access)) : QORUnicodeString(); }

  QORRawColldouble* ReadNumbers(Key key) const {  // a new list for the caller
    if (!access) return nullptr;
    auto* numbers = new QORRawColldouble;
    for (int i = 1, size = access->Size(key(access)); i <= size; ++i)
      numbers->Append(access->GetDouble(key(access), i));
    return numbers;
  }

  QORBaseUnknown_var ReadFeature(Key key) const {
    if (!access || !access->TestAttributeValue(key(access))) return nullptr;
    return access->GetSpecObject(key(access));
  }

  QORBaseUnknown_var ReadLink(Key key) const {
    if (!access || !access->TestAttributeValue(key(access))) return nullptr;
    return access->GetExternal(key(access));
  }

  HRESULT Write(Key key, int value) const { return access ? access->SetInteger(key(access), value) : E_FAIL; }

  HRESULT Write(Key key, double value) const { return access ? access->SetDouble(key(access), value) : E_FAIL; }

  HRESULT Write(Key key, const QORUnicodeString& value) const {
    return access ? access->SetString(key(access), value) : E_FAIL;
  }

  HRESULT Write(Key key, const QORRawColldouble& numbers) const {
    if (!access) return E_FAIL;
    for (int i = 1; i <= numbers.Size(); ++i) access->SetDouble(key(access), numbers[i], i);
    while (access->Size(key(access)) > numbers.Size())
      if (access->RemovePosition(key(access), access->Size(key(access))) != S_OK) return E_FAIL;
    return S_OK;
  }

  HRESULT WriteFeature(Key key, const QORBaseUnknown_var& target) const {  // what is no feature changes nothing
    if (!access) return E_FAIL;
    return QORISpecObject_var(target) ? access->SetSpecObject(key(access), target) : S_FALSE;
  }

  HRESULT WriteLink(Key key, const QORBaseUnknown_var& target) const {
    return access ? access->SetExternal(key(access), target) : E_FAIL;
  }

 private:
  QORISpecAttrAccess_var access;
};
}  // namespace markers
