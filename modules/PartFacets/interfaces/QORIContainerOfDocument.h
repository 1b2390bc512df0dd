#pragma once
// Containers of a part document, one reference each.
#include "system/component.h"

QOR_DECLARE(QORIContainer)

class QORIContainerOfDocument : public QORBaseUnknown {
  QOR_INTERFACE(QORIContainerOfDocument, QORBaseUnknown, "e6dd2486-b4fd-11d2-bdaf-0004ac961c60", "MecModInterfaces")
  virtual HRESULT GetProductContainer(QORIContainer*& container) = 0;
  virtual HRESULT GetSpecContainer(QORIContainer*& container) = 0;
  virtual HRESULT GetResultContainer(QORIContainer*& container) = 0;
  virtual HRESULT GetBRepContainer(QORIContainer*& container) = 0;
};
QOR_HANDLE(QORIContainerOfDocument)
