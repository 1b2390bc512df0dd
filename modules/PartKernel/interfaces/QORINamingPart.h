#pragma once
// The part's registry of selection objects.
#include "system/component.h"

class QORBrpScope;
class QORNamingPart;

class QORINamingPart : public QORBaseUnknown {
  QOR_INTERFACE(QORINamingPart, QORBaseUnknown, "b3fcfc58-1665-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual QORNamingPart* GetNamingPart() = 0;  // not counted
  virtual void UnsetBRepAccessesInScope(QORBrpScope* scope) = 0;
  virtual void UnsetBRepAccesses() = 0;
  virtual void DeleteBRepAccesses() = 0;
  virtual void DumpBRepAccesses() = 0;
};
QOR_HANDLE(QORINamingPart)
