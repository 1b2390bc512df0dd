#pragma once
// A list of objects that holds a reference to each; positions count from 0 here.
#include "system/component.h"
#include "system/lists.h"

class QORIUnknownList : public QORBaseUnknown {
  QOR_INTERFACE(QORIUnknownList, QORBaseUnknown, "c1e7d0a4-92b5-4f36-8d0e-5a6b7c12f9e3", "SysKernel")
  virtual HRESULT Count(unsigned int* count) = 0;
  virtual HRESULT Item(unsigned int position, QORBaseUnknown** item) = 0;  // one reference for the caller
  virtual HRESULT Add(unsigned int position, QORBaseUnknown* item) = 0;    // before the item now at the position
};
QOR_HANDLE(QORIUnknownList)

class QORIUnknownListImpl : public qor::Answers<qor::Object, QORIUnknownList> {
  QOR_CLASS(QORIUnknownListImpl, QORBaseUnknown)
  HRESULT Count(unsigned int* count) override;
  HRESULT Item(unsigned int position, QORBaseUnknown** item) override;
  HRESULT Add(unsigned int position, QORBaseUnknown* item) override;

 private:
  QORListValQORBaseUnknown_var items;
};
