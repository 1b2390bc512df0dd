#pragma once
// Every scripting collection; defaults in QORBaseCollection.
#include "scripting/QORBaseDispatch.h"

class ZALVOCollection : public virtual QORBaseDispatch {
  QOR_INTERFACE(ZALVOCollection, QORBaseDispatch, "232ca94d-506a-596d-b8a1-79e4c7b1b755", "SysKernel")
  virtual HRESULT get_Application(QORBaseDispatch*& application) = 0;
  virtual HRESULT get_Parent(QORBaseDispatch*& parent) = 0;
  virtual HRESULT GetItem(BSTR name, QORBaseDispatch*& item) = 0;
  virtual HRESULT get_Name(BSTR& name) = 0;
  virtual HRESULT get_Count(long& count) = 0;
  virtual HRESULT get__NewEnum(IEnumVARIANT*& enumerator) = 0;
};
QOR_HANDLE(ZALVOCollection)
