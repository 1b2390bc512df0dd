#pragma once
// Parents and children for the graph.
#include "system/component.h"

class QORIParentChildrenList : public QORBaseUnknown {
  QOR_INTERFACE(QORIParentChildrenList, QORBaseUnknown, "61fbf9fe-fedc-11d1-a5ec-00a0c95af84c", "MecModInterfaces")
  virtual void FillChildrenList(QORListValQORBaseUnknown_var& list) = 0;
  virtual void FillParentsList(QORListValQORBaseUnknown_var& list) = 0;
};
QOR_HANDLE(QORIParentChildrenList)
