#pragma once
// An ordered list of tolerancing surfaces. It holds one reference on each.
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartFacets/interfaces/QORITTRSList.h"
#include "system/lists.h"

class QORTTRSListImpl : public qor::Answers<qor::Object, QORITTRSList> {
  QOR_CLASS(QORTTRSListImpl, QORBaseUnknown)
  ~QORTTRSListImpl() override;
  HRESULT GetCount(int* count) override;
  HRESULT GetItem(unsigned index, QORITTRS** item) override;
  HRESULT InsertItem(unsigned index, QORITTRS* item) override;
  HRESULT RemoveItem(QORITTRS* item) override;

 private:
  QORRawCollPV items;  // QORITTRS pointers
};

// A new list, with the content of the source if there is one.
extern "C" HRESULT QORCreateQORITTRSList(const QORITTRSList* source, QORITTRSList** list);
