#include "features/documents/catalogs.h"

#include "features/QORICatalogManager.h"

namespace features {
Container* OpenCatalog(Container& container, const QORUnicodeString& file) {
  for (auto& catalog : container.catalogs)
    if (catalog->catalog == file) return catalog;
  QORICatalogManager_var manager(&container);
  if (!manager) return nullptr;
  QORBaseUnknown_var opened = manager->OpenCatalog(file, "QORIContainer");
  return opened ? dynamic_cast<Container*>(opened->GetImpl()) : nullptr;
}

Feature* FindInCatalog(Container& container, const QORUnicodeString& file, const QORUnicodeString& type,
                       const QORUnicodeString& name) {
  if (Container* catalog = OpenCatalog(container, file))
    for (Feature* startUp : catalog->startUps)
      if (startUp->name == name && type == startUp->type->name.c_str()) return startUp;
  return nullptr;
}
}  // namespace features
