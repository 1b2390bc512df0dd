#pragma once
// All hyperlinks of a document; answered by documents of products.
#include "TagLink/interfaces/QORIVMKURLLink.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

class QORIVMKURLPersistent : public QORBaseUnknown {
  QOR_INTERFACE(QORIVMKURLPersistent, QORBaseUnknown, "8794e4df-8973-0000-0280-020cc3000000", "Marker")
  virtual QORISpecObject_var AddUrl(QORBaseUnknown_var element) = 0;
  virtual QORIVMKURLLink_var GetUrl(QORILinkableObject_var element) = 0;  // made when there is none
  virtual int HasUrl(QORILinkableObject_var element) = 0;
  virtual void RemoveUrl(QORBaseUnknown_var hyperlink) = 0;
  virtual QORIContainer_var GetUrlContainer() = 0;
  virtual int GetUrlLinkSize(QORILinkableObject_var element) = 0;  // the number of its addresses
};
QOR_HANDLE(QORIVMKURLPersistent)
