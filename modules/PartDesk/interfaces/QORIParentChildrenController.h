#pragma once
// Builds the graph of parents and children around an object.
#include "system/component.h"

class QORPathElement;

class QORIParentChildrenController : public QORBaseUnknown {
  QOR_INTERFACE(QORIParentChildrenController, QORBaseUnknown, "45c00d6f-6efb-56b5-b76e-4db0c1301bea",
                "RidadudovaZavuzazUI")
  virtual HRESULT SetRoot(QORBaseUnknown* object) = 0;  // fails without parents and children; null clears the graph
  virtual HRESULT GetRoot(QORBaseUnknown_var& object) = 0;
  virtual HRESULT SetListInterface(const GUID& id) = 0;      // through which objects tell their parents and children
  virtual HRESULT SetNodeInterface(const GUID& id) = 0;      // only what answers it is shown
  virtual HRESULT SetDocumentCheck(int check) = 0;           // 1: objects of other documents are marked
  virtual HRESULT SetContextPath(QORPathElement* path) = 0;  // copied; of the selected object
  virtual HRESULT SetImportSources(int shown) = 0;
};
QOR_HANDLE(QORIParentChildrenController)
