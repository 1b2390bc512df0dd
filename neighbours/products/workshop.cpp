// The workshop in which products are edited. Others add their commands and workbenches to it.
#include <memory>

#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/clipboard/QORCCPEditHeader.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/documents.h"
#include "commands/headers/IdleQuestion.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdWorkshop.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "commands/workshops/QORIPrdWorkshopAddin.h"
#include "commands/workshops/QORIPrdWorkshopConfiguration.h"
#include "commands/workshops/QORIWorkshop.h"
#include "commands/workshops/WorkshopFactory.h"
#include "neighbours/assembly/AssemblyNews.h"
#include "neighbours/commands/QORNeighbourHeader.h"
#include "products/services.h"
#include "system/catalogs.h"

static const char PrdWorkshop[] = "PRDWorkshop";
static constexpr const char *commands[] = {"InsertComponent", "FixComponent", "Coincidence"}, *update = "UpdateProduct",
                            *material = "ApplyMaterial";

// Available while something is out of date in the product that people work in. Whatever window that comes from, it is
// seen once no input waits.
class QORUpdateProductHeader : public QORNeighbourHeader {
 public:
  explicit QORUpdateProductHeader(const QORString& identifier)
      : QORNeighbourHeader(identifier, "PartDesk", "QORPrtUpdateProductCom") {}

 private:
  qor::IdleQuestion question{[this] {
    const QORIProduct_var active = QORAsmGetUIActivePrd();
    active && !PrdIsUpToDate(active) ? BecomeAvailable() : BecomeUnavailable();
  }};
};

class QORPrdWorkshop : public qor::Answers<qor::Object, QORIWorkshop> {
  QOR_CLASS(QORPrdWorkshop, QORBaseUnknown)

  void CreateCommands() override {
    for (const char* command : commands) new QORNeighbourHeader(command);
    new QORUpdateProductHeader(update);
    new QORNeighbourHeader(material, "FinishControl", "QORMatApplyMaterialCmd");
    QORCCPEditHeader::DeclareDelete();
    // The context menu of a constraint switches it off and on. The texts are kept as long as the headers.
    for (const char* activity : {"Inactive", "Active"})
      new QORNeighbourHeader(QORString("Prt") + activity, "PartDesk", "QORPrtActiveDlg", new QORString(activity));
  }

  QORCmdWorkshop* CreateWorkshop() override {
    auto *insert = new QORCmdContainer("INSERT"), *tools = new QORCmdContainer("AssemblyTools");
    tools->AddView(1, 3);
    for (QORCmdContainer* container : {insert, tools})
      for (const char* command : commands) container->AddChild(new QORCmdStarter(command));
    tools->AddChild(new QORCmdStarter(update));
    auto* menu = new QORCmdContainer("PRDWorkshopMenu");
    menu->AddChild(insert);
    auto* edit = new QORCmdContainer("EDIT");
    for (const char* command : {update, material}) edit->AddChild(new QORCmdStarter(command));
    menu->AddChild(edit);
    auto* workshop = new QORCmdWorkshop(PrdWorkshop);
    workshop->SetMenu(menu);
    workshop->AddChild(tools);
    return workshop;
  }

  const char* ConfigurationInterfaceName() override { return QORIPrdWorkshopConfiguration::ClassName(); }

  const char* AddinInterfaceName() override { return QORIPrdWorkshopAddin::ClassName(); }
};
QOR_REGISTER(QORPrdWorkshop, Implementation, "ProductStructure")
QOR_ANSWERS(QORPrdWorkshop, QORIWorkshop)

class QORPrdWorkshopFactory : public qor::WorkshopFactory<QORPrdWorkshop, QORIGenericFactory> {
  QOR_CLASS(QORPrdWorkshopFactory, QORBaseUnknown)

  QORPrdWorkshopFactory() : WorkshopFactory(PrdWorkshop) {}
};
QOR_REGISTER(QORPrdWorkshopFactory, DataExtension, "ProductStructure", "QORApplicationFrame")
QOR_ANSWERS(QORPrdWorkshopFactory, QORIGenericFactory)

// Texts and hyperlinks belong to the assembly itself.
static bool LiesInComponent(QORPathElement path) {
  path.InitToTopElement();
  while (QORBaseUnknown* step = path.NextChildElement())
    if (QORIProduct_var product = step; product && product->FatherOf()) return true;
  return false;
}

// Whole components go to another place in the tree. In the picture people point at faces, and whoever works in the
// assembly takes no shape out of its part by that.
class ComponentDropSource : public QORCCPDropSource {
 public:
  using QORCCPDropSource::QORCCPDropSource;

  QORUnicodeString WhyNotDragged() const override {
    QORCSO& selected = *editor->GetCSO();
    for (int i = 1; i <= selected.GetSize(); ++i) {
      QORPathElement_var path = selected[i];
      if (path && QORIProduct_var(QORBaseUnknown_var(path->GetLeafElement()))) continue;
      bool moves = path && LiesInComponent(*path.Get());
      return moves ? QORMsgCatalog::BuildMessage("QOREditTranslateHeader", "Component")
                   : QORMsgCatalog::BuildMessage("QORCCPEditHeader", "NotDragged");
    }
    return {};
  }
};

// Shapes that come from the window of a part are shown where they would land; without the library of these windows,
// components can be dropped all the same.
static void AllowDragging(QORFrmEditor* editor) {
  if (!editor || editor->GetDropSource()) return;
  editor->SetDropSource(qor::Take(new ComponentDropSource(editor)));
  QORBaseUnknown_var made = qor::Take(qor::CreateByName("QORMMDropTarget"));
  auto* forShapes = made ? dynamic_cast<QORCCPDropTarget*>(made->GetImpl()) : nullptr;
  QORCCPDropTarget_var target = forShapes ? QORCCPDropTarget_var(forShapes) : qor::Take(new QORCCPDropTarget);
  target->Serve(editor);
  editor->SetDropTarget(target);
}

// A double click enters a product, one on its father leaves it.
class QORPrdUIActivate : public QORExtIUIActivate {
  QOR_CLASS(QORPrdUIActivate, QORExtIUIActivate)

  QORPrdUIActivate() { workshopName = PrdWorkshop; }

  int UIActivate(const QORPathElement& path) override {
    AllowDragging(QORFrmEditor::GetCurrentEditor());
    if (!news) news = std::make_unique<AssemblyNews>(GetImpl());
    return QORExtIUIActivate::UIActivate(path);
  }

 private:
  std::unique_ptr<AssemblyNews> news;  // from the first time on that people work here
};
QOR_REGISTER(QORPrdUIActivate, DataExtension, "ProductStructure", "ASMPRODUCT")
QOR_ANSWERS(QORPrdUIActivate, QORIUIActivate)
