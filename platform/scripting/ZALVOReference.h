#pragma once
// A reference to a feature, face, edge or vertex.
#include "scripting/QORBaseDispatch.h"

class ZALVOReference : public virtual QORBaseDispatch {
  QOR_INTERFACE(ZALVOReference, QORBaseDispatch, "028e8d7b-8c6a-54da-8446-2a63df6038dc", "SysKernel")
  virtual HRESULT get_DisplayName(BSTR& name) = 0;
  virtual HRESULT ComposeWith(ZALVOReference* other, ZALVOReference*& composed) = 0;
};
QOR_HANDLE(ZALVOReference)
