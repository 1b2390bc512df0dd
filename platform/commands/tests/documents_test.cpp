// The File menu: what it asks, and that nothing of the user's gets lost.
#include <filesystem>

#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/menus.h"
#include "commands/tests/Desk.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"

struct FileTest : Desk {
  FileTest()
      : folder(std::filesystem::temp_directory_path() /
               (testing::UnitTest::GetInstance()->current_test_info()->name() + std::to_string(getpid()))) {
    std::filesystem::create_directory(folder);
  }

  ~FileTest() override {
    while (!QORFrmLayout::GetCurrentLayout()->GetWindows().empty()) Play("close");
    std::filesystem::remove_all(folder);
  }

  std::string File(const char* name) { return folder / name; }

  static std::string Titles() {
    std::string titles;
    for (QORFrmWindow* window : QORFrmLayout::GetCurrentLayout()->GetWindows())
      qor::AddToList(titles, window->GetTitle().ToUtf8());
    return titles;
  }

  void Change(const char* name) {
    QORApplication::MainApplication()->Input([&] { Make("DeskPoint", name); });
  }

  const std::filesystem::path folder;
};

TEST_F(FileTest, KeepsWhatTheUserDidNotSave) {
  Play("close\nanswer 1 TestDesk\nstart New");
  EXPECT_EQ(Titles(), "TestDesk1.TestDesk");
  EXPECT_EQ(Read("headers Undo"), "unavailable") << "the first content of a document is no step";
  Change("P");
  EXPECT_EQ(Titles(), "TestDesk1.TestDesk *");
  EXPECT_EQ(Read("headers Undo"), "available");

  Play("answer 2\nstart Close");
  EXPECT_EQ(Titles(), "TestDesk1.TestDesk *");
  Play("answer 1 Save\nanswer 2\nstart Close");  // it has no file yet, and he names none
  EXPECT_EQ(Titles(), "TestDesk1.TestDesk *");
  Play("answer 1 Save\nanswer 1 " + File("A") + "\nstart Close\nexpect headers Save unavailable");
  EXPECT_EQ(Titles(), "");

  Play("answer 1 " + File("A.TestDesk") + "\nstart Open");
  EXPECT_EQ(Titles(), "A.TestDesk");
  EXPECT_EQ(Children(), "P");
  Change("Q");
  Play("answer 1 Discard\nstart Close\nopen " + File("A.TestDesk"));
  EXPECT_EQ(Children(), "P");
}

TEST_F(FileTest, OverwritesAndQuitsOnlyWhenAskedTo) {
  Play("save " + File("A.TestDesk") + "\nnew TestDesk " + File("B.TestDesk") + "\nsave");
  Change("P");
  Play("answer 1 " + File("C.TestDesk") + "\nstart SaveAs");
  EXPECT_EQ(Titles(), "A.TestDesk, C.TestDesk");
  // Once he thinks better of it, once not.
  Play("answer 1 " + File("B.TestDesk") + "\nanswer 2\nanswer 1 " + File("B.TestDesk") +
       "\nanswer 1 Overwrite\nstart SaveAs");
  EXPECT_EQ(Titles(), "A.TestDesk, B.TestDesk");

  Change("Q");
  QORFrmLayout::GetCurrentLayout()->SetCurrentWindow(QORFrmLayout::GetCurrentLayout()->GetWindows()[0]);
  Change("R");
  Play("answer 1 Discard\nanswer 2\nstart Quit");
  EXPECT_EQ(Titles(), "A.TestDesk *, B.TestDesk *") << "Cancel keeps all";
  EXPECT_FALSE(QORApplication::MainApplication()->IsEnded());
  Play("answer 1 Save\nanswer 1 Save\nstart Quit");
  EXPECT_TRUE(QORApplication::MainApplication()->IsEnded());
  Play("open " + File("B.TestDesk"));
  EXPECT_EQ(Children(), "P Q");
}

TEST_F(FileTest, TellsWhyAFileCannotBeWrittenOrRead) {
  Play("answer 1 TestDesk\nstart New");
  Change("P");
  Play("answer 1 Save\nanswer 1 " + File("missing/A.TestDesk") + "\nstart Close");
  EXPECT_THAT(Read("message"), testing::EndsWith("missing/A.TestDesk\" cannot be written."));
  EXPECT_THAT(Titles(), testing::EndsWith("*"));
  Play("answer 1 " + File("nothing") + "\nstart Open");
  EXPECT_THAT(Read("message"), testing::EndsWith("nothing\" cannot be read."));
  Play("save " + File("A.TestDesk") + "\nnew TestDesk");
  EXPECT_FALSE(driver->Do("save " + File("A.TestDesk")));
  EXPECT_THAT(log.str(), testing::HasSubstr("A.TestDesk\" is open."));
}

static std::string Outline(const std::vector<qor::MenuEntry>& entries) {
  std::string text;
  for (const auto& entry : entries) {
    text += text.empty() ? "" : " ";
    text += entry.IsLine() ? "|" : entry.title.ToUtf8();
    if (!entry.below.empty()) text += "(" + Outline(entry.below) + ")";
  }
  return text;
}

// A window on materials adds its commands while it is current.
TEST_F(FileTest, MenusFollowWorkshopAndWindow) {
  auto titles = [] {
    std::string text;
    for (const auto& menu : qor::ListMenus()) text += menu.title.ToUtf8() + " ";
    return text;
  };
  EXPECT_EQ(titles(), "File Edit View DeskWorkshop Tools Window ");
  QORFrmWindowCommand line("LineOnly", "A Line", "INSERT");
  long before = QORCmdAccess::GetLastRevision();
  line.AddToMenu();
  EXPECT_GT(QORCmdAccess::GetLastRevision(), before);
  EXPECT_EQ(titles(), "File Edit View Insert DeskWorkshop Tools Window ");
  EXPECT_EQ(Outline(qor::ListMenus()[3].below), "A Line");
  line.RemoveFromMenu();
  EXPECT_EQ(titles(), "File Edit View DeskWorkshop Tools Window ");

  auto* frame = QORApplicationFrame::GetFrame();
  EXPECT_THAT(Outline(qor::ListMenus()[2].below), testing::EndsWith("Workbenches(DeskWorkshop AddedBench)"));
  QORCommandHeader::GetHeaderFromList("DeskWorkshop AddedBench")->UserStart();
  EXPECT_EQ(frame->GetWorkshop("DeskWorkshop")->GetCurrentWorkbench()->GetName(), "AddedBench");
  QORCommandHeader::GetHeaderFromList("DeskWorkshop DeskWorkshop")->UserStart();
  EXPECT_EQ(qor::ListToolbars()[0].title, "Standard");
  EXPECT_TRUE(qor::ListToolbars()[0].shown);
  frame->ShowPalette("Standard", 0);
  EXPECT_FALSE(qor::ListToolbars()[0].shown);
}
