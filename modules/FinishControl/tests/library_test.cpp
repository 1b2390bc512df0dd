// Windows on libraries. The scenarios of materials play what people usually do.
#include <unistd.h>

#include <filesystem>
#include <random>

#include "FinishView/library/QORMatLibraryWindow.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "panels/testing/Office.h"
#include "system/environment.h"

namespace {
struct LibraryWindow : Office {
  LibraryWindow() { Play("new QORMaterial Library.QORMaterial"); }

  ~LibraryWindow() override {
    while (QORFrmEditor::GetCurrentEditor()) Play("close");
  }

  static QORILibraryFeature_var Library() {
    QORIMaterialDocument_var document = QORBaseUnknown_var(QORFrmEditor::GetCurrentEditor()->GetDocument());
    return qor::Take(document->GetRootFeature());
  }

  static std::vector<QORIFamilyFeature_var> Families() {
    std::vector<QORIFamilyFeature_var> families;
    QORILibraryFeature_var library = Library();
    for (int i = 1; i <= library->GetFamilyCount(); ++i) families.push_back(qor::Take(library->GetFamily(i)));
    return families;
  }

  // What the tabs must show, by the library itself.
  static std::string Stored() {
    std::string text;
    for (const auto& family : Families()) text += (text.empty() ? "" : "\n") + family->GetLabel().ToUtf8();
    return text;
  }

  // Every page with its icons.
  std::string Shown() {
    std::string text;
    for (std::size_t i = 0; i < Families().size(); ++i) {
      Play("line libraryFrame/tabContainer " + std::to_string(i));
      text += Read("panel libraryFrame/tabContainer") + ": " + Read("icons libraryFrame/viewer") + "\n";
    }
    return text;
  }
};
}  // namespace

// Whatever a person does, all pages show what the library holds, and each command is one step back and forth.
TEST_F(LibraryWindow, FollowsRandomWork) {
  std::mt19937 random(27);
  auto pick = [&](std::size_t count) { return random() % count; };
  std::vector<std::string> states{Shown()};
  std::size_t now = 0;
  for (int step = 0; step < 150; ++step) {
    std::vector<std::string> commands{"start NewFamily", "undo", "redo"};
    if (auto families = Families(); !families.empty()) {
      Play("line libraryFrame/tabContainer " + std::to_string(pick(families.size())));
      Play("click of libraryFrame/viewer");
      for (const char* more : {"start NewMaterial", "start NewMaterial", "start SortFamily", "start SortReverseFamily"})
        commands.push_back(more);
      if (families.size() > 1) commands.push_back("start RemoveFamily");
      commands.push_back("start RenameFamily\nset renameDialog/renameEditor F" + std::to_string(step) +
                         "\npress renameDialog/OK");
      commands.push_back("start NewFamily\nundo");
    }
    std::string command = commands[pick(commands.size())];
    SCOPED_TRACE(std::to_string(step) + ": " + command);
    if ((command == "undo" && !now) || (command == "redo" && now + 1 == states.size())) continue;
    Play(command);
    ASSERT_EQ(Read("lines libraryFrame/tabContainer"), Stored());
    std::string shown = Shown();
    if (command == "undo" || command == "redo") {
      now += command == "undo" ? -1 : 1;
      ASSERT_EQ(shown, states[now]);
    } else if (shown != states[now]) {
      states.resize(++now);
      states.push_back(shown);
    }
  }
}

// There is no row but the lowest, and it never ends.
TEST_F(LibraryWindow, PutsNewIconsBehindTheLast) {
  Play("start NewMaterial");
  QORIFamilyFeature_var family = Families()[0];
  QORIMaterialFeature_var(qor::Take(family->GetMaterial(2)))->SetIconPosition(170, -230);
  Play("start NewMaterial");
  EXPECT_EQ(Read("icons libraryFrame/viewer"), "New Material 50 -110, New Material 170 -230, New Material 290 -230");
}

TEST_F(LibraryWindow, LivesUntilTheLastOneOfItsLibraryCloses) {
  auto* layout = QORFrmLayout::GetCurrentLayout();
  QORFrmWindow* first = layout->GetCurrentWindow();
  EXPECT_EQ(Read("headers NewWindow"), "unavailable");
  layout->AddWindow(first->DuplicateWindow());
  Play("start NewFamily");
  qor::Turn::Get().Input([&] { first->DeleteWindow(); });
  EXPECT_EQ(Read("lines libraryFrame/tabContainer"), "New Family\nNew Family");
  Play("start NewMaterial");
  EXPECT_NE(Read("selection"), "");
}

// A library that is closed while the dialog shows it waits for the dialog.
TEST_F(LibraryWindow, ClosesAfterTheDialogThatShowsIt) {
  auto folder = std::filesystem::temp_directory_path() / ("shown" + std::to_string(getpid()));
  auto file = folder / "materials" / "Catalog.QORMaterial";
  std::filesystem::create_directories(file.parent_path());
  QORPutEnv(("QORStartupPath=" + folder.string()).c_str());
  Play("new QORMaterial Catalog.QORMaterial");
  Play("save " + file.string());
  Play("run FinishControl QORMatApplyMaterialCmd");
  Play("close");
  EXPECT_EQ(Read("icons libraryDialog/viewer"), "New Material 50 -110");
  Play("close");
  EXPECT_EQ(Read("panel"), "");
  EXPECT_FALSE(QORDocument::FindOpen(std::filesystem::weakly_canonical(file)));
  std::filesystem::remove_all(folder);
}
