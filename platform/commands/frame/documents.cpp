#include "commands/frame/documents.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <ranges>
#include <set>

#include "commands/dialogs/engine.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "commands/history/turn.h"
#include "features/QORIDocRoots.h"
#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/file_rules.h"
#include "features/documents/files.h"
#include "features/documents/links.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "products/services.h"
#include "system/catalogs.h"
#include "system/dictionary.h"
#include "system/errors.h"
#include "system/files.h"

namespace qor {
using features::IsAmong;

static constexpr char FileTexts[] = "QORFileCommand";

static QORUnicodeString FileText(const char* key, const QORUnicodeString& parameter = "") {
  return QORMsgCatalog::BuildMessage(FileTexts, key, &parameter, 1, key);
}

[[noreturn]] static void Refuse(const char* key, const QORUnicodeString& what = "") {
  auto* error = new QORInputError(key, FileTexts);
  error->SetNLSParameters(1, &what);
  Raise(error);
}

// Containers are prepared in the same way, but only documents have roots.
std::vector<std::string> ListDocumentTypes() {
  std::vector<std::string> types;
  std::ranges::set_intersection(FindExtendedTypes(QORInit::ClassId()), FindExtendedTypes(QORIDocRoots::ClassId()),
                                std::back_inserter(types));
  return types;
}

QORUnicodeString TitleOfDocumentType(const std::string& type) {
  return QORMsgCatalog::BuildMessage(type.c_str(), "Title", nullptr, 0, type.c_str());
}

// ---- new and open

// A file is opened as what its ending tells: "Bush 8.5" needs one, and so does an assembly called "Vice.QORPart".
static QORUnicodeString WithOwnEnding(const std::string& file, const std::string& type) {
  std::string ending = std::filesystem::path(file).extension().string();
  return (!ending.empty() && IsSameSuffix(ending.substr(1), type) ? file : file + "." + type).c_str();
}

static QORFrmEditor* Edit(QORDocument* document) {
  if (QORFrmEditor* editor = QORFrmEditor::Open(document)) return editor;
  Refuse("CannotEdit", document->GetDisplayName());
}

// A document that fails on the way does not stay open.
static void DoOrClose(QORDocument* document, const std::function<void()>& work) {
  QORError* error = Guard(work);
  if (!error) return;
  document->Close();
  Raise(error);
}

QORFrmEditor* NewDocument(const std::string& type, const QORUnicodeString& file) {
  static std::map<std::string, int> counts;
  QORHistory::Rest();
  QORDocument* document = QORDocument::Create(file.IsEmpty() ? file : WithOwnEnding(file.ToUtf8(), type), type);
  if (file.IsEmpty())
    document->SetDisplayName(TitleOfDocumentType(type) + std::to_string(++counts[type]).c_str() + "." + type.c_str());
  QORFrmEditor* editor = nullptr;
  DoOrClose(document, [&] {
    QORInit_var(QORBaseUnknown_var(document))->Init(0);
    editor = Edit(document);
  });
  if (file.IsEmpty()) document->SetUnchanged();  // nothing of the user's is in it yet
  return editor;
}

using Documents = QORDocument::Documents;

// Empty when there are none.
static QORUnicodeString ListNames(const char* key, const std::vector<std::string>& names) {
  std::string list;
  for (const std::string& name : names) AddToList(list, name);
  return list.empty() ? QORUnicodeString() : FileText(key, list.c_str());
}

// Those below the document are named from there.
static QORUnicodeString ListFiles(const char* key, std::vector<std::string> files, const QORDocument& document) {
  for (std::string& file : files) file = document.NameFromHere(file);
  return ListNames(key, files);
}

// That of its file, without the folder, as windows tell it. One without a file has no ending yet.
static std::string NameForUser(const QORDocument& document) {
  const std::filesystem::path name = NativePath(document.GetDisplayName());
  return document.HasFile() ? name.filename() : name.stem();
}

static QORUnicodeString ListDocuments(const char* key, const Documents& documents) {
  std::vector<std::string> names;
  for (auto& one : documents) names.push_back(NameForUser(*one));
  return ListNames(key, names);
}

static void TellEach(const std::vector<QORUnicodeString>& texts) {
  for (const QORUnicodeString& text : texts) TellTogether([text] { return text; });
}

void TellMissingFiles(QORDocument& document) {
  TellEach({ListFiles("Missing", PrdListMissingFiles(&document), document)});
}

// The copy goes on with those of the first folder.
static QORUnicodeString ListForgottenFiles(QORDocument& copy) {
  std::vector<std::string> files;
  for (auto& below : copy.ListShown())
    if (features::WasForgotten(copy, below->GetPlace())) files.push_back(below->GetPlace());
  std::ranges::sort(files);
  const bool isLeftBehind = std::ranges::includes(PrdListLeftBehind(&copy), files);
  return ListFiles(isLeftBehind ? "LeftBehind" : "Forgotten", files, copy);
}

// What people see is older than the file.
static QORUnicodeString ListOlder(QORDocument& document) {
  Documents older = document.ListShown();
  older.emplace_back(&document);
  std::erase_if(older, [](auto& one) { return !one->HasFile() || !one->IsFileReplaced(); });
  return ListDocuments("Older", older);
}

static void TellOfFilesBelow(QORDocument& document) {
  TellEach({ListForgottenFiles(document), ListFiles("Missing", PrdListMissingFiles(&document), document),
            ListOlder(document)});
}

static QORFrmEditor* ReturnTo(QORDocument* document) {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout->GetWindows()) {
    QORFrmEditor* editor = window->GetEditor();
    if (!editor || editor->GetDocument() != document) continue;
    layout->SetCurrentWindow(window);
    TellEach({ListOlder(*document)});
    return editor;
  }
  QORFrmEditor* editor = QORFrmEditor::Open(document);  // it was there for others that need it
  TellOfFilesBelow(*document);
  return editor;
}

static std::string lastFolder;  // of what was opened or saved last

std::string FindFolderOfWork() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  std::string folder = editor ? editor->GetDocument()->GetFolder() : "";
  return folder.empty() ? lastFolder : folder;
}

static Documents ListOpen() {
  Documents open;
  for (features::Document* document : features::Session::Get().documents)
    if (document->undoable) open.emplace_back(static_cast<QORDocument*>(document));
  return open;
}

static std::vector<QORFrmEditor*> ListEditors() {
  std::vector<QORFrmEditor*> editors;
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout ? layout->GetWindows() : std::vector<QORFrmWindow*>())
    if (QORFrmEditor* editor = window->GetEditor();
        editor && editor->GetDocument() && !std::ranges::count(editors, editor))
      editors.push_back(editor);
  return editors;
}

static bool HasWindow(const QORDocument& document) {
  return std::ranges::any_of(ListEditors(), [&](QORFrmEditor* editor) { return editor->GetDocument() == &document; });
}

// In windows. Where there are none, whoever opened a document holds it.
static std::set<QORDocument*> ListSeen() {
  const Documents open = QORFrmLayout::GetCurrentLayout() ? Documents() : ListOpen();
  std::set<QORDocument*> seen(open.begin(), open.end());
  for (QORFrmEditor* editor : ListEditors()) {
    const Documents shown = editor->GetDocument()->ListShown();
    seen.insert(editor->GetDocument());
    seen.insert(shown.begin(), shown.end());
  }
  return seen;
}

// What windows need that stay when others close: what they show, and what people can take back or do again there. What
// closes with changes is gone for them, too, with all that they show only by that. Whoever needs other documents that
// close reads their files.
static features::DocumentSet ListNeeded(const Documents& leaving = {}) {
  const features::DocumentSet closing(leaving.begin(), leaving.end());
  features::DocumentSet lost = closing, direct, needed;
  std::erase_if(lost, [](auto* one) { return !one->IsChanged(); });
  if (!QORFrmLayout::GetCurrentLayout())
    for (auto& open : ListOpen())
      if (!closing.contains(open)) direct.insert(open);
  for (QORFrmEditor* editor : ListEditors()) {
    if (closing.contains(editor->GetDocument())) continue;
    direct.merge(editor->GetHistory().GetNeeded());
    features::DocumentSet reached;
    features::AddWithSources(*editor->GetDocument(), reached, lost);
    for (auto& shown : editor->GetDocument()->ListShown())
      if (reached.contains(shown)) direct.insert(shown);
  }
  std::erase_if(direct, [&](auto* one) { return lost.contains(one); });
  for (const features::Document* one : direct) features::AddWithSources(*one, needed, closing);
  return needed;
}

// Answers what the work finds where people have only done what they completed. What commands would take back if they
// were cancelled belongs in no file, and nobody is asked about it.
template <class Work>
static auto AsCompleted(Work&& work) {
  decltype(work()) found{};
  features::Journal::Get().Without(StateEngine::ListRevocable(), [&] { found = work(); });
  return found;
}

static QORDocument* Read(const QORUnicodeString& file) {
  QORDocument* document = QORDocument::Create(file);
  DoOrClose(document, [&] {
    QORIPersistent_var stored = QORBaseUnknown_var(document);
    if (!stored) Refuse("CannotLoad", file);
    stored->Load(file.ConvertToChar(), 1);
    if (QORInit_var init = QORBaseUnknown_var(document)) init->Init(0);
  });
  document->SetUnchanged();  // preparing it for work is no change of the user's
  return document;
}

// Two copies of a document would overwrite each other's changes. So one that is open stays, unless its file was
// replaced and can be read: then whoever shows it goes on with that.
static QORDocument* FindCurrent(const QORUnicodeString& file) {
  QORDocument* open = GetDocumentFromStorageName(file);
  if (open) open->FollowForeignFile();
  if (!open || !open->HasFile() || !open->IsFileReplaced() || !features::MayReadAgain(*open, QORHistory::ListAtWork()))
    return open;
  QORDocument* read = nullptr;
  if (!Guarded([&] { read = Read(file); })) return open;
  open->Close();
  return read;
}

QORDocument* LoadDocument(const QORUnicodeString& file) {
  QORDocument* open = FindCurrent(file);
  return open ? open : Read(file);
}

QORFrmEditor* OpenDocument(const QORUnicodeString& file) {
  QORHistory::Rest();
  if (QORDocument* open = FindCurrent(file))
    if (QORFrmEditor* editor = ReturnTo(open)) return editor;
  QORDocument* document = LoadDocument(file);
  QORFrmEditor* editor = nullptr;
  DoOrClose(document, [&] { editor = Edit(document); });
  document->SetUnchanged();
  lastFolder = document->GetFolder();
  TellOfFilesBelow(*document);
  return editor;
}

// ---- save

// Nothing is lost when it closes.
static bool IsInFile(const QORDocument& document) {
  return document.HasFile() && !document.IsChanged() && !document.IsFileGone();
}

// Each of the two would write over what the other has. One that is only there for others gives way once the new one is
// written: their links lead to that then, and what people took out can still come back.
static void RefuseTaken(const QORDocument& document, const QORUnicodeString& file) {
  QORDocument* open = GetDocumentFromStorageName(file);
  if (!open || open == &document) return;
  if (open->IsLocked() || !IsInFile(*open) || ListSeen().contains(open)) Refuse("IsOpen", file);
}

// Those that show it go on with it, and have a change to save. One that no window shows does not: whoever needs it next
// finds what its file says.
static void CloseUnseenAround(QORDocument& document) {
  const std::set<QORDocument*> seen = ListSeen();
  Documents unseen = ListOpen();
  std::erase_if(unseen, [&](auto& other) {
    return seen.contains(other) || !IsInFile(*other) ||
           !(other->Shows(document) || std::ranges::count(features::SourcesOf(*other), &document));
  });
  for (auto& other : unseen) other->Close();
}

// What lies below it goes on in another folder with it, and leads to what its file leads to there. Those that no window
// shows are found again when they are needed.
static void CloseUnseenAboveContents(QORDocument& document, const QORUnicodeString& file) {
  if (std::filesystem::path(features::Absolute(file)).parent_path() == document.GetFolder()) return;
  std::set<QORDocument*> seen = ListSeen();
  seen.insert(&document);
  const Documents below = document.ListBelow();
  seen.insert(below.begin(), below.end());
  for (auto& other : ListOpen())
    if (!seen.contains(other) && IsInFile(*other) &&
        std::ranges::any_of(below, [&](auto& one) { return other->Shows(*one); }))
      other->Close();
}

void TellLeftBehind(const QORDocument& assembly, const std::vector<std::string>& files) {
  TellEach({ListFiles("LeftBehind", files, assembly)});
}

// By the document that was saved anew, in whatever assembly.
static std::vector<std::string> ListLeftBehind(const QORDocument& document) {
  std::set<std::string> files;
  for (QORDocument* assembly : ListSeen())
    if (assembly == &document || assembly->Shows(document))
      for (const std::string& file : PrdListLeftBehind(assembly)) files.insert(file);
  return {files.begin(), files.end()};
}

// Assemblies between those that people edit and the document: they go on with its new file. Where another copy shows
// them too, that changes with them.
static std::vector<std::string> ListSharedAround(const QORDocument& document) {
  std::set<std::string> files;
  const Documents open = ListOpen();
  for (QORDocument* assembly : ListSeen())
    for (auto& below : assembly->ListShown())
      if (below->Shows(document) && std::ranges::any_of(open, [&](auto& other) {
            return other != assembly && features::AreCopies(*assembly, *other) && other->Shows(*below);
          }))
        files.insert(below->GetPlace());
  return {files.begin(), files.end()};
}

// As the files of their documents, which new parts also get when their assembly is saved.
static void NameWindows() {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout ? layout->GetWindows() : std::vector<QORFrmWindow*>()) {
    QORDocument* document = window->GetEditor() ? window->GetEditor()->GetDocument() : nullptr;
    if (!document || window->GetBaseName().IsEmpty()) continue;
    QORUnicodeString name = document->GetDisplayName();
    name.ReplaceSubString((std::string(".") + document->IsA()).c_str(), "");
    window->SetBaseName(name);
  }
}

// The files of what people edit in windows of its own.
static std::map<QORDocument*, std::string> ListPlacesInWindows() {
  std::map<QORDocument*, std::string> places;
  for (QORFrmEditor* editor : ListEditors()) places[editor->GetDocument()] = editor->GetDocument()->GetPlace();
  return places;
}

// Windows show no folders: nobody would see that what he saves there goes elsewhere from now on.
static QORUnicodeString ListTakenAlong(const QORDocument& assembly, const std::map<QORDocument*, std::string>& before) {
  std::vector<std::string> files;
  for (const auto& [document, place] : ListPlacesInWindows())
    if (auto former = before.find(document); document != &assembly && former != before.end() && former->second != place)
      files.push_back(place);
  return ListFiles("TakenAlong", files, assembly);
}

static QORError* Store(QORDocument& document, const QORUnicodeString& file, const Documents& left) {
  return AsCompleted([&] { return Guard([&] { document.Save(file, left); }); });
}

// What people may take for saved with the document: all that its window needs and that is in no file yet.
static Documents ListUnsavedAround(const QORDocument& document) {
  features::DocumentSet around;
  features::AddWithSources(document, around);
  for (QORFrmEditor* editor : ListEditors())
    if (editor->GetDocument() == &document)
      for (const features::Document* one : editor->GetHistory().GetNeeded()) features::AddWithSources(*one, around);
  Documents unsaved = ListOpen();
  std::erase_if(unsaved, [&](auto& one) {
    return one == &document || !around.contains(one) || one->IsForeign() || features::IsUnmade(*one) ||
           (one->HasFile() && !one->IsChanged());
  });
  return unsaved;
}

static Documents ListIf(Documents all, const std::function<bool(QORDocument&)>& isMeant) {
  std::erase_if(all, [&](auto& one) { return !isMeant(*one); });
  return all;
}

static Documents Without(const Documents& all, const Documents& others) {
  return ListIf(all, [&](QORDocument& one) { return !IsAmong(one, others); });
}

// Tells what became of those that were not in their files before the document was saved. One with a window of its own
// shows there that it has changes.
static void TellOfSaved(QORDocument& document, const Documents& unsaved, bool isCopy,
                        const std::vector<QORUnicodeString>& more) {
  auto isStaying = [&](QORDocument& one) { return isCopy && one.IsChanged() && document.Shows(one); };
  auto isLeftOut = [&](QORDocument& one) {
    return (one.HasFile() || document.Shows(one)) && one.IsChanged() && !isStaying(one) && !HasWindow(one);
  };
  std::vector<std::string> missing;
  for (auto& below : document.ListShown())
    if (below->IsFileGone()) missing.push_back(below->GetPlace());
  TellEach({ListDocuments("AlsoSaved", ListIf(unsaved, IsInFile)), ListDocuments("Unsaved", ListIf(unsaved, isLeftOut)),
            ListDocuments("UnsavedBelow", ListIf(unsaved, isStaying)), ListFiles("Missing", missing, document)});
  TellEach(more);
}

// Also where something could not be written: others were.
static void EndSave(QORDocument& document, const Documents& unsaved, bool isCopy,
                    const std::vector<QORUnicodeString>& more, QORError* error) {
  NameWindows();
  TellOfSaved(document, unsaved, isCopy, more);
  if (error) Raise(error);
}

// All open assemblies that show the document go on with its new file. People may have meant that for one of them, or
// none.
static QORUnicodeString ListGoingOn(const QORDocument& document) {
  Documents open;
  for (QORFrmEditor* editor : ListEditors()) open.emplace_back(editor->GetDocument());
  const Documents above = ListIf(open, [&](QORDocument& one) { return &one != &document && one.Shows(document); });
  const Documents highest = ListIf(above, [&](QORDocument& one) {
    return std::ranges::none_of(above, [&](auto& other) { return other != &one && other->Shows(one); });
  });
  return ListDocuments(highest.size() > 1 ? "GoOn" : "GoesOn", highest);
}

static void RefuseWithoutContent(QORDocument& document) {
  if (!QORIPersistent_var(QORBaseUnknown_var(&document))) Refuse("CannotSave", document.GetDisplayName());
  if (features::IsUnmade(document)) Refuse("Unmade", NameForUser(document).c_str());
}

void SaveDocument(QORDocument& document, const Documents& left) {
  RefuseWithoutContent(document);
  const Documents unsaved = ListUnsavedAround(document);
  QORError* error = Store(document, document.GetStorageName(), left);
  EndSave(document, unsaved, false, {}, error);
}

void SaveDocumentAs(QORDocument& document, const QORUnicodeString& given, const Documents& left) {
  RefuseWithoutContent(document);
  // Foreign files are only looked at: nothing would be written, and nobody told.
  if (!QORIDocRoots_var(QORBaseUnknown_var(&document))) Refuse("CannotSave", document.GetDisplayName());
  const QORUnicodeString file = WithOwnEnding(given.ToUtf8(), document.IsA());
  RefuseTaken(document, file);
  const Documents unsaved = ListUnsavedAround(document);
  const bool isNew = !document.HasFile(), isCopy = !isNew && features::Absolute(file) != document.GetPlace();
  const std::vector<std::string> shared = isCopy ? ListSharedAround(document) : std::vector<std::string>();
  if (features::Absolute(file) != document.GetPlace()) CloseUnseenAround(document);
  CloseUnseenAboveContents(document, file);
  const auto places = ListPlacesInWindows();
  QORError* error = Store(document, file, left);
  if (document.HasFile()) lastFolder = document.GetFolder();
  EndSave(document, unsaved, isCopy,
          {isCopy ? ListGoingOn(document) : QORUnicodeString(), ListTakenAlong(document, places),
           ListFiles("LeftBehind", ListLeftBehind(document), document), ListFiles("Forgotten", shared, document)},
          error);
}

// With a button that does it, and one that leaves all as it is.
static bool AgreesToReplace(const QORUnicodeString& question) {
  BoxChoice choice{{FileText("Overwrite").ToUtf8()}, 0, BoxChoice::Buttons};
  return AskUser(nullptr, question, FileText("SaveAs"), &choice) == 1;
}

// What somebody else wrote since the file was read here would be lost. People may leave that as it is: answers those,
// with the ones that are left anyway.
static Documents AskToReplace(const Documents& written, Documents left) {
  for (auto& one : written) {
    if (IsAmong(*one, left) || !one->IsFileReplaced()) continue;
    if (AgreesToReplace(FileText("Replaced", one->GetStorageName())))
      one->AcceptFile();
    else
      left.push_back(one);
  }
  return left;
}

static Documents ListWritten(QORDocument& document) {
  Documents written = features::ListSavedWith(document);
  written.emplace_back(&document);
  return written;
}

static bool SaveElsewhere(QORDocument& document, const Documents& given = {}) {
  std::string type = document.IsA();
  BoxChoice choice{{"*." + type}, 0, BoxChoice::FileToSave, document.GetDisplayName().ToUtf8()};
  for (;;) {
    if (AskUser(nullptr, "", FileText("SaveAs"), &choice) != 1 || choice.file.empty()) return false;
    QORUnicodeString file = WithOwnEnding(choice.file, type);
    choice.file = file.ToUtf8();
    RefuseTaken(document, file);
    const bool isOwn = GetDocumentFromStorageName(file) == &document;
    if (!isOwn && !QORFileAccess(file, QORFileExists) && !AgreesToReplace(FileText("Exists", file))) continue;
    const bool isCopy = document.HasFile() && !isOwn;
    const Documents left = isCopy ? given : AskToReplace(ListWritten(document), given);
    if (IsAmong(document, left)) continue;
    SaveDocumentAs(document, file, left);
    return true;
  }
}

bool SaveForUser(QORDocument& document) {
  if (document.GetStorageName().IsEmpty()) return SaveElsewhere(document);
  SaveDocument(document, AskToReplace(ListIf(ListWritten(document), &QORDocument::IsChanged), {}));
  return true;
}

bool SaveAsForUser(QORDocument& document) { return SaveElsewhere(document); }

void RefuseOpenFile(const QORUnicodeString& file) {
  QORDocument* open = GetDocumentFromStorageName(file);
  if (open && QORIDocRoots_var(QORBaseUnknown_var(open))) Refuse("IsOpen", file);
}

// ---- close

// What else has changes stays as it is in its file.
static Documents ListLeftBy(const Documents& answer) {
  return AsCompleted([&] { return ListIf(Without(ListOpen(), answer), &QORDocument::IsChanged); });
}

// New documents that these need are written with them, or none of them is. They come first, so that people name them
// before they get a name by themselves.
static Documents WithNew(const Documents& all) {
  const Documents left = ListLeftBy(all);
  Documents both;
  for (auto& one : all)
    for (auto& made : features::ListNewBelow(*one, left))
      if (!IsAmong(*made, all) && !IsAmong(*made, both)) both.push_back(made);
  both.insert(both.end(), all.begin(), all.end());
  return both;
}

// Each is tried: one that cannot be written, or that people leave as it is, keeps no other from it. Only where they
// give none a name, nothing follows that may need it. New documents without a window get their file with what shows
// them. False when something is still in none.
static bool SaveEach(const Documents& all) {
  const Documents left = AskToReplace(ListIf(all, &QORDocument::IsChanged), ListLeftBy(all));
  QORError* failure = nullptr;
  for (auto& one : all) {
    const bool isNameless = one->GetStorageName().IsEmpty();
    if (IsInFile(*one) || IsAmong(*one, left) || (isNameless && !HasWindow(*one))) continue;
    QORError* error = Guard([&] { isNameless ? (void)SaveElsewhere(*one, left) : SaveDocument(*one, left); });
    if (failure)
      Flush(error);
    else
      failure = error;
    if (one->GetStorageName().IsEmpty()) break;
  }
  if (failure) Raise(failure);
  return AsCompleted([&] { return std::ranges::all_of(all, [](auto& one) { return IsInFile(*one); }); });
}

// What people gave up, until all is closed that they want to close.
struct Discarded {
  Documents changes, documents;  // the latter have no file any more
};

// False when people cancel.
static bool AskToSave(const char* question, const Documents& losing, Documents& givenUp) {
  if (losing.empty()) return true;
  BoxChoice choice{{FileText("Save").ToUtf8(), FileText("Discard").ToUtf8()}, 0, BoxChoice::Buttons};
  if (AskUser(nullptr, ListDocuments(question, losing), FileText("Close"), &choice) != 1) return false;
  if (choice.chosen == 0) return SaveEach(losing);
  givenUp.insert(givenUp.end(), losing.begin(), losing.end());
  return true;
}

// The last one that closes is asked about, with what leaves memory now. A question names all that its answer writes.
static bool SaveChangesForUser(const Documents& closing, Discarded& discarded) {
  const Documents changed = AsCompleted(
      [&] { return WithNew(Without(features::ListLosing(closing, ListNeeded(closing)), discarded.changes)); });
  if (!AskToSave(changed.size() == 1 ? "Changed" : "ChangedMore", changed, discarded.changes)) return false;
  const Documents gone = AsCompleted(
      [&] { return WithNew(Without(features::ListWithoutFile(ListNeeded(closing)), discarded.documents)); });
  return AskToSave("Gone", gone, discarded.documents);
}

// What other windows need stays as it is, with all that can be undone there; but changes that nobody saved are gone.
void CloseDocument(QORDocument& document) {
  const bool isKept = AsCompleted(
      [&] { return !document.IsChanged() && ListNeeded({features::Ref<QORDocument>(&document)}).contains(&document); });
  if (!isKept) document.Close();
  for (auto& other : features::ListLeaving(ListNeeded())) other->Close();
}

void CloseDocument(QORFrmEditor& editor) {
  features::Ref<QORDocument> document = editor.GetDocument();
  editor.Close();
  if (document) Turn::Get().AtEnd([document] { CloseDocument(*document); });
}

bool CloseWindowForUser(QORFrmWindow& window) {
  QORFrmEditor* editor = window.GetEditor();
  if (!editor || editor->GetWindowCount() > 1) {
    window.DeleteWindow();
    return true;
  }
  Discarded discarded;
  if (editor->GetDocument() && !SaveChangesForUser({features::Ref<QORDocument>(editor->GetDocument())}, discarded))
    return false;
  CloseDocument(*editor);
  return true;
}

// What others show or link to comes before them. In a circle the order of windows holds.
static std::vector<QORFrmEditor*> ListSourcesFirst() {
  std::vector<QORFrmEditor*> editors = ListEditors();
  std::ranges::stable_sort(editors, {}, [](QORFrmEditor* editor) {
    features::DocumentSet reached;
    features::AddWithSources(*editor->GetDocument(), reached);
    return reached.size();
  });
  return editors;
}

bool CloseAllForUser() {
  const std::vector<QORFrmEditor*> editors = ListSourcesFirst();
  Documents closing;
  Discarded discarded;
  for (QORFrmEditor* editor : editors) {
    closing.emplace_back(editor->GetDocument());
    QORFrmLayout::GetCurrentLayout()->SetCurrentWindow(editor->GetWindows().front());  // he sees what he is asked about
    if (!SaveChangesForUser(closing, discarded)) return false;
  }
  for (QORFrmEditor* editor : editors) CloseDocument(*editor);
  return true;
}
}  // namespace qor
