// Somebody who saves at random: parts, a linked copy of one, a library whose material another one has, and assemblies
// of them, each in windows of its own. In between he changes things wherever he is, makes new parts, takes others out,
// takes back, leaves commands half done, and closes with and without saving. Others copy, rename, replace and delete
// his files, or lock them. After each line six rules for files are checked, and a twin of the program finds in the
// files what the windows showed. All that he does is printed as a scenario, which the program plays again; "keeper
// FILE" does so with the checks.
#include <sys/resource.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "features/QORIDocRoots.h"
#include "features/documents/files.h"
#include "features/documents/links.h"
#include "features/records/Session.h"
#include "host/testing/RandomUser.h"
#include "host/testing/description.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "products/QORIProduct.h"
#include "system/files.h"

namespace {
namespace fs = std::filesystem;
using Documents = std::set<QORDocument*>;

// ---- what is there before a line, and after it

Documents ListOpen() {
  Documents open;
  for (features::Document* document : features::Session::Get().documents)
    if (auto* one = static_cast<QORDocument*>(document); document->undoable && !one->IsNull()) open.insert(one);
  return open;
}

Documents ListEdited() {
  Documents edited;
  for (QORFrmWindow* window : QORFrmLayout::GetCurrentLayout()->GetWindows())
    if (window->GetEditor()) edited.insert(window->GetEditor()->GetDocument());
  return edited;
}

// Such as a part within its assembly.
Documents ListEntered() {
  Documents entered;
  for (QORFrmWindow* window : QORFrmLayout::GetCurrentLayout()->GetWindows()) {
    QORBaseUnknown_var active =
        window->GetEditor() ? window->GetEditor()->GetUIActiveObject().GetLeafElement() : nullptr;
    if (QORIProduct_var component = active) active = component->ReferenceOf();
    entered.insert(QORDocument::Of(active));
  }
  return entered;
}

Documents WithShown(QORDocument& document) {
  Documents all{&document};
  for (auto& shown : document.ListShown()) all.insert(shown);
  return all;
}

Documents SourcesOf(const QORDocument& document) {
  Documents sources;
  for (features::Document* source : features::SourcesOf(document)) sources.insert(static_cast<QORDocument*>(source));
  return sources;
}

bool IsLibrary(QORDocument* document) { return !!QORIMaterialDocument_var(QORBaseUnknown_var(document)); }

// That it was made has been undone.
bool IsUnmade(QORDocument& document) { return !qor::RootsOf(&document).Size() && !IsLibrary(&document); }

// Files whose documents have closed since somebody looked last, with changes.
std::vector<std::string> closedWithChanges;

void Watch(QORDocument* document) {
  static Documents watched;
  if (!watched.insert(document).second) return;
  auto note = [document](auto&&...) {
    watched.erase(document);
    if (document->HasFile() && document->IsChanged() && !IsUnmade(*document))
      closedWithChanges.push_back(fs::path(document->GetPlace()).filename());
  };
  qor::Subscribe(document, document, QORDocument::Closing, note, nullptr);
}

struct File {
  std::string state;    // another one after each writing
  std::size_t content;  // perhaps the same
  bool isLocked;        // or copied from one that was
};

using Disk = std::map<std::string, File>;  // by places

constexpr const char* endings[] = {".QORPart", ".QORProduct", ".QORMaterial"};

Disk ReadDisk() {
  Disk disk;
  for (auto& entry : fs::recursive_directory_iterator(fs::current_path()))
    if (const std::string place = entry.path(); std::ranges::count(endings, entry.path().extension()))
      disk[place] = {qor::FileState(place.c_str()), std::hash<std::string>()(qor::ReadFile(place.c_str())),
                     (entry.status().permissions() & fs::perms::owner_write) == fs::perms::none};
  return disk;
}

// Of all files that were ever there: links may lead to one that is gone.
std::set<std::string> places;

struct Opened {
  explicit Opened(QORDocument& one)
      : document(&one),
        place(one.GetPlace()),
        isChanged(one.IsChanged()),
        isNew(!one.HasFile()),
        isEmpty(IsUnmade(one)),
        isEdited(ListEdited().contains(&one) || ListEntered().contains(&one)),
        content(one.content),
        shown(WithShown(one)),
        sources(SourcesOf(one)) {
    const fs::path called = one.GetDisplayName().ToUtf8();
    name = isNew ? called.stem() : called.filename();
    for (QORDocument* source : sources)
      if (source->HasFile()) leadsTo.insert(source->GetPlace());
    for (const std::string& file : places)
      if (features::LinksTo(one, file)) leadsTo.insert(file);
  }

  bool HasWork() const { return isChanged && !isEmpty; }

  features::Ref<QORDocument> document;
  std::string place, name;  // as questions call it
  bool isChanged, isNew;
  bool isEmpty;   // that it was made has been undone
  bool isEdited;  // it has a window, or people work in it in another one
  std::uint64_t content;
  Documents shown;                // itself and what it shows at any depth
  Documents sources;              // right behind its links
  std::set<std::string> leadsTo;  // also closed ones
};

struct Moment {
  Moment() : disk(ReadDisk()) {
    for (auto& [place, state] : disk) places.insert(place);
    for (QORDocument* document : ListOpen()) {
      open.emplace(document, *document);
      Watch(document);
    }
    windows = QORFrmLayout::GetCurrentLayout()->GetWindows().size();
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    auto found = open.find(editor ? editor->GetDocument() : nullptr);
    if (found != open.end()) current = &found->second;
  }

  Moment(const Moment&) = delete;

  const Opened* Find(const std::string& place) const {
    for (auto& [document, one] : open)
      if (one.place == place) return &one;
    return nullptr;
  }

  bool IsShown(const Opened& one) const {
    return one.isEdited || std::ranges::any_of(open, [&](auto& other) {
             return other.first != one.document && other.second.shown.contains(one.document);
           });
  }

  // Questions tell names without folders.
  bool IsOnlyOne(const Opened& one) const {
    return std::ranges::count_if(open, [&](auto& other) { return other.second.name == one.name; }) == 1;
  }

  std::map<QORDocument*, Opened> open;
  const Opened* current = nullptr;  // that of the window in front
  std::size_t windows;
  Disk disk;
};

// Not as a part of another name.
bool Names(const std::string& text, const std::string& name) {
  auto isPart = [&](std::size_t at) { return at < text.size() && (std::isalnum(text[at]) || text[at] == '.'); };
  for (std::size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1))
    if ((!at || !isPart(at - 1)) && (!isPart(at + name.size()) || !isPart(at + name.size() + 1))) return true;
  return false;
}

struct Question {
  bool Offers(const char* button) const { return std::ranges::count(buttons, button) > 0; }

  bool Gets(const char* button) const { return answer == 1 && line == button; }

  std::string text;
  std::vector<std::string> buttons;
  int answer;
  std::string line = {};  // the button, or the file
};

// A line with all that came of it.
struct Deed {
  std::string line;
  bool done;
  const Moment &before, &after;
  std::vector<Question> questions;
  std::string message;

  bool Is(const char* start) const { return line.starts_with(start); }

  bool IsWritten(const std::string& place) const {
    auto now = after.disk.find(place), former = before.disk.find(place);
    return now != after.disk.end() && (former == before.disk.end() || former->second.state != now->second.state);
  }

  std::set<std::string> ListWritten() const {
    std::set<std::string> written;
    for (auto& [place, state] : after.disk)
      if (IsWritten(place)) written.insert(place);
    return written;
  }

  bool IsClosing() const { return Is("start Close") || Is("start Quit"); }

  bool HasClosed() const { return after.windows < before.windows; }

  bool HasLeft(const Opened& one) const { return !after.open.contains(one.document); }

  // About that one, when it is given.
  const Question* FindQuestion(const char* button, const std::string& name = "") const {
    auto isMeant = [&](auto& question) {
      return question.Offers(button) && (name.empty() || Names(question.text, name));
    };
    auto found = std::ranges::find_if(questions, isMeant);
    return found == questions.end() ? nullptr : &*found;
  }
};

class Keeper : public RandomUser {
 public:
  Keeper() {
    qor::SetBoxHost([this](QORCommand*, const QORUnicodeString& text, const QORUnicodeString&, qor::BoxChoice* choice) {
      return Answer(text.ToUtf8(), choice);
    });
  }

 private:
  // Some begin with many windows, others with few.
  void Work(int steps) override {
    for (int i = Below(7); i > 0; --i) Do("start Close");
    for (int i = 1; i <= steps && !faults; ++i) Step();
  }

  void Step() {
    ActAnyhow(*this, {{5, &Keeper::Go},
                      {3, &Keeper::Enter},
                      {6, &Keeper::Change},
                      {2, &Keeper::ChangeMaterial},
                      {3, &Keeper::MakePart},
                      {2, &Keeper::Insert},
                      {2, &Keeper::TakeOut},
                      {2, &Keeper::PasteLinked},
                      {2, &Keeper::LeaveHalfDone},
                      {3, &Keeper::Undo},
                      {1, &Keeper::Redo},
                      {5, &Keeper::Save},
                      {2, &Keeper::SaveAs},
                      {4, &Keeper::Close},
                      {2, &Keeper::Quit},
                      {1, &Keeper::CopyFolder},
                      {1, &Keeper::RenameFolder},
                      {1, &Keeper::Replace},
                      {1, &Keeper::Lose},
                      {1, &Keeper::Lock}});
  }

  // ---- the rules

  void CheckRules(const Deed& deed) {
    for (auto rule : {&Keeper::OnlySavesWrite, &Keeper::ClosingAsks, &Keeper::SaveWrites, &Keeper::SaveAsWrites,
                      &Keeper::MissingFilesStay, &Keeper::FilesLeadToFiles, &Keeper::LinksMeanNeighbours,
                      &Keeper::OpeningShows, &Keeper::PeopleAreTold, &Keeper::FilesHoldWhatIsShown})
      (this->*rule)(deed);
  }

  void OnlySavesWrite(const Deed& deed) {
    if (deed.Is("save") || deed.Is("start Save") || deed.IsClosing() || IsByOthers(deed.line)) return;
    if (!deed.ListWritten().empty()) Blame(deed, "a file was written");
  }

  // In one question and by name, about the document itself and every changed one that leaves memory with it, but for
  // new ones that people deleted, and about new ones that these need. With Save each one is tried, and no changes get
  // into a file that people were not asked about, or discarded. Whatever else makes a document leave must ask, too.
  void ClosingAsks(const Deed& deed) {
    for (const std::string& name : std::exchange(closedWithChanges, {}))
      if (!std::ranges::any_of(deed.questions, [&](auto& any) { return any.Gets("Discard") && Names(any.text, name); }))
        Blame(deed, name + " closed with changes that nobody discarded");
    std::set<const Question*> asked;
    for (auto& [document, one] : deed.before.open) {
      const bool isMeant = deed.Is("start Close") && deed.done && &one == deed.before.current;
      if (!one.HasWork() || (one.isNew && !deed.before.IsShown(one))) continue;
      const Question* question = deed.FindQuestion("Discard", one.name);
      if (!question && (isMeant || deed.HasLeft(one))) Blame(deed, one.name + " has changes, and nobody asked");
      if (!question && deed.IsClosing() && deed.IsWritten(document->GetPlace()))
        Blame(deed, one.name + " was written, and nobody asked");
      if (!question || !deed.before.IsOnlyOne(one)) continue;
      asked.insert(question);
      const bool isSaved =
          std::ranges::any_of(deed.questions, [&](auto& any) { return any.Gets("Save") && Names(any.text, one.name); });
      if (!isSaved && deed.IsWritten(one.place)) Blame(deed, one.name + " was written though it was discarded");
      if (!isSaved && !isMeant && !one.isNew && deed.HasClosed() && !deed.HasLeft(one))
        Blame(deed, one.name + " stays, and people were asked");
      if (isSaved && !one.isNew && CanBeWritten(deed, one) && !deed.IsWritten(one.place))
        Blame(deed, one.name + " was not saved, though people wanted it");
    }
    if (asked.size() > 1 && deed.Is("start Close")) Blame(deed, "people were asked about changes twice");
    const bool isCancelled = std::ranges::any_of(
        deed.questions, [](auto& question) { return question.Offers("Discard") && question.answer != 1; });
    if (isCancelled && deed.HasClosed()) Blame(deed, "a window closed though people cancelled");
    const bool isGivenUp = std::ranges::any_of(deed.questions, [](auto& question) { return question.answer != 1; });
    if (deed.IsClosing() && !isGivenUp && !deed.HasClosed() && !HasFailed())
      Blame(deed, "the window stays, and nobody was told");
  }

  // New documents get theirs with the first one that shows them.
  void FilesLeadToFiles(const Deed& deed) {
    for (auto& [document, made] : deed.after.open)
      for (auto& [other, one] : deed.after.open)
        if (made.isNew && !one.isNew && !one.isChanged && one.sources.contains(document) &&
            one.shown.contains(document))
          Blame(deed, one.name + " was written without " + made.name);
  }

  // The document, the changed ones that it shows, and new ones that their links need. Nothing else.
  void SaveWrites(const Deed& deed) {
    const Opened* saved = deed.before.current;
    if (!saved || !(deed.line == "start Save" || (deed.line == "start SaveAs" && saved->isNew))) return;
    const Documents meant = ListSavedWith(deed.before, *saved);
    CheckWritten(deed, meant);
    for (QORDocument* document : meant) {
      const Opened& one = deed.before.open.at(document);
      if (deed.done && !HasFailed() && one.isChanged && !one.isNew && CanBeWritten(deed, one) &&
          !deed.IsWritten(one.place))
        Blame(deed, one.name + " was not written");
    }
  }

  // One new file, and files for new documents below. Nothing else, in no folder.
  void SaveAsWrites(const Deed& deed) {
    const Opened* saved = deed.before.current;
    if (!saved || deed.line != "start SaveAs" || saved->isNew) return;
    Documents meant = ListSavedWith(deed.before, *saved);
    if (saved->place != fs::absolute(fileToSave).lexically_normal())
      std::erase_if(meant, [&](QORDocument* one) { return one != saved->document && !deed.before.open.at(one).isNew; });
    CheckWritten(deed, meant);
  }

  // A document without changes is never written because its file is missing. When it leaves memory, people are asked.
  void MissingFilesStay(const Deed& deed) {
    for (auto& [document, one] : deed.before.open) {
      if (one.isNew || one.isChanged || one.isEmpty || deed.before.disk.contains(one.place)) continue;
      const bool isAsked =
          std::ranges::any_of(deed.questions, [&](auto& question) { return Names(question.text, one.name); });
      const bool isChosen = deed.Is("start Save") && &one == deed.before.current;
      if (deed.IsWritten(one.place) && !isAsked && !isChosen && !IsByOthers(deed.line))
        Blame(deed, one.name + " was missing, and was written again");
      if (deed.HasLeft(one) && !isAsked && !deed.after.Find(one.place) && !deed.after.disk.contains(one.place))
        Blame(deed, one.name + " is nowhere any more, and nobody asked");
    }
  }

  // A link means the file at the same relative place, seen from where the document was saved last, else the one at the
  // former place. Empty when both are missing.
  template <class IsThere>  // bool IsThere(const std::string& place)
  std::string FindMeant(const std::string& source, const std::string& place, IsThere&& isThere) {
    const fs::path way = fs::relative(source, stored[place].folder);
    const std::string beside = (fs::path(place).parent_path() / way).lexically_normal();
    return isThere(beside) ? beside : isThere(source) ? source : "";
  }

  void LinksMeanNeighbours(const Deed& deed) {
    auto isThere = [&](const std::string& place) { return deed.after.disk.contains(place) || deed.after.Find(place); };
    for (auto& [document, one] : deed.after.open) {
      const bool isRead = deed.Is("open ") && !deed.before.open.contains(document) && !one.isNew && !one.isChanged;
      if (!isRead || !stored.contains(one.place)) continue;
      std::set<std::string> meant, found;
      for (const std::string& source : stored[one.place].leadsTo)
        if (source != one.place) meant.insert(FindMeant(source, one.place, isThere));
      meant.erase("");
      std::ranges::copy_if(one.leadsTo, std::inserter(found, found.end()), isThere);
      if (found != meant) Blame(deed, one.name + " leads to " + List(found) + ", and means " + List(meant));
    }
  }

  // What is in the file, unless something of the user's hangs on what is in memory.
  void OpeningShows(const Deed& deed) {
    if (!deed.Is("open ") || !deed.done || !deed.after.current) return;
    const Opened& shown = *deed.after.current;
    const Opened* former = deed.before.Find(shown.place);
    const bool isHeld = former && (former->isEdited || former->isChanged || worked.contains(former->document) ||
                                   Quietly("show panel Pad"));
    if (isHeld || shown.isChanged || !deed.after.disk.contains(shown.place)) return;
    if (states[shown.document] != deed.after.disk.at(shown.place).content)
      Blame(deed, shown.name + " shows what was in the file before");
  }

  // What else was written, what has changes and was left out, which files are missing, and what is older than its file.
  void PeopleAreTold(const Deed& deed) {
    const bool isGivenUp = deed.line == "start SaveAs" && deed.ListWritten().empty();
    const bool isSave = deed.Is("start Save") && deed.done && deed.after.current && !isGivenUp && !HasFailed();
    const bool isOpened = deed.Is("open ") && deed.done && deed.after.current;
    if (!isSave && !isOpened) return;
    for (QORDocument* shown : deed.after.current->shown) {
      const Opened& one = deed.after.open.at(shown);
      auto file = deed.after.disk.find(one.place);
      const bool isOther = &one != deed.after.current, isMissing = !one.isNew && file == deed.after.disk.end();
      const bool isOld = !one.isNew && !isMissing && states[shown] != file->second.content;
      std::string what;
      if (isSave && isOther && deed.IsWritten(one.place)) what = "was written";
      if (isSave && isOther && one.HasWork() && !deed.FindQuestion("Overwrite", one.name)) what = "still has changes";
      if (isSave && isOther && isMissing) what = "is missing";
      if (isOpened && isOld) what = "was replaced";
      if (!what.empty() && !Names(deed.message, one.name)) Blame(deed, one.name + " " + what + ", and nobody was told");
    }
  }

  // The document, what it shows with changes, and new ones to which links of these lead.
  static Documents ListSavedWith(const Moment& before, const Opened& saved) {
    Documents meant{saved.document};
    for (QORDocument* shown : saved.shown)
      if (before.open.at(shown).isChanged || before.open.at(shown).isNew) meant.insert(shown);
    for (std::size_t count = 0; count != meant.size();) {
      count = meant.size();
      for (QORDocument* one : Documents(meant))
        for (QORDocument* source : before.open.at(one).sources)
          if (auto known = before.open.find(source); known != before.open.end() && known->second.isNew)
            meant.insert(source);
    }
    return meant;
  }

  // Each file that was written is that of one of these, as it is called by now, and of no other document.
  void CheckWritten(const Deed& deed, const Documents& meant) {
    for (const std::string& place : deed.ListWritten()) {
      Documents there;
      for (auto& [document, one] : deed.after.open)
        if (one.place == place) there.insert(document);
      if (there.size() != 1 || !meant.contains(*there.begin())) Blame(deed, NameOf(place) + " was written");
    }
  }

  // It is there, or may come again; there is room, nobody has locked it, and people did not want to keep what others
  // put there.
  bool CanBeWritten(const Deed& deed, const Opened& one) const {
    if (room != RLIM_INFINITY) return false;
    const bool isKept = std::ranges::any_of(
        deed.questions, [&](auto& question) { return question.Offers("Overwrite") && question.answer != 1; });
    auto file = deed.before.disk.find(one.place);
    return !isKept && (file == deed.before.disk.end() || !file->second.isLocked);
  }

  void Blame(const Deed& deed, const std::string& what) {
    Complain(what + ": " + deed.line + "\n  told: " + deed.message);
  }

  // ---- what he does

  // The rules look at each line, and at what he was asked. Answers are printed before the line that needs them.
  bool Do(const std::string& line) override {
    if (line.starts_with("answer ")) return RandomUser::Do(line);
    const Moment before;
    questions.clear();
    given.clear();
    std::cout << "# next: " << line << std::endl;
    SetRoom(room);
    const bool done = Quietly(line);
    SetRoom(RLIM_INFINITY);
    std::cout << given << line << std::endl;
    const Moment after;
    const Deed deed{line, done, before, after, questions, QORApplicationFrame::GetFrame()->GetMessage().ToUtf8()};
    Remember(deed);
    CheckRules(deed);
    room = RLIM_INFINITY;
    return done;
  }

  // For each file.
  static void SetRoom(rlim_t bytes) {
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = bytes;
    setrlimit(RLIMIT_FSIZE, &limit);
  }

  // What is played again brings its answers along.
  int Answer(const std::string& text, qor::BoxChoice* choice) {
    Question question{text, choice ? choice->lines : std::vector<std::string>(), 1};
    auto& scripted = qor::GetScriptedBoxes().answers;
    std::string line;
    if (!scripted.empty()) {
      question.answer = scripted.front().button;
      line = scripted.front().line;
      scripted.pop_front();
    } else {
      if (question.Offers("Discard")) {
        question.answer = Below(8) ? 1 : 2;
        if (question.answer == 1) line = Below(2) ? "Save" : "Discard";
      }
      if (question.Offers("Part")) line = "Part";
      if (question.Offers("Overwrite")) question.answer = overwrites ? 1 : 2;
      if (choice && choice->kind == qor::BoxChoice::FileToSave) {
        // He gives up where he may not have the name. As he quits, he may be asked for those of several kinds.
        question.answer = questions.empty() || questions.back().Offers("Discard") ? 1 : 2;
        if (question.answer == 1) line = fs::path(fileToSave).replace_extension(choice->lines.front().substr(1));
      }
      given += "answer " + std::to_string(question.answer) + (line.empty() ? "" : " " + line) + "\n";
    }
    if (choice && choice->kind == qor::BoxChoice::FileToSave && question.answer == 1) choice->file = fileToSave = line;
    if (auto found = std::ranges::find(question.buttons, line); choice && found != question.buttons.end())
      choice->chosen = int(found - question.buttons.begin());
    question.line = line;
    questions.push_back(question);
    return question.answer;
  }

  // Where files come from, for the rules: what they lead to as they were saved, and what documents have read or
  // written.
  void Remember(const Deed& deed) {
    if (deed.Is("duplicate ") && deed.done) {
      std::istringstream words(deed.line);
      std::string word, file, copy;
      words >> word >> file >> copy;
      stored[fs::absolute(copy).lexically_normal()] = stored[fs::absolute(file).lexically_normal()];
    }
    std::erase_if(states, [&](auto& known) { return !deed.after.open.contains(known.first); });
    for (auto& [document, one] : deed.after.open) {
      auto former = deed.before.open.find(document);
      // Some are read between two lines, as idle work needs them.
      const bool isSame = former != deed.before.open.end() && states.contains(document);
      const bool isWritten = deed.IsWritten(one.place) && !IsByOthers(deed.line);
      // Who agrees to replace a file knows that somebody else wrote it, also when that fails then.
      const Question* replaces = deed.FindQuestion("Overwrite", one.name);
      const bool isKnown = isWritten || (replaces && replaces->answer == 1);
      if (!isSame) worked.erase(document);
      if (isSame && former->second.content != one.content)
        worked.merge(deed.line == "undo" ? WithAllSources(document) : Documents{document});
      if (isSame && !isKnown) continue;
      auto file = deed.after.disk.find(one.place);
      states[document] = file == deed.after.disk.end() ? 0 : file->second.content;
    }
    for (const Moment* moment : {&deed.before, &deed.after})  // some are closed after that
      for (auto& [document, one] : moment->open) {
        if (!deed.IsWritten(one.document->GetPlace()) || IsByOthers(deed.line)) continue;
        Stored& saved = stored[one.document->GetPlace()] = {one.document->GetFolder(), one.leadsTo};
        for (QORDocument* source : one.sources)  // new ones have a file by now
          if (moment->open.contains(source) && source->HasFile()) saved.leadsTo.insert(source->GetPlace());
      }
  }

  static bool IsByOthers(const std::string& line) {
    return line.starts_with("duplicate ") || line.starts_with("lose ") || line.starts_with("write ");
  }

  static std::string NameOf(const std::string& place) { return fs::relative(place, fs::current_path()); }

  static std::string List(const std::set<std::string>& places) {
    std::string names;
    for (const std::string& place : places) qor::AddToList(names, NameOf(place));
    return names.empty() ? "nothing" : names;
  }

  static std::vector<std::string> ListFiles(std::initializer_list<const char*> wanted) {
    std::vector<std::string> files;
    for (auto& [place, state] : ReadDisk())
      if (std::ranges::count(wanted, fs::path(place).extension())) files.push_back(NameOf(place));
    return files;
  }

  bool DoWithFile(const std::string& start, std::initializer_list<const char*> wanted) {
    const auto files = ListFiles(wanted);
    return !files.empty() && Do(start + Any(files));
  }

  void Go() { DoWithFile("open ", {".QORPart", ".QORProduct", ".QORMaterial"}); }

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
    QORDocument* document = Current();
    if (document && IsLibrary(document))
      Do("doubleclick \"New Material\" of libraryFrame/viewer") || Do("doubleclick \"New Material\" of L/viewer");
    else if (!DoWithAny("select", "image") || !Do("key Alt+Return"))
      return;
    Do("set Properties/DensityEditor " + std::to_string(1000 + Below(9) * 1000));
    Do("press Properties/OK");
  }

  // With a name, or as people do, who give it one when they save it.
  bool StartPart() { return Do(Below(2) ? "new QORPart" : "start New"); }

  void MakePart() {
    if (!DoWithAny("select", "I_ASMPRODUCT")) return StartPart() ? Draw() : void();
    Do("workbench PrtWks");
    Draw();
    Do("workbench PRDWorkshop");
  }

  void Draw() {
    Do("start Sketch \"XY rectangle 0 0 " + std::to_string(5 + Below(90)) + " 20\"");
    if (Below(4)) Do("start Pad \"Sketch.1 10\"");
  }

  void Insert() { DoWithFile("start InsertComponent ", {".QORPart", ".QORProduct"}); }

  void TakeOut() {
    if (DoWithAny("select", "I_ASM")) Do("start Delete");
    if (Quietly("show panel DeleteDlg_")) Do("press DeleteDlg_/OK");  // it tells what goes with it
  }

  // A body of one part in another, both perhaps new.
  void PasteLinked() {
    if (!DoWithAny("select", "I_Body") || !Do("start Copy")) return;
    if (!Below(4) || !DoWithFile("open ", {".QORPart"})) StartPart();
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

  // ---- saving and closing

  static QORDocument* Current() {
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    return editor ? editor->GetDocument() : nullptr;
  }

  // With what he answers, whatever he is asked.
  void Decide(const std::string& line) {
    static const char *const names[] = {"X", "Y", "Z", "F", "A"}, *const places[] = {"", "", "one/", "two/"};
    if (!Current()) return Go();
    if (!Below(6)) Recall(fills + std::to_string(2000 + Below(6000)));
    overwrites = Below(3);
    fileToSave = Any(places) + std::string(Any(names)) + "." + Current()->IsA();
    Do(line);
    if (HasFailed()) Do("press Error/OK");
  }

  bool HasFailed() { return Quietly("show panel Error"); }

  void Save() { Decide("start Save"); }

  void SaveAs() { Decide("start SaveAs"); }

  void Close() { Decide("start Close"); }

  void Quit() { Decide("start Quit"); }

  // ---- what others do to the files

  static constexpr const char* folders[] = {"", "one", "two"};

  // Answers those that were copied.
  std::vector<std::string> CopyFiles() {
    const fs::path from = Any(folders), to = Any(folders);
    std::vector<std::string> files = ListFiles({".QORPart", ".QORProduct", ".QORMaterial"});
    std::erase_if(files, [&](const fs::path& file) { return from == to || file.parent_path() != from; });
    for (const std::string& file : files) Do("duplicate " + file + " " + (to / fs::path(file).filename()).string());
    return files;
  }

  void CopyFolder() { CopyFiles(); }

  void RenameFolder() {
    for (const std::string& file : CopyFiles()) Do("lose " + file);
  }

  // By a part that leads nowhere: else it could lead to itself. Mostly he looks at it then.
  void Replace() {
    const auto files = ListFiles({".QORPart"});
    if (files.empty()) return;
    const std::string by = Any(files), file = Any(files);
    if (stored[fs::absolute(by)].leadsTo.empty() && Do("duplicate " + by + " " + file) && Below(3)) Do("open " + file);
  }

  void Lose() { DoWithFile("lose ", {".QORPart", ".QORProduct"}); }

  void Lock() {
    const auto files = ListFiles({".QORPart", ".QORProduct", ".QORMaterial"});
    if (!files.empty()) Recall((Below(3) ? locks : unlocks) + Any(files));
  }

  void Recall(const std::string& comment) override {
    if (comment.starts_with(fills)) {
      std::cout << comment << std::endl;
      room = std::stoul(comment.substr(fills.size()));
    }
    for (const std::string& start : {locks, unlocks}) {
      if (!comment.starts_with(start)) continue;
      std::cout << comment << std::endl;
      const std::string file = fs::absolute(comment.substr(start.size())).lexically_normal();
      fs::permissions(file, fs::perms(start == locks ? 0444 : 0644));
    }
  }

  // ---- what the twin looks at

  std::string Look(const std::string& file) {
    if (!Quietly("open " + file)) return "it does not open: " + log.str();
    return DescribeDocument();
  }

  // He changes a part, or looks what has become of an assembly, and tells what he sees.
  std::string GoOn(const std::string& file) {
    if (!Quietly("open " + file)) return "it does not open: " + log.str();
    Quietly("activate " + fs::path(file).stem().string());
    const auto pads = ListPads();
    if (!pads.empty()) Quietly("start Change \"" + pads.front() + " FirstLength 37\"");
    std::string text;
    for (const char* line : {"start UpdateHeader", "start UpdateProduct", "show volume", "show box"}) {
      Quietly(line);
      text += log.str();
    }
    return text;
  }

  static Documents WithAllSources(QORDocument* document) {
    Documents all = WithShown(*document);
    for (std::size_t count = 0; count != all.size();) {
      count = all.size();
      for (QORDocument* one : Documents(all)) all.merge(SourcesOf(*one));
    }
    return all;
  }

  // What has no changes is in the files, once commands are given up that wait. What links lead to must be there, too,
  // here and from the file: a part may have gone on with an equal one in another folder, whose library is missing.
  void FilesHoldWhatIsShown(const Deed& deed) {
    if (deed.Is("start Save") || deed.IsClosing()) LetTwin([this] { LookAtFiles(); });
  }

  void LookAtFiles() {
    for (QORDocument* document : ListEdited())
      if (document->HasFile() && Quietly("open " + document->GetPlace()))
        for (int i = 0; i < 5; ++i) Quietly("escape");
    const Disk disk = ReadDisk();
    auto isThere = [&](const std::string& place) { return disk.contains(place); };
    auto isInFile = [&](QORDocument* one) {
      auto file = disk.find(one->GetPlace());
      std::set<std::string> sources = Opened(*one).leadsTo;
      for (const std::string& source : stored[one->GetPlace()].leadsTo)
        sources.insert(FindMeant(source, one->GetPlace(), isThere));
      return !one->IsChanged() && file != disk.end() && states[one] == file->second.content &&
             std::ranges::all_of(sources, isThere);
    };
    std::map<std::string, std::string> shown;
    for (QORDocument* document : ListOpen())
      if (std::ranges::all_of(WithAllSources(document), isInFile)) shown[document->GetPlace()];
    for (auto& [file, text] : shown) text = Look(file);
    std::map<std::string, std::string> goingOn;
    for (auto& [file, text] : shown) goingOn[file] = GoOn(file);
    // The source of a copy may have been taken back in another window, and still be in its file.
    std::erase_if(shown, [](auto& one) { return one.second.find("PrdInput = nothing") != std::string::npos; });
    while (QORFrmEditor::GetCurrentEditor()) Quietly("close");
    for (auto& [file, text] : shown)
      if (std::string now = Look(file); now != text)
        Complain(NameOf(file) + " has no changes, but its file differs\n" + Difference(text, now));
    for (auto& [file, text] : goingOn)
      if (std::string now = GoOn(file); now != text)
        Complain(NameOf(file) + " goes on in another way from its file\n" + Difference(text, now));
  }

  struct Stored {
    std::string folder;
    std::set<std::string> leadsTo;
  };

  inline static const std::string locks = "# locks ", unlocks = "# unlocks ", fills = "# the next line finds bytes: ";
  rlim_t room = RLIM_INFINITY;
  bool overwrites = false;        // what he answers
  std::string fileToSave, given;  // his answers to the last line, as lines
  std::vector<Question> questions;
  std::map<std::string, Stored> stored;        // what files lead to, by their places
  std::map<QORDocument*, std::size_t> states;  // of its file, when a document read or wrote it, or people heard of it
  Documents worked;  // with steps that can be taken back or done again, and what the latter were built from
};
}  // namespace

int main(int count, char** arguments) { return Keeper().Run(count, arguments); }
