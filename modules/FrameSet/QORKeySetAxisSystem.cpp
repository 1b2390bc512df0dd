#include "FrameSet/QORKeySetAxisSystem.h"

#define QOR_KEY(NAME)                                                                                    \
  QORISpecAttrKey* QORKeySetAxisSystem::_keyAxisSystem##NAME = nullptr;                                  \
  QORISpecAttrKey* QORKeySetAxisSystem::GetKeyAxisSystem##NAME(QORISpecAttrAccess* access) {             \
    if (!_keyAxisSystem##NAME) QORSpecGetCatalogKey(access, "AxisSystem", #NAME, &_keyAxisSystem##NAME); \
    return _keyAxisSystem##NAME;                                                                         \
  }
QOR_KEY(_Coord)
QOR_KEY(_Mode)
QOR_KEY(_Elts)
QOR_KEY(_FtrList)
