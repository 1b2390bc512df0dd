#pragma once
// Makes objects of links that hold only a name. Each type of link has its locator, an extension of that type.
#include "system/component.h"
#include "system/text.h"

class _SEQUENCE_octet;

class QORILocate : public QORBaseUnknown {
  QOR_INTERFACE(QORILocate, QORBaseUnknown, "8f8f475e-d68f-49e4-a919-709586904ac5", "QORObjectModelerBase")
  virtual QORUnicodeString Description() = 0;
  // The object as that interface, one reference for the caller; null when the name is none of this type.
  virtual QORBaseUnknown* Seek(const _SEQUENCE_octet& name, const _SEQUENCE_octet& type, const _SEQUENCE_octet& hint,
                               const _SEQUENCE_octet& relative, const QORBaseUnknown_var& holder,
                               const GUID& interfaceId) = 0;
  virtual _SEQUENCE_octet GetAdditionalInformations() = 0;
  // Whether two names mean the same object. E_FAIL when they don't.
  virtual HRESULT IsSameObject(const _SEQUENCE_octet& name, const _SEQUENCE_octet& type, const _SEQUENCE_octet& hint,
                               const _SEQUENCE_octet& otherName, const _SEQUENCE_octet& otherType,
                               const _SEQUENCE_octet& otherHint, const QORBaseUnknown_var& holder, int& same) = 0;
};
QOR_HANDLE(QORILocate)
