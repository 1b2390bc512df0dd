#include "TagCore/model/QORKeySetQORVMKMarkerStUp.h"

#define QOR_KEY(TYPE, ATTRIBUTE)                                                               \
  QORISpecAttrKey* QORKeySetQORVMKMarkerStUp::_key##TYPE##ATTRIBUTE = nullptr;                 \
  QORISpecAttrKey* QORKeySetQORVMKMarkerStUp::GetKey##TYPE##ATTRIBUTE(QORISpecAttrAccess* a) { \
    auto& key = _key##TYPE##ATTRIBUTE;                                                         \
    if (!key) QORSpecGetCatalogKey(a, "QORVMKMarkerStUp", #ATTRIBUTE, &key);                   \
    return key;                                                                                \
  }
QOR_MARKER_KEYS(QOR_KEY)
#undef QOR_KEY
