#pragma once
// Every scripting object; defaults in QORBaseObject.
#include "scripting/QORBaseDispatch.h"

class ZALVOBase : public virtual QORBaseDispatch {
  QOR_INTERFACE(ZALVOBase, QORBaseDispatch, "5fc2a176-8725-51e1-8a91-7b72227d739c", "SysKernel")
  virtual HRESULT get_Application(QORBaseDispatch*& application) = 0;
  virtual HRESULT get_Parent(QORBaseDispatch*& parent) = 0;
  virtual HRESULT get_Name(BSTR& name) = 0;
  virtual HRESULT put_Name(BSTR name) = 0;
  virtual HRESULT GetItem(BSTR name, QORBaseDispatch*& item) = 0;
};
QOR_HANDLE(ZALVOBase)
