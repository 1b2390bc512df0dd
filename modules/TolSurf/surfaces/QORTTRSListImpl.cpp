#include "TolSurf/surfaces/QORTTRSListImpl.h"

QOR_REGISTER(QORTTRSListImpl, Implementation, "TolSurf", "QORNull")
QOR_ANSWERS(QORTTRSListImpl, QORITTRSList)

static QORITTRS* ItemIn(const QORRawCollPV& items, int position) { return static_cast<QORITTRS*>(items[position]); }

QORTTRSListImpl::~QORTTRSListImpl() {
  for (int i = items.Size(); i > 0; --i)
    if (QORITTRS* item = ItemIn(items, i)) item->Release();
}

HRESULT QORTTRSListImpl::GetCount(int* count) {
  if (count) *count = items.Size();
  return S_OK;
}

HRESULT QORTTRSListImpl::GetItem(unsigned index, QORITTRS** item) {
  if (!item || index >= unsigned(items.Size())) return E_FAIL;
  *item = ItemIn(items, int(index) + 1);
  if (*item) (*item)->AddRef();
  return S_OK;
}

HRESULT QORTTRSListImpl::InsertItem(unsigned index, QORITTRS* item) {
  if (index > unsigned(items.Size())) return E_FAIL;
  items.InsertAt(int(index) + 1, item);
  if (item) item->AddRef();
  return S_OK;
}

HRESULT QORTTRSListImpl::RemoveItem(QORITTRS* item) {
  if (!items.RemoveValue(item)) return E_FAIL;
  if (item) item->Release();
  return S_OK;
}

static HRESULT CopyItems(QORITTRSList& source, QORITTRSList& target) {
  int count = 0;
  source.GetCount(&count);
  for (unsigned i = 0; i < unsigned(count); ++i) {
    QORITTRS* item = nullptr;
    if (source.GetItem(i, &item) != S_OK) return E_FAIL;
    target.InsertItem(i, item);
    if (item) item->Release();
  }
  return S_OK;
}

HRESULT QORCreateQORITTRSList(const QORITTRSList* source, QORITTRSList** list) {
  if (!list) return E_FAIL;
  *list = new QORTTRSListImpl;
  if (!source || CopyItems(const_cast<QORITTRSList&>(*source), **list) == S_OK) return S_OK;
  (*list)->Release();
  *list = nullptr;
  return E_FAIL;
}
