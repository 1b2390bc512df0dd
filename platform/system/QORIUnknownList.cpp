#include "system/QORIUnknownList.h"

QOR_REGISTER(QORIUnknownListImpl, Implementation, "SysKernel")
QOR_ANSWERS(QORIUnknownListImpl, QORIUnknownList)

HRESULT QORIUnknownListImpl::Count(unsigned int* count) {
  *count = items.Size();
  return S_OK;
}

HRESULT QORIUnknownListImpl::Item(unsigned int position, QORBaseUnknown** item) {
  *item = nullptr;
  if (position >= unsigned(items.Size())) return E_INVALIDARG;
  *item = items[position + 1];
  if (*item) (*item)->AddRef();
  return S_OK;
}

HRESULT QORIUnknownListImpl::Add(unsigned int position, QORBaseUnknown* item) {
  if (position > unsigned(items.Size())) return E_INVALIDARG;
  items.InsertAt(position + 1, item);
  return S_OK;
}
