#pragma once
// Opens catalogs of start-ups for a container.
#include "system/component.h"

class QORICatalogManager : public QORBaseUnknown {
  QOR_INTERFACE(QORICatalogManager, QORBaseUnknown, "20e70f91-ee7a-58c2-8cbf-26bc22b25d62", "QORObjectSpecsModeler")
  // "MechMod.feat": its start-ups are found in this container from now on. Answers the container of the catalog, which
  // lists them as members; empty when nobody registered such a catalog.
  virtual QORBaseUnknown_var OpenCatalog(const char* file, const char* interfaceName) = 0;
};
QOR_HANDLE(QORICatalogManager)
