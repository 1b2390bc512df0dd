// The workshop in which libraries of materials are edited.
#include "FinishShop/headers.h"
#include "commands/clipboard/QORCCPEditHeader.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdWorkshop.h"
#include "commands/workshops/QORExtIWorkbenchTransition.h"
#include "commands/workshops/QORIMaterialWorkshopFactory.h"
#include "commands/workshops/QORIWorkshop.h"
#include "commands/workshops/WorkshopFactory.h"
#include "features/QORISpecObject.h"

static const char workshopName[] = "MaterialWorkshop";

class MaterialWorkshop : public qor::Answers<qor::Object, QORIWorkshop> {
  QOR_CLASS(MaterialWorkshop, QORBaseUnknown)
  void CreateCommands() override;
  QORCmdWorkshop* CreateWorkshop() override;

  const char* ConfigurationInterfaceName() override { return "QORIMaterialConfiguration"; }

  const char* AddinInterfaceName() override { return "QORIMaterialWorkshopAddin"; }
};
QOR_REGISTER(MaterialWorkshop, Implementation, "MaterialUI", "QORNull")
QOR_ANSWERS(MaterialWorkshop, QORIWorkshop)

class MaterialWorkshopFactory : public qor::WorkshopFactory<MaterialWorkshop, QORIMaterialWorkshopFactory> {
  QOR_CLASS(MaterialWorkshopFactory, QORBaseUnknown)

  MaterialWorkshopFactory() : WorkshopFactory(workshopName) {}
};
QOR_REGISTER(MaterialWorkshopFactory, DataExtension, "MaterialUI", "QORApplicationFrame")
QOR_ANSWERS(MaterialWorkshopFactory, QORIMaterialWorkshopFactory)

class QORMatExtIWorkbenchTransition : public QORExtIWorkbenchTransition {
  QOR_CLASS(QORMatExtIWorkbenchTransition, QORExtIWorkbenchTransition)

  QORMatExtIWorkbenchTransition() { documentType = "QORMaterial"; }
};
QOR_REGISTER(QORMatExtIWorkbenchTransition, DataExtension, "MaterialUI", "MaterialWorkshop_trans")
QOR_ANSWERS(QORMatExtIWorkbenchTransition, QORIWorkbenchTransition)

// ---- commands

// The frame owns the headers, and each keeps the text that tells its command what to do.
template <class Header>
static void Declare(const char* identifier, const char* commandClass) {
  auto* header = new Header(identifier, "FinishControl", commandClass, new QORString(identifier), 1);
  auto* following = dynamic_cast<QORCommandHeaderWithCSO*>(static_cast<QORCommandHeader*>(header));
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (following) following->CheckCSO(editor ? editor->GetCSO() : nullptr);
}

void MaterialWorkshop::CreateCommands() {
  static const struct {
    const char *identifier, *commandClass;
    void (*declare)(const char*, const char*);
  } headers[] = {
      {"NewFamily", "QORMatFamilyCmd", Declare<QORMatDefaultCmdHeader>},
      {"RenameFamily", "QORMatFamilyCmd", Declare<QORMatFamilyCmdHeader>},
      {"RemoveFamily", "QORMatFamilyCmd", Declare<QORMatFamilyCmdHeader>},
      {"SortFamily", "QORMatFamilyCmd", Declare<QORMatFamilyCmdHeader>},
      {"SortReverseFamily", "QORMatFamilyCmd", Declare<QORMatFamilyCmdHeader>},
      {"NewMaterial", "QORMatMaterialCmd", Declare<QORMatFamilyCmdHeader>},
      {"RenameMaterial", "QORMatMaterialCmd", Declare<QORMatMaterialCmdHeader>},
      {"RemoveMaterial", "QORMatMaterialCmd", Declare<QORMatMaterialCmdHeader>},
  };

  for (const auto& [identifier, commandClass, declare] : headers) declare(identifier, commandClass);
  QORCCPEditHeader::DeclareDelete();
}

// ---- toolbar and menu

static void AddStarter(QORCmdContainer& container, const char* name, const char* header, const char* icon = nullptr) {
  auto* starter = new QORCmdStarter(name, 1);
  starter->SetCommand(header, 0);
  if (icon) starter->SetIconName(icon, 0);
  container.AddChild(starter);
}

static void AddSeparator(QORCmdContainer& container, const char* name) {
  auto* separator = new QORCmdSeparator(name, 1);
  separator->SetTitle(" ", 0);
  container.AddChild(separator);
}

static QORCmdContainer* MakeToolbar() {
  auto* toolbar = new QORCmdContainer("MaterialToolbar", 1);
  toolbar->AddView(1, 3);
  AddStarter(*toolbar, "Select", "SelectHeader");
  AddSeparator(*toolbar, "NewSeparator001");
  for (const char* name : {"NewFamily", "RenameFamily", "RemoveFamily"}) AddStarter(*toolbar, name, name);
  AddSeparator(*toolbar, "NewSeparator003");
  for (const char* name : {"NewMaterial", "RenameMaterial", "RemoveMaterial"}) AddStarter(*toolbar, name, name);
  AddStarter(*toolbar, "OpenProperty", "OpenProperty", "I_Properties");
  AddSeparator(*toolbar, "NewSeparator002");
  auto* sort = new QORCmdContainer("Sort", 1);
  for (const char* name : {"SortFamily", "SortReverseFamily"}) AddStarter(*sort, name, name);
  toolbar->AddChild(sort);
  return toolbar;
}

static QORCmdContainer* MakeMenu() {
  auto* menu = new QORCmdContainer("MaterialsMenu", 1);
  for (const auto& [name, title] : {std::pair("VIEW", "View"), std::pair("WINDOW", "Window")}) {
    auto* below = new QORCmdContainer(name, 1);
    below->SetTitle(title, 0);
    below->SetMnemonic(title[0], 0);
    menu->AddChild(below);
  }
  return menu;
}

QORCmdWorkshop* MaterialWorkshop::CreateWorkshop() {
  auto* workshop = new QORCmdWorkshop(workshopName, 1);
  workshop->SetChild(MakeToolbar());
  workshop->SetMenu(MakeMenu());
  return workshop;
}
