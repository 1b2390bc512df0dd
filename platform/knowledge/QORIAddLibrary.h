#pragma once
// Adds types and functions to the dictionary of the knowledge language. Classes that answer this interface are found
// when they are registered for the type "QORNull"; one object of each is made and called once.
#include "system/component.h"

class QORIAddLibrary : public QORBaseUnknown {
  QOR_INTERFACE(QORIAddLibrary, QORBaseUnknown, "f74c015e-b58c-5a36-a0db-8d914cc370a7", "KnowledgeItf")
  virtual void AddLibrary() = 0;
};
QOR_HANDLE(QORIAddLibrary)
