#pragma once
// The content of a tree or graph. Objects are given as implementation or interface.
#include "system/component.h"

class QORINavigContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORINavigContainer, QORBaseUnknown, "1b013a35-8797-5344-913d-fe65221e766b", "Tree")
  virtual void Refresh() = 0;  // reads all nodes again, at once
  virtual void AddRoot(const QORBaseUnknown_var& object) = 0;
  virtual void RemoveRoot(const QORBaseUnknown_var& object) = 0;
  virtual void RemoveAll() = 0;
  virtual void LayOut() = 0;  // places the nodes anew when they are drawn next
  virtual void ClearSelection() = 0;
};
QOR_HANDLE(QORINavigContainer)
