// In the kinematics workbench, constraints between products have the menu that they have everywhere.
#include "KinBar/QORISiKiCtxSubMenu.h"
#include "neighbours/assembly/QORAsmCstCxtMenu.h"

class QORSiKiCxtMenu : public qor::Answers<QORAsmCstCxtMenu, QORISiKiCtxSubMenu> {
  QOR_CLASS(QORSiKiCxtMenu, QORAsmCstCxtMenu)

  QORCmdAccess* GetContextualSubMenu() override { return QORAsmCstCxtMenu::GetContextualSubMenu(); }
};
QOR_REGISTER(QORSiKiCxtMenu, DataExtension, "Mechanisms", "ConstraintASM")
QOR_ANSWERS(QORSiKiCxtMenu, QORISiKiCtxSubMenu)
