#pragma once
// How a node looks.
#include "system/component.h"

class QORNavigInstance;

class QORINavigModify : public QORBaseUnknown {
  QOR_INTERFACE(QORINavigModify, QORBaseUnknown, "5369a603-c4bd-5eb3-bf46-a5161e74cb0b", "Tree")
  // After each reading of label and children. The instance answers QORIGraphNode too. The depth of the controller says
  // at that moment how far a new node is open, and can be changed.
  virtual void UpdateElem(QORNavigInstance* instance) = 0;
  virtual void Select(int selected) = 0;
  virtual int IsSelected() = 0;
};
QOR_HANDLE(QORINavigModify)
