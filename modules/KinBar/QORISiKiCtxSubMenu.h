#pragma once
// What the kinematics workbench adds to the contextual menu of an object.
#include "commands/workshops/QORIContextualSubMenu.h"

class QORISiKiCtxSubMenu : public virtual QORIContextualSubMenu {
  QOR_INTERFACE(QORISiKiCtxSubMenu, QORIContextualSubMenu, "d4473edb-ae21-43c1-a9cf-f908ab858780", "KinBar")
};
QOR_HANDLE(QORISiKiCtxSubMenu)
