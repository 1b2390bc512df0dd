#pragma once
// Opens and closes a node.
#include "system/component.h"

class QORINavigNodeCtrl : public QORBaseUnknown {
  QOR_INTERFACE(QORINavigNodeCtrl, QORBaseUnknown, "6cbe1e56-91c5-5a61-8e3b-95c4e7012097", "Tree")
  virtual void SetClosed(int closed) = 0;   // what lies below stays as it is
  virtual void Undereference() = 0;         // closes it and forgets what lies below
  virtual void Dereference(int depth) = 0;  // opens so many levels, all for -1
  virtual int IsClosed() = 0;
};
QOR_HANDLE(QORINavigNodeCtrl)
