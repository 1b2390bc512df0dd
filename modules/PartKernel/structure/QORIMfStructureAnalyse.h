#pragma once
// One feature's part in an analysis of the structure: it appends what it uses (or what uses it) and asks on there.
#include "system/component.h"

class QORIMfStructureAnalyse : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfStructureAnalyse, QORBaseUnknown, "198f08a0-c80d-11d2-99b0-0004ac9617e5", "RidadudovaZavuzaz")
  // toChildren: 0 parents, 1 children; directOnly: 0 every level, 1 the first one. Neither is changed.
  virtual void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
                       int& directOnly) = 0;
};
QOR_HANDLE(QORIMfStructureAnalyse)
