// Somebody who saves at random: parts, a linked copy of one, a library whose material another one has, and assemblies
// of them, each in windows of its own. In between he changes things wherever he is, makes new parts, takes others out,
// takes back, leaves commands half done, and closes with and without saving. Each time the files that were written are
// those that were meant, and no others: what he saves, what it shows, what he changed from its window, and new
// documents that links lead to. A twin of the program then finds in them what the windows showed. All that he does is
// printed as a scenario, which the program plays again; "keeper FILE" does so with the checks.
#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "features/QORIDocRoots.h"
#include "features/documents/files.h"
#include "features/documents/links.h"
#include "features/records/Session.h"
#include "host/testing/RandomUser.h"
#include "host/testing/description.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "system/files.h"

namespace {
using Documents = std::set<QORDocument*>;

QORDocument* CurrentDocument() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetDocument() : nullptr;
}

Documents ListOpen() {
  Documents open;
  for (features::Document* document : features::Session::Get().documents)
    if (document->undoable) open.insert(static_cast<QORDocument*>(document));
  return open;
}

Documents ListEdited() {
  Documents edited;
  for (QORFrmWindow* window : QORFrmLayout::GetCurrentLayout()->GetWindows())
    if (window->GetEditor()) edited.insert(window->GetEditor()->GetDocument());
  return edited;
}

bool IsLibrary(QORDocument* document) { return !!QORIMaterialDocument_var(QORBaseUnknown_var(document)); }

// With all that they show.
Documents WithContents(Documents documents) {
  for (QORDocument* document : Documents(documents))
    for (auto& shown : document->ListShown()) documents.insert(shown);
  return documents;
}

// That could be lost. Nothing is left of a part when people take back that they made it.
bool HasWork(QORDocument* document) {
  return document->IsChanged() && document->HasFile() && qor::RootsOf(document).Size();
}

std::string NameOf(const std::string& place) { return std::filesystem::path(place).filename().string(); }

class Keeper : public RandomUser {
 private:
  void Work(int steps) override {
    changedFrom.clear();
    for (int i = 1; i <= steps && !faults; ++i) Step();
  }

  void Recall(const std::string& comment) override {
    if (comment == forgetting) ForgetAnswers();
  }

  void Step() {
    ActAnyhow(*this, {{5, &Keeper::Go},
                      {3, &Keeper::Enter},
                      {6, &Keeper::Change},
                      {2, &Keeper::ChangeMaterial},
                      {2, &Keeper::MakePart},
                      {2, &Keeper::Insert},
                      {2, &Keeper::TakeOut},
                      {2, &Keeper::PasteLinked},
                      {2, &Keeper::LeaveHalfDone},
                      {3, &Keeper::Undo},
                      {1, &Keeper::Redo},
                      {5, &Keeper::Save},
                      {1, &Keeper::SaveAs},
                      {3, &Keeper::Close}});
  }

  // ---- what he does

  // Whose content changes belongs to the window that he is in. What closes with changes, people were asked about.
  bool Do(const std::string& line) override {
    QORDocument* window = CurrentDocument();

    struct Before {
      features::Ref<QORDocument> document;
      std::uint64_t content;
      bool hasWork;
    };

    std::vector<Before> open;
    for (QORDocument* document : ListOpen()) open.push_back({document, document->content, HasWork(document)});
    const auto files = ReadDisk();
    const std::size_t boxes = qor::GetScriptedBoxes().shown.size();
    const bool done = RandomUser::Do(line);
    const bool wasAsked = qor::GetScriptedBoxes().shown.size() > boxes;
    for (auto& [document, content, hasWork] : open) {
      if (document->IsNull() && hasWork && !wasAsked) Complain(NameOf(document->GetPlace()) + " is lost: " + line);
      if (!document->IsNull() && document->content != content) changedFrom[document->GetPlace()].insert(window);
    }
    const bool saves = line.starts_with("save ") || line.starts_with("start Save") || line == "start Close";
    if (!saves && ReadDisk() != files) Complain("a file was written: " + line);
    return done;
  }

  static std::vector<std::string> ListFiles(std::initializer_list<const char*> endings) {
    std::vector<std::string> files;
    for (auto& entry : std::filesystem::directory_iterator("."))
      for (const char* ending : endings)
        if (entry.path().extension() == ending) files.push_back(entry.path().filename().string());
    std::ranges::sort(files);
    return files;
  }

  void Go() { Do("open " + Any(ListFiles({".QORPart", ".QORProduct", ".QORMaterial"}))); }

  // Paths of what the tree shows with that icon.
  std::vector<std::string> ListInTree(const std::string& icon) {
    std::vector<std::string> paths, above;
    Quietly("show tree");
    std::istringstream rows(log.str());
    for (std::string row; std::getline(rows, row);) {
      const std::size_t indent = row.find_first_not_of(' '), blank = row.find(' ', indent);
      if (indent == row.npos || blank == row.npos) continue;
      std::string name = row.substr(blank + 1);
      name = name.substr(0, std::min(name.find(" ("), name.find(" [")));  // what the tree tells of it
      above.resize(std::min(above.size(), indent / 2));
      above.push_back((above.empty() ? "" : above.back() + "\\") + name);
      if (row.substr(indent, blank - indent).starts_with(icon)) paths.push_back('"' + above.back() + '"');
    }
    return paths;
  }

  bool DoWithAny(const std::string& word, const std::string& icon) {
    const auto paths = ListInTree(icon);
    return !paths.empty() && Do(word + " " + Any(paths));
  }

  // A part, or the assembly again.
  void Enter() { DoWithAny("doubleclick", Below(3) ? "I_Part" : "I_ASMPRODUCT"); }

  std::string Active() {
    Quietly("show active");
    return log.str().substr(0, log.str().find('\n'));
  }

  // Those of the part that he works in.
  static std::vector<std::string> ListPads() {
    std::vector<std::string> pads;
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    QORBaseUnknown_var active = editor ? editor->GetUIActiveObject().GetLeafElement() : nullptr;
    for (const QORISpecObject_var& feature : FeaturesOf(QORDocument::Of(active)))
      if (feature->GetName().ToUtf8().starts_with("Pad.")) pads.push_back(feature->GetName().ToUtf8());
    return pads;
  }

  void Change() {
    const auto pads = ListPads();
    if (pads.empty()) return Enter();
    Do("start Change \"" + Any(pads) + " FirstLength " + std::to_string(1 + Below(50)) + '"');
  }

  // In its library, or from a part that has it.
  void ChangeMaterial() {
    QORDocument* document = CurrentDocument();
    if (document && IsLibrary(document))
      Do("doubleclick \"New Material\" of libraryFrame/viewer") || Do("doubleclick \"New Material\" of L/viewer");
    else if (!DoWithAny("select", "image") || !Do("key Alt+Return"))
      return;
    Do("set Properties/DensityEditor " + std::to_string(1000 + Below(9) * 1000));
    Do("press Properties/OK");
  }

  void MakePart() {
    if (!DoWithAny("select", "I_ASMPRODUCT")) return Do("new QORPart") ? Draw() : void();
    Do("workbench PrtWks");
    Draw();
    Do("workbench PRDWorkshop");
  }

  void Draw() {
    Do("start Sketch \"XY rectangle 0 0 " + std::to_string(5 + Below(90)) + " 20\"");
    if (Below(4)) Do("start Pad \"Sketch.1 10\"");
  }

  void Insert() { Do("start InsertComponent " + Any(ListFiles({".QORPart", ".QORProduct"}))); }

  void TakeOut() {
    if (DoWithAny("select", "I_ASM")) Do("start Delete");
    if (Quietly("show panel DeleteDlg_")) Do("press DeleteDlg_/OK");  // it tells what goes with it
  }

  // A body of one part in another, both perhaps new.
  void PasteLinked() {
    if (!DoWithAny("select", "I_Body") || !Do("start Copy")) return;
    if (Below(4))
      Do("open " + Any(ListFiles({".QORPart"})));
    else
      Do("new QORPart");
    if (!Do("start PasteSpecial")) return;
    Do("line PasteSpecial/Formats AsResultWithLink");
    Do("press PasteSpecial/OK");
  }

  void LeaveHalfDone() {
    if (Below(2)) return void(Do("escape"));
    if (DoWithAny("doubleclick", "I_Prism")) Do("set Pad/FirstLength " + std::to_string(51 + Below(20)));
  }

  void Undo() {
    for (int i = Below(4); i >= 0; --i) Do("undo");
  }

  void Redo() {
    for (int i = Below(4); i >= 0; --i) Do("redo");
  }

  // ---- saving

  void Save() {
    QORDocument* document = CurrentDocument();
    if (!document) return Go();
    if (document->GetStorageName().IsEmpty()) return SaveAs();
    Check("start Save", true);
  }

  void SaveAs() {
    QORDocument* document = CurrentDocument();
    if (!document) return Go();
    static const char* const names[] = {"X", "Y", "Z"};
    Do(std::string("answer 1 ") + Any(names) + "." + document->IsA());
    Check("start SaveAs", true);
  }

  void Close() {
    if (!CurrentDocument()) return Go();
    const bool saves = Below(2);
    for (int i = 0; i < 3; ++i) Do(std::string("answer 1 ") + (saves ? "Save" : "Discard"));
    Check("start Close", saves);
  }

  // Perhaps nobody asked. Also when it is played again no later box may get them.
  void ForgetAnswers() {
    std::cout << forgetting << std::endl;
    qor::GetScriptedBoxes().answers.clear();
  }

  using Disk = std::map<std::string, std::string>;  // states by names

  static Disk ReadDisk() {
    Disk disk;
    for (const std::string& file : ListFiles({".QORPart", ".QORProduct", ".QORMaterial"}))
      disk[file] = qor::FileState(file.c_str());
    return disk;
  }

  // To which links of these lead, at any depth.
  static Documents ListSources(const Documents& documents) {
    Documents sources;
    auto add = [&](auto& add, QORDocument* document) -> void {
      for (features::Document* source : features::SourcesOf(*document))
        if (sources.insert(static_cast<QORDocument*>(source)).second) add(add, static_cast<QORDocument*>(source));
    };
    for (QORDocument* document : documents) add(add, document);
    return sources;
  }

  // What a save in the window of the document may write, and what it must.
  struct Plan {
    std::vector<features::Ref<QORDocument>> open;  // some may close on the way
    Documents shown, mayBeNew;
    std::set<std::string> must, may;  // names of files
  };

  Plan MakePlan(QORDocument* document) {
    const Documents open = ListOpen(), seen = WithContents(ListEdited());
    Plan plan{{document}, WithContents({document}), {}, {}, {}};  // that one first: it may take over a file
    plan.open.insert(plan.open.end(), open.begin(), open.end());
    plan.mayBeNew = ListSources(plan.shown);
    plan.mayBeNew.insert(plan.shown.begin(), plan.shown.end());
    for (QORDocument* one : open) {
      const std::string name = NameOf(one->GetPlace());
      const bool isLeft = !seen.contains(one) && changedFrom[one->GetPlace()].contains(document);
      if (plan.shown.contains(one) && one->IsChanged()) plan.must.insert(name);
      if (one->HasFile() ? isLeft && one->IsChanged() : plan.mayBeNew.contains(one)) plan.may.insert(name);
    }
    return plan;
  }

  // What the file was written of, if it was.
  void CheckWritten(const Plan& plan, const std::string& name, bool isNew, const std::string& line) {
    const std::string place = features::Absolute(name.c_str());
    auto found = std::ranges::find_if(plan.open, [&](auto& one) { return one->GetPlace() == place; });
    QORDocument* written = found == plan.open.end() ? nullptr : static_cast<QORDocument*>(*found);
    // Whoever gets another file may take it from somebody else, and what he shows goes on with it.
    const bool goesOn = line == "start SaveAs" && plan.shown.contains(written);
    const bool isMeant = isNew ? plan.mayBeNew.contains(written) : plan.must.contains(name) || plan.may.contains(name);
    if (!isMeant && !goesOn) Complain(name + " was written: " + line);
    if (written && !written->IsNull()) saved.insert(written);
    changedFrom.erase(place);
  }

  void Check(const std::string& line, bool saves) {
    const Plan plan = MakePlan(CurrentDocument());
    const Disk before = ReadDisk();
    const bool done = Do(line) && !Quietly("show panel Error");
    const Disk after = ReadDisk();
    saved.clear();
    if (!saves && after != before) Complain("a file was written though changes were discarded");
    for (auto& [name, state] : after)
      if (auto known = before.find(name); known == before.end() || known->second != state)
        CheckWritten(plan, name, known == before.end(), line);
    ForgetAnswers();
    if (!done) return void(Do("press Error/OK"));
    if (line != "start Close") saved = plan.shown;  // else another window may hold what has changes
    if (line == "start Save")
      for (const std::string& name : plan.must)
        if (before.contains(name) && before.at(name) == after.at(name)) Complain(name + " was not written");
    LetTwin([this] { LookAtFiles(); });
  }

  // ---- what the twin looks at

  std::string Look(const std::string& file) {
    if (!Quietly("open " + file)) return "it does not open: " + log.str();
    return DescribeDocument();
  }

  // What has no changes is in the files, once commands are given up that wait. What links lead to must be there, too.
  void LookAtFiles() {
    for (QORDocument* document : ListEdited())
      if (document->HasFile() && Quietly("open " + document->GetPlace()))
        for (int i = 0; i < 5; ++i) Quietly("escape");
    std::map<std::string, std::string> shown;
    const Documents open = ListOpen();
    for (QORDocument* document : saved)
      if (open.contains(document) && document->IsChanged())
        Complain(NameOf(document->GetPlace()) + " has changes after a save, though nothing waits any more");
    for (QORDocument* document : open) {
      Documents all = WithContents({document});
      all.merge(ListSources(all));
      if (document->HasFile() && std::ranges::none_of(all, [](auto* one) { return one->IsChanged(); }))
        shown[document->GetPlace()];
    }
    for (auto& [file, text] : shown) text = Look(file);
    // The source of a copy may have been taken back in another window, and still be in its file.
    std::erase_if(shown, [](auto& one) { return one.second.find("PrdInput = nothing") != std::string::npos; });
    while (QORFrmEditor::GetCurrentEditor()) Quietly("close");
    for (auto& [file, text] : shown)
      if (std::string stored = Look(file); stored != text)
        Complain(NameOf(file) + " has no changes, but its file differs\n" + Difference(text, stored));
  }

  inline static const std::string forgetting = "# needs no answer any more";
  Documents saved;                               // by the last save
  std::map<std::string, Documents> changedFrom;  // by places: from which windows, since it was saved
};
}  // namespace

int main(int count, char** arguments) { return Keeper().Run(count, arguments); }
