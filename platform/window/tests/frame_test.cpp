// Menus and toolbars of a workshop, and graphs in panels.
#include <gtest/gtest.h>

#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QScrollArea>
#include <QTest>
#include <QToolBar>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/QORIGenericFactory.h"
#include "commands/workshops/QORIWorkshop.h"
#include "commands/workshops/WorkshopFactory.h"
#include "panels/testing/Office.h"
#include "tree/QORNavigViewer.h"
#include "tree/QORNodeExtension.h"
#include "window/icons.h"
#include "window/testing/hands.h"

namespace {
struct LaunchHeader : QORCommandHeader {
  using QORCommandHeader::QORCommandHeader;

  QORCommand* NewCommand() override {
    ++launched;
    return nullptr;
  }

  static inline int launched = 0;
};

// A toolbar, a menu of the workshop, and commands that no container takes.
class Shipyard : public qor::Answers<qor::Object, QORIWorkshop> {
  QOR_CLASS(Shipyard, QORBaseUnknown)

  void CreateCommands() override {
    new LaunchHeader("Launch");
    new LaunchHeader("Scrap", 0);
  }

  QORCmdWorkshop* CreateWorkshop() override {
    auto* bar = new QORCmdContainer("Slipway");
    bar->AddView(1, 3);
    bar->AddChild(new QORCmdStarter("Launch"));
    bar->AddChild(new QORCmdStarter("Scrap"));
    auto *menu = new QORCmdContainer("Menu"), *yard = new QORCmdContainer("Yard");
    yard->AddChild(new QORCmdStarter("Launch"));
    menu->AddChild(yard);
    auto* workshop = new QORCmdWorkshop("Shipyard");
    workshop->AddChild(bar);
    workshop->SetMenu(menu);
    return workshop;
  }

  const char* ConfigurationInterfaceName() override { return ""; }

  const char* AddinInterfaceName() override { return ""; }
};
QOR_REGISTER(Shipyard, Implementation, "Test")
QOR_ANSWERS(Shipyard, QORIWorkshop)

class QORIYardFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIYardFactory, QORIGenericFactory, "0e3f6b8f-42f1-4c64-8a39-5d0b7f0c1a55", "Test")
};
QOR_HANDLE(QORIYardFactory)

class YardFactory : public qor::WorkshopFactory<Shipyard, QORIYardFactory> {
  QOR_CLASS(YardFactory, QORBaseUnknown)

  YardFactory() : WorkshopFactory("Shipyard") {}
};
QOR_REGISTER(YardFactory, DataExtension, "Test", "QORApplicationFrame")
QOR_ANSWERS(YardFactory, QORIYardFactory)

struct Port : qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(Port, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit Port(const char* name) : name(name) {}

  QORListValQORUnicodeString* GetIdentificators() override { return new QORListValQORUnicodeString{name}; }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* all = new QORListValQORBaseUnknown_var;
    for (Port* port : next) all->Append(port);
    return all;
  }

  const char* name;
  std::vector<Port*> next;
};
QOR_REGISTER(Port, Implementation, "Test")
QOR_ANSWERS(Port, QORINavigateObject)

class PortNode : public QORNodeExtension {
  QOR_CLASS(PortNode, QORNodeExtension)

  void ProcessAfterSelect() override { Select(1); }
};
QOR_REGISTER(PortNode, DataExtension, "Test", "Voyage_node")
QOR_ANSWERS(PortNode, QORINavigElement)
}  // namespace

struct FrameTest : Office {};

TEST_F(FrameTest, WorkshopsBringMenusAndToolbars) {
  ASSERT_TRUE(QORApplicationFrame::GetFrame()->SetCurrentWorkshop("Shipyard"));
  auto* main = static_cast<QMainWindow*>(TheDesk().GetMainWindow());
  main->show();
  auto* bar = main->findChild<QToolBar*>("Slipway");
  ASSERT_TRUE(bar);
  ASSERT_EQ(bar->actions().size(), 2);
  EXPECT_FALSE(bar->actions()[1]->isEnabled());
  QORCommandHeader::GetHeaderFromList("Scrap")->BecomeAvailable();
  Settle();
  EXPECT_TRUE(bar->actions()[1]->isEnabled());
  QTest::mouseClick(bar->widgetForAction(bar->actions()[0]), Qt::LeftButton);
  EXPECT_EQ(LaunchHeader::launched, 1);

  EXPECT_EQ(main->findChild<QAction*>("Undo")->toolTip(), "Undo (Ctrl+Z)\nTakes the last action back");

  QStringList menus;
  for (QAction* menu : main->menuBar()->actions()) menus << menu->text();
  EXPECT_EQ(menus.join(' '), "File Edit View Yard Shipyard Tools Window");  // after "Yard" the workbench, with all
  bar->toggleViewAction()->trigger();
  EXPECT_FALSE(QORApplicationFrame::GetFrame()->IsPaletteShown("Slipway"));
}

// Also when a contextual menu was open meanwhile, or when people worked elsewhere.
TEST_F(FrameTest, ToolbarsStayWherePeopleDragThem) {
  auto* frame = QORApplicationFrame::GetFrame();
  ASSERT_TRUE(frame->SetCurrentWorkshop("Shipyard"));
  auto* main = static_cast<QMainWindow*>(TheDesk().GetMainWindow());
  main->show();
  Settle();
  auto* bar = main->findChild<QToolBar*>("Slipway");
  main->addToolBar(Qt::LeftToolBarArea, bar);
  QORCmdAccess::Touch();
  Settle();
  EXPECT_EQ(main->findChild<QToolBar*>("Slipway"), bar);
  EXPECT_EQ(main->toolBarArea(bar), Qt::LeftToolBarArea);

  frame->SetCurrentWorkshop("");
  Settle();
  EXPECT_FALSE(main->findChild<QToolBar*>("Slipway"));
  frame->SetCurrentWorkshop("Shipyard");
  Settle();
  bar = main->findChild<QToolBar*>("Slipway");
  ASSERT_TRUE(bar);
  EXPECT_EQ(main->toolBarArea(bar), Qt::LeftToolBarArea);
}

TEST_F(FrameTest, IconsAreDrawnFromTexts) {
  TheDesk();
  QImage page = qor::FindIcon("I_New").pixmap(44).toImage();
  EXPECT_EQ(page.pixelColor(22, 30), QColor(Qt::white)) << "the paper, at twice the size of the drawing";
  EXPECT_EQ(page.pixelColor(2, 2).alpha(), 0);
  EXPECT_TRUE(qor::FindIcon("I_Unheard").isNull());
  EXPECT_FALSE(qor::FindIconOrDefault("I_Unheard").isNull());
  EXPECT_TRUE(qor::FindIconOrDefault("").isNull());
}

TEST_F(FrameTest, GraphsShowEachNodeOnceAndTakeClicks) {
  Port home("Home"), north("North Cape"), south("South"), end("End");
  home.next = {&north, &south};
  south.next = {&end};
  north.next = south.next;
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* viewer = new QORNavigViewer(panel, "Voyage", 0, 500, 300, "Voyage");
  viewer->GetController()->SetDuplicates(0);
  viewer->GetContainer()->AddRoot(&home);
  panel->Present(1);
  QWidget* graph = static_cast<QScrollArea&>(OnScreen(*viewer)).widget();
  EXPECT_GT(graph->width(), graph->height());
  QTest::mouseClick(graph, Qt::LeftButton, {}, {12, 12});
  Settle();
  std::string selected;
  for (auto [node, level] : viewer->GetController()->GetRows())
    if (node->IsSelected()) selected += node->GetIdentificators()[1].ToUtf8();
  EXPECT_EQ(selected, "Home");

  // A father stands left of all his children, whichever way comes first; a way back to him counts for nothing.
  north.next.push_back(&south);
  end.next = {&home};
  viewer->GetContainer()->Refresh();
  Settle();
  auto rows = viewer->GetController()->GetRows();
  std::map<double, std::string> places;
  for (size_t i = 0; i < rows.size(); ++i)
    places[TheDesk().Find(viewer)->lineAt(int(i)).second.x()] = rows[i].node->GetIdentificators()[1].ToUtf8();
  std::string fromTheLeft;
  for (auto& [x, name] : places) fromTheLeft += name + " ";
  EXPECT_EQ(fromTheLeft, "Home North Cape South End ");
  delete panel;
}
