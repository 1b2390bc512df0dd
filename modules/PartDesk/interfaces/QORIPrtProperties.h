#pragma once
// Takes away the graphic properties that an object keeps.
#include "system/component.h"

class QORIPrtProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtProperties, QORBaseUnknown, "81410275-c641-548d-962f-e6b1327c20f9", "RidadudovaZavuzazUI")
  virtual void DeleteMeshProperty(int withDescendants) = 0;
};
QOR_HANDLE(QORIPrtProperties)
