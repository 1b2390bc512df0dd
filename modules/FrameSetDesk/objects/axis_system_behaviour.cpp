// What people see of an axis system, and what they do with it: a double click edits it, its contextual menu makes it
// the current one.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "FrameSetDesk/commands/QORCom3DAxisSystem.h"
#include "PartDesk/menus/QORMMUIContextualSubMenu.h"
#include "PartDesk/navigation/QORPrtGraphNavig.h"
#include "PartVerbs/interfaces/QORIIcon.h"
#include "commands/workshops/QORExtIEdit.h"
#include "features/notices/graphic_properties.h"
#include "knowledge/QORIParmAsStored.h"
#include "scene/QOR3DAxisRep.h"
#include "scene/displays/QORExtIVisu.h"

static constexpr char Library[] = "RidadudovaZavuzazUI", AxisSystem[] = "AxisSystem";

static bool IsCurrent(QORBaseUnknown* object) {
  QORIMf3DAxisSystem_var system = object;
  bool current = false;
  if (system) system->IsCurrent(current);
  return current;
}

class QOREdit3DAxisSystem : public QORExtIEdit {
  QOR_CLASS(QOREdit3DAxisSystem, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override {
    QORIMf3DAxisSystem_var system = GetImpl();
    return system ? new QORCom3DAxisSystem(system, QORCommandShared) : nullptr;
  }
};
QOR_REGISTER(QOREdit3DAxisSystem, DataExtension, Library, AxisSystem)
QOR_ANSWERS(QOREdit3DAxisSystem, QORIEdit)

class QORMf3DAxisSystemIcon : public qor::Answers<qor::Object, QORIIcon> {
  QOR_CLASS(QORMf3DAxisSystemIcon, QORBaseUnknown)

  HRESULT GetIconName(QORUnicodeString& iconName) override {
    iconName = IsCurrent(GetImpl()) ? "I_Current3DAxisSystem" : "I_3DAxisSystem";
    return S_OK;
  }

  HRESULT SetIconName(const QORUnicodeString&) override { return E_FAIL; }
};
QOR_REGISTER(QORMf3DAxisSystemIcon, CodeExtension, Library, AxisSystem)
QOR_ANSWERS(QORMf3DAxisSystemIcon, QORIIcon)

class QORAxisSystemNavigateObject : public qor::Answers<QORPrtGraphNavigId, QORINavigateObject> {
  QOR_CLASS(QORAxisSystemNavigateObject, QORPrtGraphNavigId)

  QORListValQORUnicodeString* GetIdentificators() override { return QORPrtGraphNavigId::GetIdentificators(); }

  QORListValQORBaseUnknown_var* GetChildren() override { return new QORListValQORBaseUnknown_var; }
};
QOR_REGISTER(QORAxisSystemNavigateObject, DataExtension, Library, AxisSystem)
QOR_ANSWERS(QORAxisSystemNavigateObject, QORINavigateObject)

// The axis system itself sets the type of its lines.
class QORAxisSystemLineicGP : public QORExtILineicGraphicProperties {
  QOR_CLASS(QORAxisSystemLineicGP, QORExtILineicGraphicProperties)
};
QOR_REGISTER(QORAxisSystemLineicGP, DataExtension, Library, AxisSystem)
QOR_ANSWERS(QORAxisSystemLineicGP, QORILineicGraphicProperties)

class QORMf3DAxisSystemVisu : public QORExtIVisu {
  QOR_CLASS(QORMf3DAxisSystemVisu, QORExtIVisu)
  QORRep* BuildRep() override;
};
QOR_REGISTER(QORMf3DAxisSystemVisu, DataExtension, Library, AxisSystem)
QOR_DISPLAYS(QORMf3DAxisSystemVisu, QORI3DGeoVisu)

QORRep* QORMf3DAxisSystemVisu::BuildRep() {
  QORIMf3DAxisSystem_var system = GetImpl();
  if (!system) return nullptr;
  QORICkeParm_var parameters[4][3];
  system->GetParm(parameters);
  QORMathVectorf rows[4];
  for (int row = 0; row < 4; ++row) {
    auto number = [&](int column) { return float(QORIParmAsStored_var(parameters[row][column])->Get()); };
    rows[row] = QORMathVectorf(number(0), number(1), number(2));
  }
  return new QOR3DAxisRep(QOR4x4Matrix(rows[1], rows[2], rows[3], QORMathOf + rows[0]), 20, 5);
}

class QORAxisSystemContextualSubMenu : public QORMMUIContextualSubMenu {
  QOR_CLASS(QORAxisSystemContextualSubMenu, QORMMUIContextualSubMenu)

  void Init() override {
    Add(AddSeparator("Separator", last));
    QORIMf3DAxisSystem_var system = GetImpl();
    bool isolated = true;
    if (system) system->IsIsolated(isolated);
    if (!isolated) Add(AddIsolateItem(last));
    Add(AddStarter(IsCurrent(GetImpl()) ? "SetNotCurrent3DAxisSystem" : "SetCurrent3DAxisSystem", last));
  }
};
QOR_REGISTER(QORAxisSystemContextualSubMenu, DataExtension, Library, AxisSystem)
QOR_ANSWERS(QORAxisSystemContextualSubMenu, QORIContextualSubMenu)
