#pragma once
// Base of the scripting objects of documents.
#include "scripting/QORBaseObject.h"
#include "scripting/ZALVODocument.h"

class QORDocument;

class QORIADocumentImpl : public qor::Answers<QORBaseObject, ZALVODocument> {
  QOR_CLASS(QORIADocumentImpl, QORBaseObject)
  HRESULT get_Name(BSTR& name) override;
  HRESULT get_FullName(BSTR& name) override;
  HRESULT get_Path(BSTR& path) override;
  HRESULT get_ReadOnly(unsigned char& flag) override;
  HRESULT get_Saved(unsigned char& flag) override;
  HRESULT get_SeeHiddenElements(unsigned char& flag) override;
  HRESULT put_SeeHiddenElements(unsigned char flag) override;
  HRESULT get_Cameras(QORBaseDispatch*& cameras) override;  // E_FAIL
  HRESULT get_Selection(QORBaseDispatch*& selection) override;
  HRESULT CreateReferenceFromName(BSTR name, ZALVOReference*& reference) override;
  HRESULT NewWindow(QORBaseDispatch*& window) override;
  HRESULT Activate() override;
  HRESULT Save() override;
  HRESULT SaveAs(BSTR fileName) override;
  HRESULT ExportData(BSTR fileName, BSTR format) override;
  HRESULT Close() override;
  HRESULT GetWorkbench(BSTR name, QORBaseDispatch*& workbench) override;

 protected:
  QORDocument* GetDocument() const;

 private:
  bool hiddenSeen = false;
};
