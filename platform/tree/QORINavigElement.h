#pragma once
// How a node behaves. QORNodeExtension has what nodes usually do.
#include "system/component.h"

class QORINavigContainer;
class QORNavigController;
class QORNavigInstance;

class QORINavigElement : public QORBaseUnknown {
  QOR_INTERFACE(QORINavigElement, QORBaseUnknown, "0fc31003-196f-56bf-91d9-b342a5652e7e", "Tree")
  virtual void Update() = 0;                             // reads label and children again
  virtual void Remove() = 0;                             // takes the node out of the tree
  virtual QORINavigContainer* GetFatherContainer() = 0;  // null once the node has left the tree
  virtual QORNavigController* GetController() = 0;       // the same
  // After what the user did with it.
  virtual void ProcessAfterSelect() = 0;                  // a click
  virtual void ProcessAfterExtSelect() = 0;               // its object was selected elsewhere
  virtual void ProcessAfterAction() = 0;                  // a double click
  virtual void ProcessAfterExpand() = 0;                  // it was opened or closed
  virtual void ProcessAfterMethod() = 0;                  // its contextual menu opens
  virtual QORNavigInstance* GetAssociatedInstance() = 0;  // borrowed
  virtual void SetMarked(int marked) = 0;
  virtual int GetMarked() = 0;
};
QOR_HANDLE(QORINavigElement)
