#pragma once
// Takes geometrical relations apart for scripts. Nothing here implements or calls it: it stands for other
// applications, which rely on its identifier and on the number of its operations.
#include "system/component.h"

QOR_DECLARE(ZALVOBase)

class QORIExplodeGeomRelation : public QORBaseUnknown {
  QOR_INTERFACE(QORIExplodeGeomRelation, QORBaseUnknown, "9112ae5f-51ec-0000-0280-020c35000000", "MecModInterfaces")
  virtual int Reserved1(ZALVOBase_var& object) = 0;
};
QOR_HANDLE(QORIExplodeGeomRelation)
