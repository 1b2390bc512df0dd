#pragma once
// A product in scripts.
#include "scripting/ZALVOBase.h"

class ZALVOProduct : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOProduct, ZALVOBase, "437b5038-2b4b-5290-9347-eb81db85e2d9", "QORProductStructure1")
  // The columns of a rotation, then a translation in millimetres: 12 real numbers.
  virtual HRESULT Move(const SAFEARRAY& motion) = 0;
  virtual HRESULT GetComponent(const VARIANT& index, ZALVOProduct*& component) = 0;  // by its name or position
  virtual HRESULT Update() = 0;                         // its constraints move its components
  virtual HRESULT UpdateObject(ZALVOBase* object) = 0;  // one that it shows, such as the part of a component
};
QOR_HANDLE(ZALVOProduct)
