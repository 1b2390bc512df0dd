#pragma once
// Documents in scripts.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOReference)

class ZALVODocument : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVODocument, ZALVOBase, "46f49b22-d387-5da5-903c-d14b871e9603", "SysKernel")
  virtual HRESULT get_FullName(BSTR& name) = 0;
  virtual HRESULT get_Path(BSTR& path) = 0;
  virtual HRESULT get_ReadOnly(unsigned char& flag) = 0;
  virtual HRESULT get_Saved(unsigned char& flag) = 0;
  virtual HRESULT get_SeeHiddenElements(unsigned char& flag) = 0;
  virtual HRESULT put_SeeHiddenElements(unsigned char flag) = 0;
  virtual HRESULT get_Cameras(QORBaseDispatch*& cameras) = 0;
  virtual HRESULT get_Selection(QORBaseDispatch*& selection) = 0;
  virtual HRESULT CreateReferenceFromName(BSTR name, ZALVOReference*& reference) = 0;
  virtual HRESULT NewWindow(QORBaseDispatch*& window) = 0;
  virtual HRESULT Activate() = 0;
  virtual HRESULT Save() = 0;
  virtual HRESULT SaveAs(BSTR fileName) = 0;
  virtual HRESULT ExportData(BSTR fileName, BSTR format) = 0;
  virtual HRESULT Close() = 0;
  virtual HRESULT GetWorkbench(BSTR name, QORBaseDispatch*& workbench) = 0;
};
QOR_HANDLE(ZALVODocument)
