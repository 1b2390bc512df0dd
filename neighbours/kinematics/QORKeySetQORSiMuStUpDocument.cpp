#include "neighbours/kinematics/QORKeySetQORSiMuStUpDocument.h"

#include "features/QORISpecAttrAccess.h"

#define QOR_MECHANISM_KEY(OWNER, NAME)                                                             \
  QORISpecAttrKey* QORKeySetQORSiMuStUpDocument::GetKey##OWNER##NAME(QORISpecAttrAccess* access) { \
    static QORISpecAttrKey* key = nullptr;                                                         \
    if (!key) QORSpecGetCatalogKey(access, "QORSiMuStUpDocument", #NAME, &key);                    \
    return key;                                                                                    \
  }
QOR_MECHANISM_KEY(MechanismFeat, _jointList)
QOR_MECHANISM_KEY(MechanismFeat, _cmdList)
QOR_MECHANISM_KEY(JointList, _joints)
QOR_MECHANISM_KEY(CmdList, _commands)
