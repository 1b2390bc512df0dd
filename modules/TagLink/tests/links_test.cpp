// Addresses on the objects of a product, and how they are opened.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <random>
#include <sstream>

#include "TagCore/model/catalog.h"
#include "TagLink/commands/QORURLOpenCmd.h"
#include "TagLink/interfaces/QORIURLLinkable.h"
#include "TagLink/interfaces/QORIVMKURLPersistent.h"
#include "TagLink/links/QORURLLink.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "commands/history/QORRecord.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/QORILocate.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/octets.h"
#include "scene/QOR3DRep.h"
#include "scene/QORI3DGeoVisu.h"
#include "system/errors.h"
#include "system/processes.h"

namespace {
struct Links : testing::Test {
  Links() { Play("new QORProduct Frame.QORProduct"); }

  ~Links() override { Play("close"); }

  void Play(const std::string& lines) {
    std::istringstream script(lines);
    EXPECT_TRUE(driver.Play(script, "test")) << std::exchange(log, std::ostringstream()).str();
  }

  std::string Show(const char* reading) {
    log.str("");
    Play(std::string("show ") + reading);
    std::string text = log.str();
    return text.substr(0, text.find_last_not_of('\n') + 1);
  }

  static void Input(const std::function<void()>& work) { qor::Turn::Get().Input(work); }

  static QORIVMKURLPersistent_var Storage() { return markers::GetEditedDocument(); }

  QORBaseUnknown_var Frame() { return driver.ReadPath("Frame")->GetLeafElement(); }

  int CountHyperlinks() { return Storage()->GetUrlContainer()->ListMembers(QORIVMKURLLink::ClassName()).Size(); }

  std::ostringstream log;
  qor::Driver driver{log};
};

// Puts an opener before all others, which writes its arguments into a file.
struct Opener {
  Opener() {
    std::string pattern = (std::filesystem::temp_directory_path() / "opener.XXXXXX").string();
    folder = mkdtemp(pattern.data());
    std::ofstream(folder / "xdg-open") << "#!/bin/sh\nfor a; do echo \"[$a]\"; done > '" << folder.string()
                                       << "/part'\nmv '" << folder.string() << "/part' '" << folder.string()
                                       << "/heard'\n";
    std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
    setenv("PATH", (folder.string() + ":" + before).c_str(), 1);
  }

  ~Opener() {
    setenv("PATH", before.c_str(), 1);
    std::filesystem::remove_all(folder);
  }

  std::string Heard() const {  // since the last call
    for (int i = 0; i < 5000 && !std::filesystem::exists(folder / "heard"); ++i) QORSleep(1);
    std::ifstream file(folder / "heard");
    std::string line, text;
    while (std::getline(file, line)) text += line;
    std::filesystem::remove(folder / "heard");
    return text;
  }

  std::string before = getenv("PATH");
  std::filesystem::path folder;
};
}  // namespace

TEST_F(Links, AddressesReachTheOpenerAsOneArgument) {
  Opener opener;
  const std::pair<const char*, const char*> cases[] = {
      {"a; touch x", "[a; touch x]"},
      {"https://example.org/a?x=1&y=é", "[https://example.org/a?x=1&y=é]"},
      {"--help", "[./--help]"},
      {"www.example.org", "[https://www.example.org]"},
      {"$(touch x) 'b' \"c\"", "[$(touch x) 'b' \"c\"]"},
  };
  for (auto& [address, heard] : cases) {
    Input([&] { Navigate(address); });
    EXPECT_EQ(opener.Heard(), heard);
  }
  EXPECT_FALSE(std::filesystem::exists("x"));
  auto* header = QORCommandHeader::GetHeaderFromList("QORContextualHelpCommand");
  EXPECT_EQ(*static_cast<QORString*>(header->GetArgument()), "");
}

TEST_F(Links, FilesAreFoundWhereverTheirDocumentIsSaved) {
  Opener opener;
  const std::filesystem::path one = opener.folder / "one", two = opener.folder / "two";
  for (auto& folder : {one, two}) std::filesystem::create_directory(folder);
  std::ofstream(one / "notes.txt") << "x";
  const std::string others = " | https://example.org | lost.txt", far = (one / "notes.txt").string() + others;
  Input([&] {
    QORIVMKURLLink_var hyperlink = Storage()->GetUrl(Frame());
    for (const std::string& address : {std::filesystem::relative(one / "notes.txt").string(),
                                       std::string("https://example.org"), std::string("lost.txt")})
      hyperlink->Add(address);
  });
  Play("save " + (one / "Frame.QORProduct").string());
  EXPECT_EQ(Show("links Frame"), "notes.txt" + others);
  Play("save " + (two / "Frame.QORProduct").string() + "\nclose\nopen " + (two / "Frame.QORProduct").string());
  EXPECT_EQ(Show("links Frame"), far);
  QORError* error = qor::Guard([&] { QORDocument::Of(Frame())->Save((one / "none/Frame.QORProduct").string()); });
  EXPECT_TRUE(error);
  Flush(error);
  EXPECT_EQ(Show("links Frame"), far) << "it stays where it was";
  Play("save " + (one / "Frame.QORProduct").string());
  EXPECT_EQ(Show("links Frame"), "notes.txt" + others);

  Input([] { Navigate("notes.txt"); });
  EXPECT_EQ(opener.Heard(), "[" + (one / "notes.txt").string() + "]");
  EXPECT_EQ(Show("message"), "");
  Input([] { Navigate("lost.txt"); });
  EXPECT_EQ(opener.Heard(), "[lost.txt]");
  EXPECT_EQ(Show("message"), "lost.txt cannot be opened: there is no such file.");
}

TEST_F(Links, FilesBesideTheFolderOfTheirDocumentMoveWithTheProject) {
  Opener opener;
  const std::filesystem::path project = opener.folder / "project", moved = opener.folder / "moved";
  const std::string product = "cad/Frame.QORProduct", sheet = "docs/sheet.pdf", film = "cad/turns.avi";
  for (auto folder : {"cad", "docs", "released"}) std::filesystem::create_directories(project / folder);
  for (auto& file : {sheet, film}) std::ofstream(project / file) << "x";
  Input([&] {
    for (auto& file : {sheet, film}) Storage()->GetUrl(Frame())->Add((project / file).string());
  });
  Play("save " + (project / product).string());
  Play("save " + (project / "released/Frame.QORProduct").string() + "\nclose");
  std::filesystem::copy_file(project / product, opener.folder / "Frame.QORProduct");
  Play("open " + (opener.folder / "Frame.QORProduct").string());
  EXPECT_EQ(Show("links Frame"), "project/docs/sheet.pdf | project/cad/turns.avi") << "they stayed where they were";
  std::filesystem::rename(project, moved);
  Play("close\nopen " + (moved / product).string());
  EXPECT_EQ(Show("links Frame"), (moved / sheet).string() + " | turns.avi");
  Play("close\nopen " + (moved / "released/Frame.QORProduct").string());
  EXPECT_EQ(Show("links Frame"), (moved / sheet).string() + " | " + (moved / film).string());
}

TEST_F(Links, FilesAreFoundThatUndoAndRedoLinkAgainInAnotherFolder) {
  Opener opener;
  const std::filesystem::path one = opener.folder / "one", two = opener.folder / "two";
  for (auto& folder : {one, two}) {
    std::filesystem::create_directory(folder);
    std::ofstream(folder / "notes.txt") << "x";
  }
  const std::string saveInOne = "save " + (one / "Frame.QORProduct").string() + "\n",
                    saveInTwo = "save " + (two / "Frame.QORProduct").string() + "\n";
  Play(saveInOne);
  Input([&] { Storage()->GetUrl(Frame())->Add("notes.txt"); });
  Play("undo\n" + saveInTwo + "redo");
  EXPECT_EQ(Show("links Frame"), (one / "notes.txt").string());
  Input([&] { Storage()->RemoveUrl(Storage()->GetUrl(Frame())); });
  Play(saveInOne + "undo");
  EXPECT_EQ(Show("links Frame"), "notes.txt");
}

TEST_F(Links, LinksAreFoundAgainByTheirNames) {
  QORIURLLink_var link = qor::Take(QORURLCreateURLLink("http://é", "../é", "Ü"));
  EXPECT_EQ(link->GetStringReference(), "http://é");
  EXPECT_EQ(link->GetStringRelative(), "../é");
  EXPECT_EQ(link->GetFriendlyName(), "Ü");

  QORILocate_var locator = qor::Take(qor::CreateByName("QORURL_Locator"));
  QORNameParts parts = QORSplitName_B(QORISymbolicLink_var(link)->GetName_B());
  auto seek = [&](const char* name, const char* type) -> QORIURLLink_var {
    return qor::Take(locator->Seek(UnicodeToSequence(name), UnicodeToSequence(type), parts[NameHint], {}, nullptr,
                                   QORIURLLink::ClassId()));
  };
  QORIURLLink_var found = seek("http://é", "QORURL");
  ASSERT_TRUE(found);
  EXPECT_EQ(found->GetStringReference(), "http://é");
  EXPECT_EQ(found->GetFriendlyName(), "Ü");
  EXPECT_FALSE(seek("http://é", "QORURLs"));
  EXPECT_FALSE(seek("", "QORURL"));

  int same = 1;
  auto compare = [&](const char* other) {
    return locator->IsSameObject(UnicodeToSequence("ab"), UnicodeToSequence("QORURL"), {}, UnicodeToSequence(other),
                                 UnicodeToSequence("QORURL"), {}, nullptr, same);
  };
  EXPECT_EQ(compare("abc"), E_FAIL);
  EXPECT_FALSE(same);
  EXPECT_EQ(compare("ab"), S_OK);
  EXPECT_TRUE(same);
}

TEST_F(Links, AnObjectHasOneHyperlinkWithAllItsAddresses) {
  QORILinkableObject_var frame = Frame();
  EXPECT_EQ(Storage()->GetUrlLinkSize(frame), 0);
  EXPECT_EQ(CountHyperlinks(), 0);
  Input([&] {
    QORIVMKURLLink_var hyperlink = Storage()->GetUrl(frame);
    EXPECT_EQ(Storage()->GetUrl(frame), hyperlink);
    for (const char* address : {"a", "b", "a", "", "c"}) hyperlink->Add(address);
    EXPECT_EQ(hyperlink->Remove("a"), 0);
    EXPECT_EQ(hyperlink->Remove("d"), 0);
  });
  EXPECT_EQ(CountHyperlinks(), 1);
  EXPECT_EQ(Show("links Frame"), "a | b | c");
  Input([&] {
    QORIVMKURLLink_var hyperlink = Storage()->GetUrl(frame);
    EXPECT_EQ(hyperlink->Remove("b") + hyperlink->Remove("c"), 0);
    EXPECT_EQ(hyperlink->Remove("a"), 1);
    EXPECT_FALSE(hyperlink->List());
    QORICmdAvailabilityMng_var available = hyperlink;
    EXPECT_TRUE(available->IsAvailable("Delete", nullptr));
    EXPECT_FALSE(available->IsAvailable("Copy", nullptr));
  });
}

TEST_F(Links, AddressesOfEarlierVersionsMoveIntoAHyperlink) {
  QORIURLLinkable_var frame = Frame();
  Input([&] {
    QORISpecObject_var(frame)->AddAttribute("URLLinks", tk_list, tk_external, sp_NEUTRAL);
    QORISpecAttrAccess_var access = frame;
    for (const char* address : {"one", "two", "three"})
      access->Append(access->GetKey("URLLinks"), qor::Take(QORURLCreateURLLink(address, "", "")));
  });
  EXPECT_EQ(frame->HasOldLinks(), 3);
  EXPECT_EQ(frame->GetOldLinks(1), "one");
  EXPECT_EQ(frame->HasOldLinks(), 3);

  Opener opener;
  Play("start QORURLOpen\nclick Frame");
  EXPECT_EQ(opener.Heard(), "[one]");
  Play("start QORURLInsert\nclick Frame\nstart QORURLOpen");
  QORIVMKURLLink_var hyperlink = Storage()->GetUrl(frame);
  EXPECT_EQ(hyperlink->GetAlias(), "Hyperlink of Frame") << "another command came before any answer";
  EXPECT_EQ(std::unique_ptr<QORRawColldouble>(hyperlink->GetPosition())->Size(), 3);
  Play("start QORURLInsert\nclick Frame\nset URLLinks/URLEditor four\npress URLLinks/Cancel");
  EXPECT_EQ(frame->HasOldLinks(), 0);
  EXPECT_EQ(Show("links Frame"), "one");
}

TEST_F(Links, ThePanelChangesNothingBeforeOK) {
  Play("start QORURLInsert\nclick Frame\npress URLLinks/OK");
  EXPECT_EQ(CountHyperlinks(), 0);
  Play("start QORURLInsert\nclick Frame\nset URLLinks/URLEditor a\npress URLLinks/Cancel");
  EXPECT_EQ(CountHyperlinks(), 0);
  Play("start QORURLInsert\nclick Frame\nset URLLinks/URLEditor a\nline URLLinks/URLList 0\npress URLLinks/RemoveURL");
  Play("press URLLinks/OK");
  EXPECT_EQ(CountHyperlinks(), 0);
  Play("start QORURLInsert\nclick Frame\npress URLLinks/BrowseURL\nset filePopup /tmp/b.pdf\npress filePopup/OK");
  Play("press URLLinks/BrowseURL\npress filePopup/Cancel\npress URLLinks/OK");
  EXPECT_EQ(Show("links Frame"), "/tmp/b.pdf");
  Play("start QORURLInsert\nclick Frame\npress URLLinks/BrowseURL\nset filePopup c.pdf\npress filePopup/OK");
  Play("press URLLinks/OK");
  EXPECT_EQ(Show("links Frame"), "/tmp/b.pdf | /tmp/c.pdf") << "the box opens where it was closed";
}

// The oracle keeps what every undo must bring back: the addresses of all components, by their names.
TEST_F(Links, HyperlinksStayWithTheirObjectsWhateverHappens) {
  Play("save Frame.QORProduct\nnew QORProduct Box.QORProduct\nsave Box.QORProduct\nclose");
  for (int i = 0; i < 3; ++i) Play("start InsertComponent Box.QORProduct");

  struct State {
    std::map<std::string, std::vector<std::string>> links{{"Box.1", {}}, {"Box.2", {}}, {"Box.3", {}}};
    int lost = 0;  // hyperlinks without their objects
  };

  std::vector<State> history(1);
  size_t now = 0;
  std::mt19937 random(5);
  for (int step = 0; step < 150; ++step) {
    State next = history[now];
    auto component = next.links.begin();
    if (component != next.links.end()) std::advance(component, random() % next.links.size());
    int action = int(random() % 12);
    std::string edit = next.links.empty() ? "" : "start QORURLInsert\nclick Frame\\" + component->first + "\n";
    bool changes = false;
    if (action < 4 && !edit.empty()) {
      std::string address = "a" + std::to_string(step);
      Play(edit + "set URLLinks/URLEditor " + address + "\npress URLLinks/OK");
      component->second.push_back(address);
      changes = true;
    } else if (action < 6 && !edit.empty() && !component->second.empty()) {
      size_t line = random() % component->second.size();
      Play(edit + "line URLLinks/URLList " + std::to_string(line) + "\npress URLLinks/RemoveURL\npress URLLinks/OK");
      component->second.erase(component->second.begin() + int(line));
      changes = true;
    } else if (action == 6 && next.links.size() > 1) {
      Play("select Frame\\" + component->first + "\nstart Cut");
      next.lost += !component->second.empty();
      next.links.erase(component);
      changes = true;
    } else if (action < 10 && now > 0) {
      Play("undo");
      --now;
    } else if (action == 10 && now + 1 < history.size()) {
      Play("redo");
      ++now;
    } else if (action == 11) {
      Play("save Frame.QORProduct\nclose\nopen Frame.QORProduct");
      history = {history[now]};
      now = 0;
    }
    if (changes) {
      history.resize(++now);
      history.push_back(next);
    }
    int expected = history[now].lost;
    for (auto& [name, links] : history[now].links) {
      std::string text;
      for (auto& link : links) text += (text.empty() ? "" : " | ") + link;
      ASSERT_EQ(Show(("links Frame\\" + name).c_str()), text) << "step " << step << " " << action;
      expected += !links.empty();
    }
    ASSERT_EQ(CountHyperlinks(), expected) << "step " << step << " " << action;
  }
}

TEST_F(Links, WhoMovesAComponentOutOfItsProductIsAskedAboutItsHyperlink) {
  Play(
      "save Frame.QORProduct\nnew QORProduct Box.QORProduct\nsave Box.QORProduct\nclose\nnew QORProduct "
      "Other.QORProduct");
  const QORPathElement_var other = driver.ReadPath("Other");
  Play("open Frame.QORProduct\nstart InsertComponent Box.QORProduct\nstart QORURLInsert\nclick Frame\\Box.1");
  Play("set URLLinks/URLEditor a\npress URLLinks/OK\nselect Frame\\Box.1\nanswer 2");
  Input([&] {
    QORCCP_Actor actor;
    EXPECT_TRUE(actor.Initialization() && actor.ReadCSO(1));
    EXPECT_FALSE(actor.MayCut(other));
  });
  EXPECT_EQ(Show("boxes"), "It would lose what belongs to it here: Hyperlink of Box.1. Move it all the same?");
}

TEST_F(Links, AHyperlinkCanBeMadeAgainAfterAnUndo) {
  const std::string insert = "start QORURLInsert\nclick Frame\nset URLLinks/URLEditor a\npress URLLinks/OK\n";
  Play(insert + "undo\n" + insert + insert);
  EXPECT_EQ(CountHyperlinks(), 1);
  EXPECT_EQ(Show("links Frame"), "a | a");
  EXPECT_EQ(Show("tree Hyperlinks"), "I_VMKUrlContainer Hyperlinks\n  I_GotoHyperLink Hyperlink of Frame");
}

TEST_F(Links, AGivenObjectIsOpenedWithoutAPick) {
  Opener opener;
  auto open = [&] { Input([&] { new QORURLOpenCmd(Frame()); }); };
  Input([&] { Storage()->GetUrl(Frame())->Add("a"); });
  QORRecord::GetMain()->SetReplay(1);
  open();
  QORRecord::GetMain()->SetReplay(0);
  Input([&] { Storage()->GetUrl(Frame())->Add("b"); });
  open();
  Play("press URLLinks/Close");  // as Escape does
  EXPECT_EQ(Show("command"), "SelectHeader");
  open();
  Play("expect lines URLLinks/URLEditor \"a b\"\nline URLLinks/URLEditor 1\npress URLLinks/URLEditor");
  EXPECT_EQ(opener.Heard(), "[b]") << "and neither what was played again nor what was not chosen";
  EXPECT_EQ(Show("command"), "SelectHeader");
}

TEST_F(Links, CommandsEndWhereNothingCanHaveHyperlinks) {
  Play("close");
  for (const char* command : {"QORURLInsert", "QORURLOpen"}) {
    EXPECT_EQ(Show(("headers " + std::string(command)).c_str()), "unavailable");
    Play(std::string("run TagLink ") + command + "Cmd");
    EXPECT_EQ(Show("command"), "SelectHeader") << command;
  }
  Play("new QORProduct");
}

TEST_F(Links, SettingsTellWhatIsDrawn) {
  QORIVMKURLLink_var hyperlink;
  Input([&] {
    hyperlink = Storage()->GetUrl(Frame());
    QORI3DGeoVisu_var(Frame())->GetRep();
    hyperlink->SetPosition({1, 2});
  });
  QORI3DGeoVisu_var display = hyperlink;
  EXPECT_FALSE(display->GetRep()) << "a place has three numbers";
  Input([&] { hyperlink->SetPosition({1, 2, 3, 4}); });

  const struct {
    const char *symbol, *name;
    size_t drawn;
  } cases[] = {{"0", "0", 0}, {"0", "1", 1}, {"1", "1", 2}, {"1", "0", 2}};

  for (auto& [symbol, name, drawn] : cases) {
    Play(std::string("setting Sceneroam NumUrlSymbol ") + symbol + "\nsetting Sceneroam NumUrlName " + name);
    QORRep* rep = display->GetRep();
    EXPECT_EQ(rep ? rep->GetChildren().size() : 0, drawn) << symbol << name;
  }
}
