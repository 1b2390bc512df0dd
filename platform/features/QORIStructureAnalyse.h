#pragma once
// What a feature uses (parents) and what uses it (children); the objects found answer the interface asked for.
#include "system/component.h"

class QORIStructureAnalyse : public QORBaseUnknown {
  QOR_INTERFACE(QORIStructureAnalyse, QORBaseUnknown, "0e7bca46-9de4-5885-9706-fe1917d19aa3", "QORObjectSpecsModeler")
  virtual void AnalyseParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) = 0;
  virtual void AnalyseDirectParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) = 0;
  virtual void AnalyseChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) = 0;
  virtual void AnalyseDirectChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) = 0;
};
QOR_HANDLE(QORIStructureAnalyse)
