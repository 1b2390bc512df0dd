// What each kind of object of a part adds to its contextual menu.
#include "PartDesk/menus/QORMMUIContextualSubMenu.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"

// The conditions have names of their own because others may ask them too.
#define QOR_SUB_MENU_CONDITION(NAME) \
  extern "C" int NAME(QORBaseUnknown* object) { return QORMMUIContextualSubMenu::IsInUIActive(object); }
QOR_SUB_MENU_CONDITION(MmuContextualSubMenuPreCond)
QOR_SUB_MENU_CONDITION(MechanicalShapeFeatureContextualSubMenuPreCond)
QOR_SUB_MENU_CONDITION(PRTSketchContextualSubMenuPreCond)
QOR_SUB_MENU_CONDITION(SolidContextualSubMenuPreCond)
QOR_SUB_MENU_CONDITION(MechanicalToolContextualSubMenuPreCond)

template <int (*Condition)(QORBaseUnknown*)>
static int When(QORBaseUnknown* object, const GUID*) {
  return Condition(object);
}

#define QOR_SUB_MENU(C, CONDITION, TYPE)                      \
  QOR_REGISTER(C, DataExtension, "RidadudovaZavuzazUI", TYPE) \
  QOR_ANSWERS_IF(C, QORIContextualSubMenu, When<CONDITION>)

class QORMechPartContextualSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORMechPartContextualSubMenu, QORMMUIContextualSubMenu)

  void Init() override { Add(AddStarter("UpdateAllLink", last)); }
};
QOR_SUB_MENU(QORMechPartContextualSubMenu, MmuContextualSubMenuPreCond, "MechanicalPart")

class QORMmuOpenFeatureSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORMmuOpenFeatureSubMenu, QORMMUIContextualSubMenu)

  void Init() override {
    Add(AddSeparator("Separator1", last));
    Add(AddReorderItem(last));
  }
};
QOR_SUB_MENU(QORMmuOpenFeatureSubMenu, MmuContextualSubMenuPreCond, "OpenFeature")

class QORPrtParmContextualSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORPrtParmContextualSubMenu, QORMMUIContextualSubMenu)

  void Init() override {
    Add(AddEditFormulaItem(last));
    if (last) Add(AddSeparator("Separator1", last));
    Add(AddRenameParmItem(last));
    Add(AddActiveInactiveItem(last));
  }
};
QOR_SUB_MENU(QORPrtParmContextualSubMenu, MmuContextualSubMenuPreCond, "Constraint")

class QORPrtSolidContextualSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORPrtSolidContextualSubMenu, QORMMUIContextualSubMenu)

  void Init() override {
    Add(AddSeparator("Separator1", last));
    Add(AddUpdateLinkItem(last));
    Add(AddActiveInactiveItem(last));
    Add(AddIsolateItem(last));
  }
};
QOR_SUB_MENU(QORPrtSolidContextualSubMenu, SolidContextualSubMenuPreCond, "GeometricalElement3D")

class QORPrtShapeContextualSubMenu : public QORPrtSolidContextualSubMenu {
  QOR_CLASS(QORPrtShapeContextualSubMenu, QORPrtSolidContextualSubMenu)

  void Init() override {
    Add(AddEditParmItem(last));
    Add(AddEditComponentItems(last));
    Add(AddSeparator("Separator1", last));
    Add(AddReorderItem(last));
    Add(AddActiveInactiveItem(last));
    Add(AddSeparator("Separator2", last));
    Add(AddStarter("PrtResetProp", last));
  }
};
QOR_SUB_MENU(QORPrtShapeContextualSubMenu, MechanicalShapeFeatureContextualSubMenuPreCond, "MechanicalShapeFeature")

class QORPrtSketchContextualSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORPrtSketchContextualSubMenu, QORMMUIContextualSubMenu)

  void Init() override {
    Add(AddSeparator("Separator1", last));
    Add(AddStarter("ChangeSketchSupport", last));
  }
};
QOR_SUB_MENU(QORPrtSketchContextualSubMenu, PRTSketchContextualSubMenuPreCond, "Sketch")

class QORPrtToolContextualSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORPrtToolContextualSubMenu, QORMMUIContextualSubMenu)

  void Init() override {
    QORIMechanicalTool_var body = GetImpl();
    if (body && body->GetLastShapeFeature() && !body->GetBooleanOperation()) {
      if (!(QORMMUIServices(GetImpl()).MainTool() == body))
        for (const char* header : {"BoolAssemble", "BoolAdd", "BoolRemove", "BoolIntersect", "BoolTrim"})
          Add(AddStarter(header, last));
      Add(AddStarter("BoolRemoveLump", last));
      Add(AddSeparator("Separator2", last));
    }
    Add(AddStarter("PrtResetProp", last));
  }
};
QOR_SUB_MENU(QORPrtToolContextualSubMenu, MechanicalToolContextualSubMenuPreCond, "MechanicalTool")
