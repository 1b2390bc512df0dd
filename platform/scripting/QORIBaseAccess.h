#pragma once
// Gives the scripting object that stands for a feature; asked before ZALVOBase.
#include "system/component.h"

class ZALVOBase;

class QORIBaseAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIBaseAccess, QORBaseUnknown, "2a5b1a64-aaa6-5237-b63a-c42556594a51", "SysKernel")
  virtual HRESULT GetZALVOBase(ZALVOBase*& object) = 0;
};
QOR_HANDLE(QORIBaseAccess)
