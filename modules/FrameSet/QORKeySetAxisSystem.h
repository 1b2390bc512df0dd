#pragma once
// Keys of the attributes of axis systems.
#include "features/QORISpecAttrKey.h"

class QORISpecAttrAccess;

class QORKeySetAxisSystem {
 public:
  static QORISpecAttrKey* GetKeyAxisSystem_Coord(QORISpecAttrAccess* access);    // the twelve parameters
  static QORISpecAttrKey* GetKeyAxisSystem_Mode(QORISpecAttrAccess* access);     // bits, see QORMf3DAxisSystem
  static QORISpecAttrKey* GetKeyAxisSystem_Elts(QORISpecAttrAccess* access);     // the elements that are set
  static QORISpecAttrKey* GetKeyAxisSystem_FtrList(QORISpecAttrAccess* access);  // holds the parameters

 private:
  static QORISpecAttrKey *_keyAxisSystem_Coord, *_keyAxisSystem_Mode, *_keyAxisSystem_Elts, *_keyAxisSystem_FtrList;
};
