#include "PartKernel/catalog/QORKeySetMechMod.h"

#define QOR_KEY(ACCESSOR, ATTRIBUTE)                                        \
  QORISpecAttrKey* QORKeySetMechMod::ACCESSOR(QORISpecAttrAccess* access) { \
    static QORISpecAttrKey* key = nullptr;                                  \
    if (!key) QORSpecGetCatalogKey(access, "MechMod", ATTRIBUTE, &key);     \
    return key;                                                             \
  }
QOR_MECHMOD_KEYS(QOR_KEY)
