// Widgets: what programs set stays silent, what users do is told once and in order.
#include "commands/history/turn.h"
#include "panels/QORComboColor.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgScrollBar.h"
#include "panels/QORDlgSpinner.h"
#include "panels/QORDlgTabContainer.h"
#include "panels/QORDlgToolBar.h"
#include "panels/testing/Office.h"

using Lines = std::vector<int>;

struct Widgets : Office {
  Widgets() : panel(new QORDlgDialog(window, "Panel")), frame(new QORDlgFrame(panel, "Frame")) {
    panel->SetVisibility(QORDialog::Shown);
  }

  // The frame hears what no widget below it keeps.
  template <class W>
  W* Add(const char* name) {
    auto* widget = new W(frame, name);
    ear.To(widget);
    return widget;
  }

  Ear ear;
  QORDlgDialog* panel;
  QORDlgFrame* frame;
};

TEST_F(Widgets, UsersAreHeardAndProgramsAreNot) {
  auto* editor = Add<QORDlgEditor>("Editor");
  auto* check = Add<QORDlgCheckButton>("Check");
  auto* combo = Add<QORDlgCombo>("Combo");
  auto* list = Add<QORDlgSelectorList>("List");
  auto* spinner = Add<QORDlgSpinner>("Spinner");
  auto* bar = Add<QORDlgScrollBar>("Bar");
  auto* tabs = Add<QORDlgTabContainer>("Tabs");
  auto *first = new QORDlgTabPage(tabs, "First"), *second = new QORDlgTabPage(tabs, "Second");
  for (auto* lines : std::initializer_list<QORDlgLines*>{combo, list})
    for (const char* text : {"a", "b", "c"}) lines->SetLine(text);

  struct {
    QORDialog* widget;
    std::function<void(int notify)> set;
    const char* told;  // when the program says so
    std::function<int()> act;
    const char* heard;
    const char* shown;  // afterwards
  } cases[] = {
      {editor, [&](int notify) { editor->SetText("x", notify); }, "Editor:Modify",
       [&] { return editor->UserType("y"); }, "Editor:Modify", "y"},
      {check, [&](int notify) { check->SetState(QORDlgCheckButton::On, notify); }, "Check:Modify",
       [&] { return check->UserPress(); }, "Check:Modify", "0"},
      {combo, [&](int notify) { combo->SetSelect(1, notify); }, "Combo:Select Combo:Modify",
       [&] { return combo->UserChoose({1}); }, "Combo:Select Combo:Modify", "b"},
      {list, [&](int notify) { list->SetSelect(1, notify); }, "List:Select",
       [&] {
         return list->UserChoose({2, 0});
       },
       "List:Select", "c | a"},
      {spinner, [&](int notify) { spinner->SetValue(2, notify); }, "Spinner:Modify",
       [&] { return spinner->UserStep(1); }, "Spinner:Modify", "3"},
      {bar, [&](int notify) { bar->SetPosition(2, notify); }, "Bar:Modify", [&] { return bar->UserType("100"); },
       "Bar:Modify", "100"},
      {tabs, [&](int notify) { tabs->SetSelectedPage(second, notify); }, "Tabs:Select",
       [&] { return tabs->UserChoose({0}); }, "Tabs:Select", "First"},
  };

  for (auto& [widget, set, told, act, heard, shown] : cases) {
    std::string name = widget->GetName().Characters();
    set(0);
    EXPECT_EQ(ear.Read(), "") << name;
    set(1);
    EXPECT_EQ(ear.Read(), told) << name;
    for (QORDialog* around : {widget, static_cast<QORDialog*>(frame), static_cast<QORDialog*>(panel)}) {
      around->SetSensitivity(QORDialog::Insensitive);
      EXPECT_FALSE(act()) << name;
      around->SetSensitivity(QORDialog::Sensitive);
      around->SetVisibility(QORDialog::Hidden);
      EXPECT_FALSE(act()) << name;
      around->SetVisibility(QORDialog::Shown);
    }
    EXPECT_EQ(ear.Read(), "") << name;
    EXPECT_TRUE(act()) << name;
    EXPECT_EQ(ear.Read(), heard) << name;
    EXPECT_EQ(widget->GetShownValue(), shown);
  }
  EXPECT_TRUE(editor->UserType("y"));  // nothing new
  EXPECT_TRUE(check->UserCheck(0));
  EXPECT_EQ(ear.Read(), "");
  EXPECT_TRUE(combo->UserChoose({1}));  // but the same line is a choice
  EXPECT_TRUE(combo->UserPress());
  EXPECT_TRUE(list->UserPress());
  EXPECT_TRUE(editor->UserPress());
  EXPECT_EQ(ear.Read(), "Combo:Select Combo:Modify Combo:Drop List:Activate Editor:Activate");
  EXPECT_FALSE(check->UserType("x"));
  EXPECT_FALSE(bar->UserType("101"));
  EXPECT_FALSE(combo->UserChoose({3}));
  editor->SetMaximumTextLength(3);
  EXPECT_FALSE(editor->UserType("long"));
  EXPECT_FALSE((new QORDlgEditor(frame, "", QORDlgEditor::ReadOnly))->UserType("x"));

  auto* hidden = new QORDlgPushButton(second, "Button");
  EXPECT_FALSE(hidden->UserPress());  // its page is not the one shown
  tabs->UserChoose({1});
  EXPECT_TRUE(hidden->UserPress());
  EXPECT_FALSE(first->IsShown());
}

TEST_F(Widgets, OneRadioButtonIsOn) {
  auto *a = Add<QORDlgRadioButton>("A"), *b = Add<QORDlgRadioButton>("B"), *c = Add<QORDlgRadioButton>("C");
  auto* elsewhere = new QORDlgRadioButton(panel, "D");
  elsewhere->SetState(QORDlgRadioButton::On);
  a->SetState(QORDlgRadioButton::On);
  b->SetState(QORDlgRadioButton::On);
  EXPECT_EQ(ear.Read(), "");

  struct Reader : Ear {  // both have changed when the first one tells

    void Look(QORCommand*, QORNotification*, void* data) {
      for (auto* radio : *static_cast<std::vector<QORDlgRadioButton*>*>(data)) heard += radio->IsOn() ? "1" : "0";
    }
  } reader;

  std::vector<QORDlgRadioButton*> all{a, b, c};
  reader.AddAnalyseNotificationCB(b, b->GetModifyNotification(), &Reader::Look, &all);
  EXPECT_TRUE(c->UserPress());
  EXPECT_EQ(ear.Read(), "B:Modify C:Modify");
  EXPECT_EQ(reader.Read(), "001");
  EXPECT_TRUE(c->UserPress());
  EXPECT_FALSE(c->UserCheck(0));
  EXPECT_EQ(ear.Read(), "");
  EXPECT_TRUE(elsewhere->IsOn());
}

TEST_F(Widgets, ListsKeepTheirSelectionWhenLinesGo) {
  auto *list = Add<QORDlgMultiList>("List"), *status = Add<QORDlgMultiList>("Status");
  status->Synchronize(list);
  for (const char* name : {"one", "two", "three"}) {
    list->SetColumnItem(0, name);
    list->SetColumnItem(1, "KO");
  }
  list->SetColumnItem(1, "OK", 2, QORDlgMultiList::Replace);
  list->SetFirstLine(2);
  EXPECT_EQ(status->GetFirstLine(), 2);
  Lines rows{2, 0, 7, 2};
  list->SetSelect(rows.data(), 4);
  EXPECT_EQ(list->GetSelectedLines(), (Lines{2, 0}));
  list->DeleteLine(0);
  EXPECT_EQ(list->GetSelectedLines(), (Lines{1}));
  EXPECT_EQ(list->GetColumnItem(0, 1), "three");
  EXPECT_EQ(list->GetColumnItem(1, 1), "OK");
  list->ClearLines();
  EXPECT_EQ(list->GetSelect(), -1);
  EXPECT_EQ(list->GetLineCount(), 0);
  list->SetLine("first", 0, QORDlgMultiList::Replace);  // makes the line
  EXPECT_EQ(list->GetLineCount(), 1);

  QORComboColor colors(frame, "Colors", 0, 255, 0, 0);
  int red, green, blue, lines = colors.GetLineCount();
  colors.SetSelectedColor(1, 2, 3);
  colors.GetSelectedColor(red, green, blue);
  EXPECT_EQ((Lines{red, green, blue}), (Lines{1, 2, 3}));
  EXPECT_EQ(colors.GetLineCount(), lines + 1);
}

TEST_F(Widgets, SpinnersKeepTheirNumberBehindTheText) {
  auto* spinner = Add<QORDlgSpinner>("Spinner");
  spinner->SetRange(0, 10000, 1000);
  spinner->SetFormat("%.0f %ms");
  spinner->SetValue(999.7);
  EXPECT_EQ(spinner->GetText(), "1000 ms");
  EXPECT_TRUE(spinner->UserType("1000"));  // what the text shows already
  EXPECT_EQ(spinner->GetValue(), 999.7);
  for (const char* wrong : {"", "fast", "1500 s", "-1", "10001", "nan"}) {
    spinner->UserType(wrong);
    EXPECT_EQ(spinner->GetText(), wrong) << "it stays to be mended";
    EXPECT_FALSE(panel->GetFault().IsEmpty()) << wrong;
  }
  panel->GetOKButton()->SetVisibility(QORDialog::Shown);
  Ear dialog;
  dialog.To(panel);
  panel->GetOKButton()->UserPress();
  EXPECT_EQ(dialog.Read(), "") << "it stays open";
  spinner->UserType("1000 ms");
  panel->GetOKButton()->UserPress();
  EXPECT_EQ(dialog.Read(), "Panel:OK");
  EXPECT_EQ(spinner->GetValue(), 999.7);
  EXPECT_TRUE(spinner->UserType("1500 ms"));
  EXPECT_EQ(spinner->GetValue(), 1500);
  EXPECT_TRUE(spinner->UserStep(-2000));
  EXPECT_EQ(spinner->GetValue(), 0);
  EXPECT_EQ(ear.Read(), "Spinner:Modify Spinner:Modify");
}

struct MenuOwner : Ear {
  explicit MenuOwner(QORDlgContextualMenu* menu) : menu(menu) {
    AddAnalyseNotificationCB(menu, menu->GetVisibilityNotification(), &MenuOwner::Fill);
  }

  void Fill(QORCommand*, QORNotification*, void*) {
    To(new QORDlgPushItem(menu, "Coordinates"));
    new QORDlgPushItem(menu, "Nothing", QORDialog::Insensitive);
  }

  QORDlgContextualMenu* menu;
};

TEST_F(Widgets, MenusAreFilledWhenTheyOpen) {
  auto* menu = new QORDlgContextualMenu(Add<QORDlgSelectorList>("List"), "Menu");
  MenuOwner owner(menu);
  for (int time = 1; time <= 2; ++time) {
    Play("press Panel/Menu\npress Panel/Menu/Coordinates");
    EXPECT_EQ(owner.Read(), "Coordinates:Activate");
    EXPECT_EQ(menu->GetWidgets().size(), 2u);
  }
  EXPECT_FALSE(Try("press Panel/Menu/Coordinates")) << "the menu has closed";
  menu->UserPress();
  EXPECT_FALSE(Try("press Panel/Menu/Nothing"));
}

TEST_F(Widgets, AreFoundByTheirNames) {
  std::vector<QORDialog*> lines;
  for (const char* name : {"Origin", "XAxis"}) {
    auto* selection = new QORDlgFrame(frame, "Selection");
    new QORDlgLabel(selection, name);
    lines.push_back(new QORDlgSelectorList(selection, "List"));
  }

  struct {
    const char* path;
    QORDialog* found;
  } cases[] = {{"List", lines[0]},
               {"Frame/List#2", lines[1]},
               {"Selection#2/List", lines[1]},
               {"Selection#2/XAxis", lines[1]->GetParent()->GetWidgets()[0]},
               {"Selection/XAxis", lines[1]->GetParent()->GetWidgets()[0]},  // whichever has one
               {"Selection#1/XAxis", nullptr},
               {"Selection#3", nullptr},
               {"Panel", nullptr},
               {"OK", panel->GetOKButton()}};

  for (auto& [path, found] : cases) EXPECT_EQ(panel->Find(path), found) << path;
  // Of two dialogs with one name the user means the one he sees.
  panel->SetVisibility(QORDialog::Hidden);
  auto* again = new QORDlgDialog(window, "Panel");
  again->Present(1);
  EXPECT_EQ(QORDialog::FindAnywhere("Panel/Close"), again->GetCloseButton());
  EXPECT_EQ(QORDialog::FindAnywhere("Panel/Frame"), frame);
}

TEST_F(Widgets, TextsComeFromTheNearestResource) {
  auto* label = new QORDlgLabel(frame, "Label");
  EXPECT_EQ(label->GetTitle(), "Label");
  panel->AddResourcePath("QORParameterDialogs", "RenameParm");
  EXPECT_EQ(label->GetTitle(), "Name:");
  EXPECT_EQ(panel->GetTitle(), "Rename");
  EXPECT_EQ(panel->GetResourceValueFromKey("Label.Title"), "Name:");
  EXPECT_EQ(panel->GetResourceFromKey("More", "More>"), "More>");
  label->SetTitle("");
  EXPECT_EQ(label->GetTitle(), "");

  struct Named : QORDlgFrame {  // with a file of its own
    using QORDlgFrame::QORDlgFrame;

    const char* GetResourceFilename(int level) override {
      return level ? QORDlgFrame::GetResourceFilename(level - 1) : "QORParameterDialogs";
    }
  };

  auto* named = new Named(panel, "Parameters");
  EXPECT_EQ(named->GetTitle(), "Formulas");
  EXPECT_EQ((new QORDlgLabel(named, "NoParameter"))->GetResourceValueFromKey("Title", "none"), "none");
  EXPECT_EQ((new QORDlgDialog(named, "RenameParm"))->GetTitle(), "Rename");
}

TEST_F(Widgets, WindowsSpeakForThemselves) {
  EXPECT_FALSE(panel->UserPress());
  EXPECT_FALSE(Try("press Panel/OK")) << "nobody listens and no style asks for it";
  ear.AddAnalyseNotificationCB(panel, panel->GetOKNotification(), &Ear::Hear);
  auto* styled = new QORDlgDialog(panel, "Styled", 0x1000c01);
  ear.To(styled);
  styled->SetVisibility(QORDialog::Shown);
  panel->SetSensitivity(QORDialog::Insensitive);  // as while a dialog is open below it
  Play("press Styled/OK\npress Styled/Cancel\npress Styled/Close");
  EXPECT_EQ(ear.Read(), "Styled:OK Styled:Cancel Styled:Close") << "and the panel is not pressed with it";
  EXPECT_FALSE(Try("press Styled/Apply"));
  panel->SetSensitivity(QORDialog::Sensitive);
  Play("press Panel/OK\nexpect panel \"Panel Styled\"");  // closing is up to the commands
  EXPECT_EQ(ear.Read(), "Panel:OK");

  struct {
    unsigned long style;
    const char* closed;
  } boxes[] = {{0x4140200, "Box:OK"}, {0x4240200, "Box:Cancel"}, {0x8840200, "Box:No"}};

  for (auto& [style, closed] : boxes) {
    auto* box = new QORDlgNotify(window, "Box", style);
    ear.To(box);
    box->SetVisibility(QORDialog::Shown);
    Play("press Box/Close");
    EXPECT_EQ(ear.Read(), closed);
    delete box;
  }
}

// A box stops everything until it is answered: by the script, else with 1. Its text goes to the log.
TEST_F(Widgets, BoxesNeverWaitForEver) {
  QORDlgNotify box(window, "Box", QORDlgNotify::Question | QORDlgNotify::YesNo);
  EXPECT_EQ(box.DisplayBlocked("Delete it?", "Question"), QORDlgNotify::Agreed);
  Try("answer 2");
  EXPECT_EQ(box.DisplayBlocked("Really?", "Question"), QORDlgNotify::Refused);
  EXPECT_EQ(log.str(), "box \"Question\": Delete it? -> 1\nbox \"Question\": Really? -> 2\n");
  EXPECT_EQ(Read("boxes"), "Delete it? | Really?");
  std::istringstream empty;
  EXPECT_FALSE(driver->Play(empty, "test")) << "nobody expected the first box";
}

TEST_F(Widgets, FilesAreChosenByPathOrName) {
  auto* file = new QORDlgFile(window, "Files");
  file->SetVisibility(QORDialog::Shown);
  file->SetDirectory("/movies");
  EXPECT_EQ(file->GetSelectionCount(), 0);
  Play("set Files take1.avi\nexpect panel Files /movies/take1.avi\nset Files /other/take2.avi");
  EXPECT_EQ(file->GetDirectory(), "/other");
  file->SetDirectoryOnly();
  Play("set Files /movies\nexpect panel Files /movies");
}

// Widgets belong to their panel whatever command is their father; windows go with the first of both.
TEST_F(Widgets, EachIsDeletedOnce) {
  auto* command = new Ear;
  auto* combo = Add<QORDlgCombo>("Combo");
  qor::Weak<QORDialog> keptCombo = combo, dialog = new QORDlgToolBar(panel, "Bar");
  combo->SetLine("a");
  combo->SetFather(command);
  dialog->SetFather(command);

  struct Frame : Ear {
  } around;

  around.AddAnalyseNotificationCB(frame, combo->GetSelectNotification(), &Ear::Hear);
  combo->UserChoose({0});
  EXPECT_EQ(around.Read(), "") << "the father among the commands hears it instead";
  delete command;
  EXPECT_TRUE(keptCombo);
  EXPECT_FALSE(dialog);
  auto* other = new Ear;
  combo->SetFather(other);
  panel->RequestDelayedDestruction();
  panel->RequestDelayedDestruction();
  qor::Turn::Get().Input([] {});  // at the end of a turn
  EXPECT_FALSE(keptCombo);
  delete other;
}

TEST_F(Widgets, AttachmentsBecomeGridCells) {
  auto add = [&](const char* name) { return new QORDlgFrame(frame, name); };
  auto *label = add("Label"), *line = add("Line"), *grid = add("Grid"), *rest = add("Rest");
  frame->SetHorizontalAttachment(0, QORDialog::MiddleSide,
                                 {label, line});  // a title with a line behind it up to the border
  frame->SetVerticalAttachment(1, QORDialog::NearSide, {line});
  frame->SetVerticalAttachment(2, QORDialog::FarSideToo, {line});
  grid->SetCell({.row = 3, .column = 2, .rowSpan = 2});
  frame->AttachFourSides(rest);
  using Cell = QORDlgCell;
  std::vector<std::pair<QORDialog*, Cell>> expected{
      {grid, {3, 2, 2, 1, 10}}, {label, {0, 0, 1, 1, 10}}, {line, {0, 1, 1, 1, 14}}, {rest, {5, 0, 1, 1, 30}}};
  EXPECT_EQ(frame->GetLayout(), expected);

  auto *main = new QORDlgFrame(panel, "Main"), *more = new QORDlgFrame(panel, "More");
  panel->SetHorizontalAttachment(0, QORDialog::NearSide, {main, more});
  panel->SetHorizontalAttachment(10, QORDialog::FarSideToo, {main, more});
  panel->SetVerticalAttachment(0, QORDialog::NearSide, {main});
  panel->SetVerticalAttachment(1, QORDialog::FarSide, {main, more});
  auto cellOf = [&](QORDialog* widget) {
    for (auto& [one, cell] : panel->GetLayout())
      if (one == widget) return cell;
    return Cell{.row = -1};
  };
  EXPECT_EQ(cellOf(main), (Cell{0, 0, 1, 1, 30}));
  EXPECT_EQ(cellOf(more), (Cell{0, 1, 1, 1, 26}));
  panel->RemoveHorizontalAttachment(0, {more});
  delete main;
  EXPECT_EQ(cellOf(more).row, 0);
}
