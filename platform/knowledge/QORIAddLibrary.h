#pragma once
// Adds types and functions to the dictionary of the knowledge language.
#include "system/component.h"

class QORIAddLibrary : public QORBaseUnknown {
  QOR_INTERFACE(QORIAddLibrary, QORBaseUnknown, "f74c015e-b58c-5a36-a0db-8d914cc370a7", "KnowledgeItf")
  virtual void AddLibrary() = 0;
};
QOR_HANDLE(QORIAddLibrary)
