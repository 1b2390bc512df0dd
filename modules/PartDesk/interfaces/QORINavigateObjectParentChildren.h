#pragma once
// An object in the graph of parents and children. Its children and parents are other objects of the graph.
#include "tree/QORINavigateObject.h"

using QORListPtrQORBaseUnknown = QORListPtr<QORBaseUnknown*>;

class QORINavigateObjectParentChildren : public virtual QORINavigateObject {
  QOR_INTERFACE(QORINavigateObjectParentChildren, QORINavigateObject, "ac564511-df53-51bf-a200-5d65f6f30194",
                "RidadudovaZavuzazUI")
  virtual int AddChild(const QORBaseUnknown_var& node) = 0;  // at most once
  virtual int RemoveChild(const QORBaseUnknown_var& node) = 0;

  // The lists belong to the object; null when never set.
  virtual void SetChildrenList(const QORListPtrQORBaseUnknown& children) = 0;
  virtual QORListPtrQORBaseUnknown* GetChildrenList() = 0;
  virtual void SetParentsList(const QORListPtrQORBaseUnknown& parents) = 0;
  virtual QORListPtrQORBaseUnknown* GetParentsList() = 0;

  virtual int GetChildrenState() = 0;
  virtual int GetParentsState() = 0;
  virtual void SetChildrenState(int state) = 0;
  virtual void SetParentsState(int state) = 0;

  virtual QORBaseUnknown* GetObject() = 0;  // borrowed
  virtual void GetNodeIcon(QORUnicodeString& icon) = 0;
  virtual void GetNodeMask(QORUnicodeString& mask) = 0;
  virtual void SetOtherDocument(int other) = 0;  // 1: it lies in another document than the root
  virtual int IsOtherDocument() = 0;
  virtual void SetProductContext(const QORBaseUnknown_var& context) = 0;  // empty: none
  virtual QORBaseUnknown_var GetProductContext() = 0;
};
QOR_HANDLE(QORINavigateObjectParentChildren)
