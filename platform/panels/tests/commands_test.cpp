// Commands with panels, played as a user would: words of scenarios, pages of properties and options, paste special.
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/frame/QORIRootProperties.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/workshops/factory.h"
#include "features/QORIContainer.h"
#include "knowledge/QORParmDictionary.h"
#include "panels/QORCkeUnitFrame.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgToolBar.h"
#include "panels/QOREditor.h"
#include "panels/QOREditorFactory.h"
#include "panels/QOREditorManager.h"
#include "panels/QOREditorPage.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"
#include "panels/testing/Office.h"

// Makes parameters of a chosen kind and size. OK asks back when the size is 0.
struct MakerCommand : QORStateCommand {
  MakerCommand() : QORStateCommand("Maker") {}

  void BuildGraph() override {
    panel = new QORFrmDialog(qor::MainWindow(), "MakerPanel", 0x41A00);
    panel->SetFather(this);
    kinds = new QORDlgSelectorList(panel, "Kinds");
    for (const char* kind : {"Width", "Height"}) kinds->SetLine(kind);
    kinds->SetSelect(0);
    size = new QORCkeUnitFrame(panel, "Size", QORParmDictionary::FindMagnitude("Length"));
    twice = new QORDlgCheckButton(panel, "Twice");
    for (auto** agent : {&ok, &cancel, &picked}) *agent = new QORDialogAgent;
    ok->AcceptOnNotify(panel, panel->GetOKNotification());
    cancel->AcceptOnNotify(panel, panel->GetCancelNotification());
    cancel->AcceptOnNotify(panel, panel->GetWindowCloseNotification());
    picked->AcceptOnNotify(kinds, kinds->GetSelectNotification());
    auto* edit = GetInitialState("Edit");
    for (QORCommand* agent : std::initializer_list<QORCommand*>{ok, cancel, picked, panel}) edit->AddDialogAgent(agent);
    AddTransition(edit, edit, IsOutputSetCondition(picked), Action(&MakerCommand::Suggest));
    AddTransition(edit, nullptr, AndCondition(IsOutputSetCondition(ok), Condition(&MakerCommand::IsRight)),
                  Action(&MakerCommand::Make));
    AddTransition(edit, GetCancelState(), IsOutputSetCondition(cancel));
  }

  int Cancel(QORCommand*, QORNotification*) override {
    for (auto* agent : {ok, cancel, picked}) agent->RequestDelayedDestruction();
    return 0;
  }

  unsigned char Suggest(void*) {
    size->SetValue(kinds->GetSelect() ? 0.02 : 0.01);
    return 1;
  }

  unsigned char IsRight(void*) {
    if (size->GetValue() > 0) return 1;
    QORDlgNotify box(panel, "Nothing", QORDlgNotify::Warning);
    box.DisplayBlocked("It has no size", "Maker");
    return 0;
  }

  unsigned char Make(void*) {
    QORISpecObject_var part = QORFrmEditor::GetCurrentEditor()->GetUIActiveObject().GetLeafElement();
    QORICkeParmFactory_var factory = part->GetFeatContainer();
    for (int i = 0; i <= twice->IsOn(); ++i)
      QORIParmPublisher_var(part)->Append(factory->MakeLength(kinds->GetSelectedText(), size->GetValue()));
    return 1;
  }

  QORFrmDialog* panel;
  QORDlgSelectorList* kinds;
  QORCkeUnitFrame* size;
  QORDlgCheckButton* twice;
  QORDialogAgent *ok, *cancel, *picked;
};
QOR_COMMAND(MakerCommand)

struct Commands : Office {
  Commands() {
    if (!QORCommandHeader::GetHeaderFromList("Maker")) new QORCommandHeader("Maker", "panels_tests", "MakerCommand");
    Open();
  }

  std::string Parameters() {
    std::string text;
    for (const auto& parameter : QORParmDictionary::VisibleParms(QORIParmPublisher_var(Part()), true))
      text += (text.empty() ? "" : " ") + (parameter->Name() + "=" + parameter->AsShown()).ToUtf8();
    return text;
  }
};

TEST_F(Commands, AScenarioDrivesAPanel) {
  Play(
      "start Maker\nexpect panel MakerPanel\nanswer 1\npress MakerPanel/OK\nexpect boxes \"It has no size\"\n"
      "expect state Edit\nline MakerPanel/Kinds Height\nexpect panel MakerPanel/Size 20mm\n"
      "set MakerPanel/Size 0.5in\ncheck MakerPanel/Twice\npress MakerPanel/OK\n"
      "expect command SelectHeader\nexpect panel \"\"");
  EXPECT_EQ(Parameters(), "Height=12.7mm Height=12.7mm");
  Play("undo");
  EXPECT_EQ(Parameters(), "");
  Play("start Maker\npress MakerPanel/Close\nexpect command SelectHeader");
  for (const char* wrong : {"press MakerPanel/OK", "press", "line MainWindow 1", "set MainWindow"})
    EXPECT_FALSE(Try(wrong)) << wrong;
}

TEST_F(Commands, TheMouseSelectsLinesAndOpensTheirMenu) {
  Ear ear;
  auto* panel = new QORDlgDialog(window, "Panel");
  auto* list = new QORDlgMultiList(panel, "List");
  for (const char* line : {"a", "b", "c", "d"}) list->SetColumnItem(0, line);
  for (const char* line : {"1", "2", "3", "4"}) list->SetColumnItem(1, line);
  auto* menu = new QORDlgContextualMenu(list, "Menu");
  ear.To(list);
  ear.To(menu);
  panel->Present(1);
  Play(R"(
expect lines Panel/List "
a | 1
b | 2
c | 3
d | 4"
click b of Panel/List
click d of Panel/List with shift
expect panel Panel/List "b | c | d"
click c of Panel/List with ctrl
expect panel Panel/List "b | d"
doubleclick a of Panel/List
expect panel Panel/List a
menu a of Panel/List
)");
  std::string heard = ear.Read();
  EXPECT_NE(heard.find("List:Activate"), std::string::npos) << heard;
  EXPECT_TRUE(heard.ends_with("Menu:Visibility")) << heard;
  for (const char* wrong : {"click e of Panel/List", "click a of Panel/Menu", "click a of Nowhere", "choose Finish"})
    EXPECT_FALSE(Try(wrong)) << wrong;
}

// Adds to the menu that the user opens on an object.
struct MenuCommand : QORCommand {
  MenuCommand() : QORCommand(nullptr, "Menu", QORCommandExclusive) {}

  int AnalyseNotification(QORCommand*, QORNotification* notification) override {
    if (auto* context = dynamic_cast<QORContext*>(notification)) {
      auto* item = new QORDlgPushItem(dynamic_cast<QORDialog*>(context->GetContextualMenu()), "Finish");
      AddAnalyseNotificationCB(item, item->GetActivateNotification(), &MenuCommand::Finish);
    }
    return 0;
  }

  void Finish(QORCommand*, QORNotification*, void*) { RequestDelayedDestruction(); }
};
QOR_COMMAND(MenuCommand)

TEST_F(Commands, TheFrameHasItsWindowsAndMenus) {
  if (!QORCommandHeader::GetHeaderFromList("Menu")) new QORCommandHeader("Menu", "panels_tests", "MenuCommand");
  Play("start Menu\nmenu Part\nchoose Finish\nexpect command SelectHeader\nexpect menu");
  qor::Weak<QORDialog> frame = QORFrmLayout::GetCurrentLayout()->GetCurrentWindow()->GetViewerFrame();
  ASSERT_TRUE(frame);
  new QORDlgToolBar(frame, "Bar");
  Play("expect panel Bar\nclose");
  EXPECT_FALSE(frame);
}

// ---- pages

static std::string diary;

static void Note(const std::string& entry) { diary += (diary.empty() ? "" : " ") + entry; }

static std::string ReadDiary() { return std::exchange(diary, {}); }

// Writes its number into every parameter of the part, one after the other.
class SizeEditor : public QOREditor {
  QOR_CLASS(SizeEditor, QOREditor)

  void ExtractFromSelection(QORListValQORBaseUnknown_var& out, const QORListValQORBaseUnknown_var& in) override {
    for (const auto& path : in) out.Append(static_cast<QORPathElement*>(path->GetImpl())->GetLeafElement());
  }

  void BuildEditor(QORDialog* page) override {
    Note("build");
    size = new QORCkeUnitFrame(page, "Size", QORParmDictionary::FindMagnitude("Length"));
  }

  void SetPropertyValue(const QORListValQORBaseUnknown_var&, int) override { size->SetValue(0.001); }

  void CommitModification(const QORListValQORBaseUnknown_var& parts) override {
    Note("commit");
    for (const auto& parameter : QORParmDictionary::VisibleParms(parts[1], true)) parameter->PutReal(size->GetValue());
  }

  void CancelModification(const QORListValQORBaseUnknown_var&) override { Note("cancel"); }

  void CloseWindowFromEditor() override { Note("close"); }

  QORUnicodeString GetEditorTitle() override { return "Size"; }

 private:
  QORCkeUnitFrame* size = nullptr;
};
QOR_REGISTER(SizeEditor, Implementation, "Test")
QOR_ANSWERS(SizeEditor, QORIEditProperties)

// Also a page of options, which writes at once.
class OtherEditor : public QOREditor {
  QOR_CLASS(OtherEditor, QOREditor)

  void ExtractFromSelection(QORListValQORBaseUnknown_var& out, const QORListValQORBaseUnknown_var& in) override {
    out = in;
  }

  void BuildEditor(QORDialog* page) override { Note(dynamic_cast<QOREditorPage*>(page) ? "other" : "no page"); }

  void SetUserSettingsValue() override { Note("show"); }

  int CommitModification() override {
    Note("commit");
    return 0;
  }

  int CancelModification() override {
    Note("cancel");
    return 0;
  }

  int ResetUserSettingsValue() override {
    Note("reset");
    return 0;
  }

  void CommitModification(const QORListValQORBaseUnknown_var&) override { Note("other commit"); }

  void CloseWindowFromEditor() override { Note("close"); }

  QORUnicodeString GetEditorTitle() override { return "Other"; }
};
QOR_REGISTER(OtherEditor, Implementation, "Test")
QOR_ANSWERS(OtherEditor, QORIEditProperties)
QOR_ANSWERS(OtherEditor, QORIUserSettings)

class QORISizeFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORISizeFactory, QORIGenericFactory, "3f1f9fb0-6a3d-4a8e-9a0e-0d6f5c1b2a01", "Test")
};

template <class Editor>
struct FactoryOf : qor::Answers<QOREditorFactory, QORISizeFactory> {
  FactoryOf() : Answers(Editor::ClassName()) {}
};

struct SizeFactory : FactoryOf<SizeEditor> {
  QOR_CLASS(SizeFactory, QOREditorFactory)
};

struct OtherFactory : FactoryOf<OtherEditor> {
  QOR_CLASS(OtherFactory, QOREditorFactory)
};
QOR_REGISTER(SizeFactory, DataExtension, "Test", "QOREditorManager")
QOR_ANSWERS(SizeFactory, QORISizeFactory)
QOR_REGISTER(OtherFactory, DataExtension, "Test", "QOREditorManager", "QOREditorManager2")
QOR_ANSWERS(OtherFactory, QORISizeFactory)

struct OfficeProperties : qor::Answers<qor::Object, QORIRootProperties> {
  QOR_CLASS(OfficeProperties, QORBaseUnknown)

  QORListValQORUnicodeString* GetListOfEditors() override {
    return new QORListValQORUnicodeString{"SizeEditor", "OtherEditor"};
  }

  QORBaseUnknown* GetAssociatedObject() override { return nullptr; }
};
QOR_REGISTER(OfficeProperties, CodeExtension, "Test", "OfficePart")
QOR_ANSWERS(OfficeProperties, QORIRootProperties)

TEST_F(Commands, OneApplyOfPropertiesIsOneStep) {
  for (const char* name : {"a", "b"}) Publish(Factory()->MakeLength(name, 0.1));
  Play(
      "start OpenProperty\nexpect panel \"\"\nexpect prompt \"Select the object whose properties you want to see\"\n"
      "escape\nselect Part\nstart OpenProperty\nexpect panel Properties/Pages Size\nset Properties/Size/Editor/Size 5\n"
      "press Properties/Apply\nset Properties/Size/Editor/Size 6\npress Properties/Apply");
  EXPECT_EQ(ReadDiary(), "build commit commit") << "a page that was never shown takes no part";
  EXPECT_EQ(Parameters(), "a=6mm b=6mm");
  Play("line Properties/Pages Other\npress Properties/OK\nexpect panel \"\"\nexpect command SelectHeader");
  EXPECT_EQ(ReadDiary(), "other commit other commit close close");
  Play("undo");
  EXPECT_EQ(Parameters(), "a=5mm b=5mm");
  Play("undo");
  EXPECT_EQ(Parameters(), "a=100mm b=100mm");
  Play("start OpenProperty\npress Properties/Cancel\nstart OpenProperty\nstart Maker\nexpect panel MakerPanel\nescape");
  EXPECT_EQ(ReadDiary(), "build cancel close build cancel close") << "another command cancels the dialog";

  auto* manager = QOREditorManager::GetEditorManager();
  manager->SetNormalMode();
  EXPECT_EQ(manager->GetEditorNbr(), 3) << "these two and the graphic properties";
  EXPECT_TRUE(manager->GetEditor(3));
  EXPECT_FALSE(manager->GetEditor(4));
}

TEST_F(Commands, OptionsOpenBesideTheRunningCommand) {
  Play(
      "start Maker\nstart Options\nexpect panel \"MakerPanel Options\"\npress Options/Reset\npress Options/OK\n"
      "start Options\npress Options/Close\nexpect state Edit\npress MakerPanel/Cancel");
  EXPECT_EQ(ReadDiary(), "other show reset show commit close other show cancel close");
}

TEST_F(Commands, PasteSpecialOffersTheFormatsThatFit) {
  Publish(Factory()->MakeLength("a", 0.1));
  Play("select a\nstart Copy\nselect Part\nstart PasteSpecial\nexpect panel PasteSpecial");
  auto* formats = dynamic_cast<QORDlgSelectorList*>(QORDialog::FindAnywhere("PasteSpecial/Formats"));
  ASSERT_TRUE(formats);
  EXPECT_GE(formats->GetLineCount(), 1);
  Play("press PasteSpecial/OK\nexpect panel \"\"");
  QORIContainer_var container = Part()->GetFeatContainer();
  EXPECT_EQ(container->ListMembers("QORICkeParm").Size(), 2);
  Play("undo\nstart PasteSpecial\npress PasteSpecial/Cancel");
  EXPECT_EQ(container->ListMembers("QORICkeParm").Size(), 1);
}
