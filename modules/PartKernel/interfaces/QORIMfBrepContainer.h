#pragma once
// Holds the part's naming graph.
#include "system/component.h"

class QORBrpGraph;

class QORIMfBrepContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBrepContainer, QORBaseUnknown, "efdaa480-163f-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORBrpGraph* GetBrpGraph() = 0;
};
QOR_HANDLE(QORIMfBrepContainer)
