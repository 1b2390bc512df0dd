#pragma once
// Keys of the attributes that mechanisms and their lists have.
#include "features/QORISpecAttrKey.h"

class QORISpecAttrAccess;

class QORKeySetQORSiMuStUpDocument {
 public:
  static QORISpecAttrKey* GetKeyMechanismFeat_jointList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyMechanismFeat_cmdList(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyJointList_joints(QORISpecAttrAccess* access);
  static QORISpecAttrKey* GetKeyCmdList_commands(QORISpecAttrAccess* access);
};
