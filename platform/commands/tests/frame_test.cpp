// What the frame offers around commands: workshops, headers that follow the selection, menus, clipboard, pages.
#include "NumKit/QORMathAxis.h"
#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORIRootProperties.h"
#include "commands/frame/pages.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/tests/Desk.h"
#include "commands/workshops/QORExtIContextualSubMenu.h"
#include "commands/workshops/QORIGenericFactory.h"
#include "commands/workshops/QORIWorkbench.h"
#include "commands/workshops/QORIWorkbenchAddin.h"
#include "commands/workshops/QORIWorkbenchTransition.h"
#include "commands/workshops/QORIWorkshop.h"
#include "commands/workshops/WorkshopFactory.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/documents/QORDocument.h"
#include "features/notices/local_axis_system.h"
#include "features/records/QORSpecObjectExt.h"

// What factories answer: the new object as its interface of that name.
static QORBaseUnknown* Hand(const QORUnicodeString& interfaceName, qor::Object* made) {
  QORBaseUnknown* face = made->QueryInterface(interfaceName.ConvertToChar());
  made->Release();
  return face;
}

// Available while exactly one line is selected.
struct LineHeader : QORCommandHeaderWithCSO {
  using QORCommandHeaderWithCSO::QORCommandHeaderWithCSO;

  void CheckCSO(QORCSO* cso) override {
    QORISpecObject_var one = cso && cso->GetSize() == 1 ? cso->Search(1, "QORISpecObject") : nullptr;
    one && one->IsSubTypeOf("DeskLine") ? BecomeAvailable() : BecomeUnavailable();
  }
};

class QORIDeskAddin : public virtual QORIWorkbenchAddin {
  QOR_INTERFACE(QORIDeskAddin, QORIWorkbenchAddin, "1bff62c1-3955-4aa7-bb66-a6d3fabcc884", "Test")
};
QOR_HANDLE(QORIDeskAddin)

class QORIDeskBench : public virtual QORIWorkbench {
  QOR_INTERFACE(QORIDeskBench, QORIWorkbench, "29c1ee09-d5e1-46f3-9cb0-303041d2db5d", "Test")
};
QOR_HANDLE(QORIDeskBench)

// What other libraries bring.
class DeskAddition : public qor::Answers<qor::Object, QORIDeskAddin, QORIDeskBench> {
  QOR_CLASS(DeskAddition, QORBaseUnknown)

  void CreateCommands() override {}

  QORCmdContainer* CreateToolbars() override {
    auto *menu = new QORCmdContainer("Added"), *bar = new QORCmdContainer("AddedBar");
    bar->AddView(1, 1);
    menu->SetNext(bar);
    return menu;
  }

  QORCmdWorkbench* CreateWorkbench() override { return new QORCmdWorkbench("AddedBench"); }
};
QOR_REGISTER(DeskAddition, DataExtension, "Test", "QORApplicationFrame")
QOR_ANSWERS(DeskAddition, QORIDeskAddin)
QOR_ANSWERS(DeskAddition, QORIDeskBench)

class DeskWorkshop : public qor::Answers<qor::Object, QORIWorkshop> {
  QOR_CLASS(DeskWorkshop, QORBaseUnknown)

  void CreateCommands() override {
    diary(QORFrmEditor::GetCurrentEditor() ? "headers" : "too early");
    new LineHeader("LineOnly", 0);
  }

  QORCmdWorkshop* CreateWorkshop() override {
    diary("tree");
    auto* tools = new QORCmdContainer("Tools");
    tools->SetChild(new QORCmdStarter("LineOnly"));
    auto* workshop = new QORCmdWorkshop("DeskWorkshop");
    workshop->SetChild(tools);
    return workshop;
  }

  const char* ConfigurationInterfaceName() override { return "QORIDeskBench"; }

  const char* AddinInterfaceName() override { return "QORIDeskAddin"; }
};
QOR_REGISTER(DeskWorkshop, Implementation, "Test")
QOR_ANSWERS(DeskWorkshop, QORIWorkshop)

class QORIDeskFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIDeskFactory, QORIGenericFactory, "6c0c0f0e-0d3b-4a38-9f7e-2f1d5a1f7a11", "Test")
};
QOR_HANDLE(QORIDeskFactory)

class DeskFactory : public qor::WorkshopFactory<DeskWorkshop, QORIDeskFactory> {
  QOR_CLASS(DeskFactory, QORBaseUnknown)

  DeskFactory() : WorkshopFactory("DeskWorkshop") {}
};
QOR_REGISTER(DeskFactory, DataExtension, "Test", "QORApplicationFrame")
QOR_ANSWERS(DeskFactory, QORIDeskFactory)

class DeskTransition : public qor::Answers<qor::Object, QORIWorkbenchTransition> {
  QOR_CLASS(DeskTransition, QORBaseUnknown)

  int DoTransition(const QORString& from, const QORString&, const QORString& to, const QORString& bench) override {
    diary(from.Characters() + ">" + to.Characters() + "/" + bench.Characters());
    return bench == "Taken";
  }
};
QOR_REGISTER(DeskTransition, DataExtension, "Test", "DeskWorkshop_trans")
QOR_ANSWERS(DeskTransition, QORIWorkbenchTransition)

TEST_F(Desk, HeadersBringTheirTexts) {
  EXPECT_EQ(QORCommandHeader::GetHeaderFromList("OpenProperty")->GetTitle(), "Properties");
  EXPECT_EQ(QORCommandHeader::GetHeaderFromList("Cut")->GetAccelerator(), "Ctrl+X");
  auto* unknown = Declare<LineHeader>("NoTexts", "None");
  EXPECT_EQ(unknown->GetTitle(), "NoTexts");
  unknown->BecomeUnavailable();
}

TEST_F(Desk, EditorsLearnTheFrameOfTheModel) {
  QORMathAxis moved;
  moved.SetOrigin({1, 2, 3});
  qor::SetLocalAxisSystem(moved);
  EXPECT_EQ(Editor().GetCurrentLocalAxisSystem().GetOrigin().GetZ(), 3);
}

TEST_F(Desk, WorkshopsOpenWithTheirObject) {
  auto* frame = QORApplicationFrame::GetFrame();
  Play("expect headers LineOnly unavailable");  // the part became active when its document was opened
  EXPECT_EQ(frame->GetCurrentWorkshopName(), "DeskWorkshop");
  QORCmdWorkbench* workbench = frame->GetWorkshop("DeskWorkshop")->GetCurrentWorkbench();
  ASSERT_TRUE(workbench && workbench->GetChild("LineOnly"));
  QORCmdWorkshop& workshop = *frame->GetWorkshop("DeskWorkshop");
  EXPECT_TRUE(workshop.GetWorkbench("AddedBench"));
  EXPECT_TRUE(workshop.GetChild("AddedBar"));
  EXPECT_TRUE(workshop.GetMenu() && workshop.GetMenu()->GetChild("Added"));
  Make("DeskPoint", "P");
  Make("DeskLine", "L");
  Play("select L\nexpect headers LineOnly available\nselect L P\nexpect headers LineOnly unavailable");

  diary.Read();
  EXPECT_TRUE(frame->GoToWorkbench("DeskWorkshop", "Taken"));
  EXPECT_TRUE(frame->GoToWorkbench("DeskWorkshop", "DeskWorkshop"));
  EXPECT_FALSE(frame->GoToWorkbench("Nowhere", ""));
  EXPECT_EQ(diary.Read(),
            "DeskWorkshop>DeskWorkshop/Taken DeskWorkshop>DeskWorkshop/DeskWorkshop DeskWorkshop>Nowhere/");
}

struct LineMenu : QORExtIContextualSubMenu {
  QOR_CLASS(LineMenu, QORExtIContextualSubMenu)

  QORCmdAccess* GetContextualSubMenu() override { return &entry; }

  QORCmdStarter entry{"LineOnly", 2};
};
QOR_REGISTER(LineMenu, DataExtension, "Test", "DeskLine")
QOR_ANSWERS(LineMenu, QORIContextualSubMenu)

TEST_F(Desk, CutsCopiesAndPastes) {
  Make("DeskPoint", "P");
  Make("DeskLine", "L");
  QORIDocEvents_var events = QORBaseUnknown_var(Editor().GetDocument());
  ASSERT_TRUE(events);
  QOREventSubscriber listener;
  for (const char* event : {events->GetCutDeleteEvent(), events->GetPasteEvent()})
    qor::Subscribe(
        &listener, QORBaseUnknown_var(Editor().GetDocument()), event,
        [](const char*, void*, QORNotification* notification, void*, long) {
          std::string touched;
          for (QORISpecObject_var one : static_cast<QORSpecNotification*>(notification)->GivePath())
            touched += (touched.empty() ? "" : ",") + (one ? one->GetType().ToUtf8() : "dead");
          diary(touched);
        },
        nullptr);
  Play("expect headers Cut unavailable\nmenu L\nchoose Copy\nexpect selection Part\\L\nselect Part\nstart Paste");
  EXPECT_EQ(diary.Read(), "DeskLine");
  Play("select P\nstart Cut\nexpect selection \"\"\nundo");  // dead objects leave the selection by themselves
  EXPECT_EQ(Children(), "P L");
}

TEST_F(Desk, WhatIsDroppedIsMovedOrCopiedInOneStep) {
  Make("DeskPoint", "P");
  Make("DeskLine", "L");
  QORPathElement_var line = driver->ReadPath("L"), part = driver->ReadPath("Part");
  QORCommand widget;
  EXPECT_FALSE(qor::StartDrag(&widget, {line})) << "this editor lets nothing be dragged";
  Editor().SetDropSource(qor::Take(new QORCCPDropSource(&Editor())));
  Editor().SetDropTarget(qor::Take(new QORCCPDropTarget(&Editor())));
  auto drop = [&](int modifier, QORPathElement* where) {
    ASSERT_TRUE(qor::StartDrag(&widget, {line, modifier}));
    EXPECT_EQ(QORApplication::MainApplication()->DragState().source, &widget);
    constexpr unsigned all = QORDropCopy | QORDropMove;
    qor::EndDrag([&] { return where ? qor::AskDropTarget(&widget, where, qor::DragStep::Drop, all) : 0u; });
    EXPECT_FALSE(qor::IsDragging());
  };
  QORIContainer_var container = Part()->GetFeatContainer();
  auto count = [&] { return container->ListMembers("QORISpecObject").Size(); };
  drop(0, nullptr);
  EXPECT_EQ(count(), 3) << "over nothing";
  drop(QORInteractiveNotification::Toggle, part);
  EXPECT_EQ(count(), 4) << "with Ctrl one stays behind";
  Play("undo");
  EXPECT_EQ(Children(), "P L");
  drop(0, part);
  EXPECT_EQ(count(), 3);
  EXPECT_TRUE(QORISpecObject_var(line->GetLeafElement())->IsNull());
  Play("undo");
  EXPECT_EQ(Children(), "P L");
  ASSERT_TRUE(qor::StartDrag(&widget, {driver->ReadPath("L")}));
  Play("close");
  EXPECT_FALSE(qor::IsDragging()) << "its editor is gone";
}

// Three editors of properties; the second finds nothing to edit.
struct PageEditor : qor::Answers<qor::Object, QORIEditProperties> {
  QOR_CLASS(PageEditor, QORBaseUnknown)

  explicit PageEditor(const QORUnicodeString& name = "") : name(name) {}

  void ExtractFromSelection(QORListValQORBaseUnknown_var& out, const QORListValQORBaseUnknown_var& in) override {
    if (!(name == "EditB")) out = in;
  }

  void BuildEditor(QORDialog*) override {}

  void SetPropertyValue(const QORListValQORBaseUnknown_var&, int) override {}

  void CommitModification(const QORListValQORBaseUnknown_var&) override {}

  void CancelModification(const QORListValQORBaseUnknown_var&) override {}

  void CloseWindowFromEditor() override {}

  QORUnicodeString GetEditorTitle() override { return name; }

  void SetEditorSize(int& size) override { size = 1; }

  int GetUndoFromEditor() override { return 0; }

  QORUnicodeString name;
};
QOR_REGISTER(PageEditor, Implementation, "Test")
QOR_ANSWERS(PageEditor, QORIEditProperties)

struct PageFactory : qor::Answers<qor::Object, QORIDeskFactory> {
  QOR_CLASS(PageFactory, QORBaseUnknown)

  unsigned char Support(const QORUnicodeString& name) const override {
    asked = name;
    return name.SearchSubString("Edit") == 0;
  }

  QORBaseUnknown* Create(const QORUnicodeString& interfaceName) const override {
    return Hand(interfaceName, new PageEditor(asked));
  }

  mutable QORUnicodeString asked;
};
QOR_REGISTER(PageFactory, DataExtension, "Test", "QOREditorManager", "QOREditorManager2")
QOR_ANSWERS(PageFactory, QORIDeskFactory)

struct LineProperties : qor::Answers<qor::Object, QORIRootProperties> {
  QOR_CLASS(LineProperties, QORBaseUnknown)

  QORListValQORUnicodeString* GetListOfEditors() override {
    return new QORListValQORUnicodeString{"EditC", "EditB", "Unknown", "EditA"};
  }

  QORBaseUnknown* GetAssociatedObject() override { return nullptr; }
};
QOR_REGISTER(LineProperties, CodeExtension, "Test", "DeskLine")
QOR_ANSWERS(LineProperties, QORIRootProperties)

TEST_F(Desk, PropertyPagesComeInTheOrderOfTheObject) {
  QORBaseUnknown_var path = qor::Take(static_cast<QORBaseUnknown*>(new QORPathElement(Make("DeskLine", "L"))));
  std::string titles;
  for (auto& page : qor::FindPropertyPages({path})) titles += page.editor->GetEditorTitle().ToUtf8() + " ";
  EXPECT_EQ(titles, "EditC EditA ");
  EXPECT_TRUE(qor::FindOptionPages().empty());  // none of these is a page of options
}

// The same scenario with a screen that shows windows, paints and answers boxes itself.
TEST_F(Desk, AScreenChangesNothing) {
  const char* script =
      "new TestDesk\nshow command\nclick Part\nshow selection\nundo\nstart NewWindow\nshow headers\nclose";
  auto play = [&] {
    log.str("");
    std::istringstream lines(script);
    driver->Play(lines, "twice");
    return log.str();
  };
  std::string without = play();
  QORFrmWindow::GetMakers().viewer = [](QORFrmWindow* window) { return reinterpret_cast<QORViewer*>(window); };
  int painted = 0;
  QORApplication::MainApplication()->SetPainter([&] {
    if (auto* window = QORFrmLayout::GetCurrentLayout()->GetCurrentWindow()) painted += window->GetViewer() != nullptr;
  });
  EXPECT_EQ(play(), without);
  EXPECT_GT(painted, 0);
  QORApplication::MainApplication()->SetPainter(nullptr);
  QORFrmWindow::GetMakers() = {};
}
