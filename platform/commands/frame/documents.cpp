#include "commands/frame/documents.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <ranges>
#include <set>

#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/boxes.h"
#include "commands/history/turn.h"
#include "features/QORIDocRoots.h"
#include "features/QORIPersistent.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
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

static void TellOfFiles(const char* key, const std::vector<std::string>& files, const QORDocument& document) {
  std::string names;
  for (const std::string& file : files) names += (names.empty() ? "" : ", ") + document.NameFromHere(file);
  if (!names.empty()) TellUser(FileText(key, names.c_str()));
}

void TellMissingFiles(QORDocument& document) { TellOfFiles("Missing", PrdListMissingFiles(&document), document); }

// The copy goes on with those of the first folder.
static void TellForgottenFiles(QORDocument& copy) {
  std::vector<std::string> files;
  for (auto& below : copy.ListShown())
    if (features::WasForgotten(copy, below->GetPlace())) files.push_back(below->GetPlace());
  if (files.empty()) return;
  std::ranges::sort(files);
  if (std::ranges::includes(PrdListLeftBehind(&copy), files)) return TellLeftBehind(copy, files);
  TellOfFiles("Forgotten", files, copy);
}

// The frame shows what it is told last: a file that is missing matters more.
static void TellOfFilesBelow(QORDocument& document) {
  TellForgottenFiles(document);
  TellMissingFiles(document);
}

static QORFrmEditor* ReturnTo(QORDocument* document) {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout->GetWindows()) {
    QORFrmEditor* editor = window->GetEditor();
    if (!editor || editor->GetDocument() != document) continue;
    layout->SetCurrentWindow(window);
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

using Documents = QORDocument::Documents;

static Documents ListOpen() {
  Documents open;
  for (features::Document* document : features::Session::Get().documents)
    if (document->undoable) open.emplace_back(static_cast<QORDocument*>(document));
  return open;
}

// What windows edit, each once, when those of some documents are left out.
static Documents ListEdited(const Documents& leaving = {}) {
  Documents all;
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout ? layout->GetWindows() : std::vector<QORFrmWindow*>()) {
    features::Ref<QORDocument> edited = window->GetEditor() ? window->GetEditor()->GetDocument() : nullptr;
    if (edited && !std::ranges::count(leaving, edited) && !std::ranges::count(all, edited)) all.push_back(edited);
  }
  return all;
}

static bool IsSeen(const QORDocument& document) {
  return std::ranges::any_of(ListEdited(),
                             [&](auto& edited) { return edited == &document || edited->Shows(document); });
}

static bool IsLibrary(QORDocument& document) { return !!QORIMaterialDocument_var(QORBaseUnknown_var(&document)); }

// It was made as a step in another document, and that step was undone. Nobody could open a file without a root; only a
// library may have no family.
static bool IsUnmade(QORDocument& document) {
  return QORIDocRoots_var(QORBaseUnknown_var(&document)) && !IsLibrary(document) && !RootsOf(&document).Size();
}

// Other documents that people changed from the window of this one, and that no window shows: a part that they took out
// of an assembly since, or the library of a material. Nobody could save or discard that elsewhere. An assembly around a
// part is not theirs.
static Documents ListChangedFrom(QORDocument& home) {
  Documents all = ListOpen();
  std::erase_if(all, [&](auto& other) {
    return other == &home || !other->IsChanged() || !other->HasFile() || !QORHistory::IsChangedIn(home, *other) ||
           IsSeen(*other) || other->Shows(home) || IsUnmade(*other);
  });
  return all;
}

static Documents ListSavedWith(QORDocument& document) {
  Documents all = document.ListBelow();
  std::ranges::remove_copy_if(ListChangedFrom(document), std::back_inserter(all),
                              [](auto& other) { return IsLibrary(*other); });
  return all;
}

// Those that windows edit, or that would be saved or discarded with what they edit.
static std::set<QORDocument*> ListInWindows(const Documents& leaving = {}) {
  std::set<QORDocument*> held;
  for (auto& edited : ListEdited(leaving)) {
    held.insert(edited);
    for (const Documents& others : {edited->ListBelow(), ListChangedFrom(*edited)})
      held.insert(others.begin(), others.end());
  }
  return held;
}

// In batch use, whoever opened a document holds it.
static std::set<QORDocument*> ListHeld() {
  if (QORFrmLayout::GetCurrentLayout()) return ListInWindows();
  Documents open = ListOpen();
  return {open.begin(), open.end()};
}

// The documents and all to which their links lead, at any depth.
static Documents WithSources(Documents documents) {
  std::set<QORDocument*> listed(documents.begin(), documents.end());
  for (size_t i = 0; i < documents.size(); ++i)
    for (features::Document* source : features::SourcesOf(*documents[i]))
      if (auto* document = static_cast<QORDocument*>(source); listed.insert(document).second)
        documents.emplace_back(document);
  return documents;
}

// One that nobody holds may be older than its file, or lack what only a part let go of that needed it. A locked one
// would stay open beside the new one.
static QORDocument* FindCurrent(const QORUnicodeString& file) {
  QORDocument* open = GetDocumentFromStorageName(file);
  if (open) open->FollowForeignFile();
  if (!open || open->IsLocked() || QORFileAccess(file, QORFileReadable)) return open;
  if (!(open->IsFileReplaced() || open->IsChanged()) || ListHeld().contains(open)) return open;
  open->Close();
  return nullptr;
}

// Two copies of a document would overwrite each other's changes.
QORDocument* LoadDocument(const QORUnicodeString& file) {
  if (QORDocument* open = FindCurrent(file)) return open;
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

// Each of the two would write over what the other has. One that is only there for others that need it gives way: they
// find the new one then.
static void ClaimFile(const QORDocument& document, const QORUnicodeString& file) {
  QORDocument* open = GetDocumentFromStorageName(file);
  if (!open || open == &document) return;
  if (open->IsLocked() || ListHeld().contains(open)) Refuse("IsOpen", file);
  open->Close();
}

// Those that show it go on with it, and have a change to save. One that no window shows does not: whoever needs it next
// finds what its file says.
static void CloseUnseenAround(QORDocument& document) {
  std::set<QORDocument*> held = ListHeld();
  Documents unseen = ListOpen();
  std::erase_if(unseen, [&](auto& other) {
    return held.contains(other) ||
           !(other->Shows(document) || std::ranges::count(features::SourcesOf(*other), &document));
  });
  for (auto& other : unseen) other->Close();
}

// What lies below it goes on in another folder with it, but for what others show. Those that no window shows are found
// again when they are needed.
static void CloseUnseenAboveContents(QORDocument& document, const QORUnicodeString& file) {
  if (std::filesystem::path(features::Absolute(file)).parent_path() == document.GetFolder()) return;
  std::set<QORDocument*> held = ListHeld();
  held.insert(&document);
  const Documents below = document.ListBelow();
  held.insert(below.begin(), below.end());
  for (auto& other : ListOpen())
    if (!held.contains(other) && !other->IsChanged() &&
        std::ranges::any_of(below, [&](auto& one) { return other->Shows(*one); }))
      other->Close();
}

// A new part or assembly is called as the file that it is first saved in: an assembly tells its parts apart by that.
// One that people gave a name of its own keeps it. This belongs to saving, and is no step to undo.
static void PassName(QORDocument& document, const QORUnicodeString& from, const QORUnicodeString& to) {
  features::Journal::Pause pause;
  std::vector<features::Feature*> named;
  for (auto& container : document.compound->containers)
    std::ranges::copy_if(container->FindNamed(from), std::back_inserter(named), [](auto* one) { return !one->father; });
  for (features::Feature* feature : named) {
    feature->SetNames(to, false, feature->displayName);
    if (QORIRedrawEvent_var trees = Unknown(feature)) trees->Redraw();
  }
  for (QORIProduct_var root : RootsOf(&document)) {
    QORIProduct_var reference = root ? root->ReferenceOf() : nullptr;
    if (!reference) continue;
    if (reference->GetIdentifierText() == from) reference->SetIdentifierText(to);
    if (QORISpecObject_var feature = reference; feature->GetDisplayName() == from) feature->SetDisplayName(to);
    if (QORIRedrawEvent_var trees = root) trees->Redraw();
  }
}

static QORUnicodeString NameOf(const QORUnicodeString& file) {
  return std::filesystem::path(NativePath(file)).stem().string();
}

void TellLeftBehind(const QORDocument& assembly, const std::vector<std::string>& files) {
  TellOfFiles("LeftBehind", files, assembly);
}

// By the document that was saved anew, in whatever assembly.
static std::vector<std::string> ListLeftBehind(const QORDocument& document) {
  std::set<std::string> files;
  for (QORDocument* assembly : ListHeld())
    if (assembly == &document || assembly->Shows(document))
      for (const std::string& file : PrdListLeftBehind(assembly)) files.insert(file);
  return {files.begin(), files.end()};
}

// Assemblies between those that people edit and the document: they go on with its new file. Where another copy shows
// them too, that changes with them.
static std::vector<std::string> ListSharedAround(const QORDocument& document) {
  std::set<std::string> files;
  const Documents open = ListOpen();
  for (QORDocument* assembly : ListHeld())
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
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout ? layout->GetWindows() : std::vector<QORFrmWindow*>())
    if (QORDocument* edited = window->GetEditor() ? window->GetEditor()->GetDocument() : nullptr)
      places[edited] = edited->GetPlace();
  return places;
}

// Windows show no folders: nobody would see that what he saves there goes elsewhere from now on.
static void TellTakenAlong(const QORDocument& assembly, const std::map<QORDocument*, std::string>& before) {
  std::vector<std::string> files;
  for (const auto& [document, place] : ListPlacesInWindows())
    if (auto former = before.find(document); document != &assembly && former != before.end() && former->second != place)
      files.push_back(place);
  TellOfFiles("TakenAlong", files, assembly);
}

// What is saved is the last step that people have completed.
static void Store(const std::function<void()>& work) {
  features::Journal::Get().Without(QORHistory::ListRevocable(), work);
}

// That of its file, without the folder, as windows tell it. One without a file has no ending yet.
static QORUnicodeString NameForUser(const QORDocument& document) {
  const std::filesystem::path name = NativePath(document.GetDisplayName());
  return (document.HasFile() ? name.filename() : name.stem()).string();
}

bool HasChanges(QORDocument& document) { return document.HasChanges() || !ListChangedFrom(document).empty(); }

std::vector<QORDocument*> ListChangedLibraries(QORDocument& document) {
  Documents reached = document.ListBelow();
  reached.emplace_back(&document);
  reached = WithSources(reached);
  std::vector<QORDocument*> libraries;
  for (auto& other : ListChangedFrom(document))
    if (IsLibrary(*other) && std::ranges::count(reached, other)) libraries.push_back(other);
  return libraries;
}

// Those that nothing leads to any more.
static void SaveLeftBehind(QORDocument& document) {
  for (auto& other : ListChangedFrom(document))
    if (!IsLibrary(*other)) Store([&] { QORIPersistent_var(QORBaseUnknown_var(&*other))->Save(); });
}

void SaveDocument(QORDocument& document, const QORUnicodeString& given) {
  QORIPersistent_var stored = QORBaseUnknown_var(&document);
  if (!stored) Refuse("CannotSave", document.GetDisplayName());
  if (IsUnmade(document)) Refuse("Unmade", NameForUser(document));
  if (given.IsEmpty()) {
    Store([&] { stored->Save(); });
    SaveLeftBehind(document);
    return NameWindows();
  }
  // Foreign files are only looked at: nothing would be written, and nobody told.
  if (!QORIDocRoots_var(QORBaseUnknown_var(&document))) Refuse("CannotSave", document.GetDisplayName());
  const QORUnicodeString file = WithOwnEnding(given.ToUtf8(), document.IsA());
  ClaimFile(document, file);
  const bool isNew = !document.HasFile(), isRenamed = !isNew && features::Absolute(file) != document.GetPlace();
  const std::vector<std::string> shared = isRenamed ? ListSharedAround(document) : std::vector<std::string>();
  if (!GetDocumentFromStorageName(file)) CloseUnseenAround(document);
  CloseUnseenAboveContents(document, file);
  QORUnicodeString before = NameOf(document.GetDisplayName()), now = NameOf(file);
  if (isNew) PassName(document, before, now);
  const auto places = ListPlacesInWindows();
  if (QORError* error = Guard([&] { Store([&] { stored->SaveAs(file.ConvertToChar(), 1); }); })) {
    if (isNew) PassName(document, now, before);
    Raise(error);
  }
  SaveLeftBehind(document);
  lastFolder = document.GetFolder();
  NameWindows();
  TellTakenAlong(document, places);
  TellLeftBehind(document, ListLeftBehind(document));
  TellOfFiles("Forgotten", shared, document);
}

// With a button that does it, and one that leaves all as it is.
static bool Agrees(const char* title, const char* button, const QORUnicodeString& question) {
  BoxChoice choice{{FileText(button).ToUtf8()}, 0, BoxChoice::Buttons};
  return AskUser(nullptr, question, FileText(title), &choice) == 1;
}

static bool AgreesToReplace(const QORUnicodeString& question) { return Agrees("SaveAs", "Overwrite", question); }

// What another program wrote since the file was read here would be lost. Those below are written too, also when the
// document itself gets another file.
static bool MayReplaceFiles(QORDocument& document, bool isOwnReplaced = true) {
  Documents written = ListSavedWith(document);
  if (isOwnReplaced) written.emplace_back(&document);
  return std::ranges::all_of(written, [](auto& one) {
    return !one->IsChanged() || !one->IsFileReplaced() || AgreesToReplace(FileText("Replaced", one->GetStorageName()));
  });
}

static bool SaveElsewhere(QORDocument& document) {
  std::string type = document.IsA();
  BoxChoice choice{{"*." + type}, 0, BoxChoice::FileToSave, document.GetDisplayName().ToUtf8()};
  for (;;) {
    if (AskUser(nullptr, "", FileText("SaveAs"), &choice) != 1 || choice.file.empty()) return false;
    QORUnicodeString file = WithOwnEnding(choice.file, type);
    choice.file = file.ToUtf8();
    ClaimFile(document, file);
    bool other = !GetDocumentFromStorageName(file);
    if (other && !QORFileAccess(file, QORFileExists) && !AgreesToReplace(FileText("Exists", file))) continue;
    if (!MayReplaceFiles(document, !other)) continue;
    SaveDocument(document, file);
    return true;
  }
}

static bool Save(QORDocument& document) {
  if (document.GetStorageName().IsEmpty()) return SaveElsewhere(document);
  if (!MayReplaceFiles(document)) return false;
  SaveDocument(document);
  return true;
}

// A library that cannot be written keeps nothing else from being saved or closed. People are told what they lose.
static bool IsLost(QORDocument& document) {
  const bool isLost = IsLibrary(document) && document.IsReadOnly();
  if (isLost) TellUser(FileText("ReadOnly", NameForUser(document)));
  return isLost;
}

static bool SaveWithLibraries(QORDocument& document, bool (*save)(QORDocument&)) {
  if (!save(document)) return false;
  for (QORDocument* library : ListChangedLibraries(document))
    if (!IsLost(*library) && Agrees("Save", "Save", FileText("ChangedToo", NameForUser(*library)))) Save(*library);
  return true;
}

bool SaveForUser(QORDocument& document) { return SaveWithLibraries(document, Save); }

bool SaveAsForUser(QORDocument& document) { return SaveWithLibraries(document, SaveElsewhere); }

// What goes with the windows of those that leave, the last of them being asked about: the document itself, with what is
// saved with it, and libraries by themselves. What another window holds stays.
static Documents ListLosingChanges(const Documents& leaving) {
  const features::Ref<QORDocument> document = leaving.back();
  const std::set<QORDocument*> held = ListInWindows(leaving);
  auto hasChanges = [&](auto& one) { return (one->IsChanged() || one->IsFileGone()) && !IsUnmade(*one); };
  auto isLosing = [&](auto& one) { return hasChanges(one) && !held.contains(one); };
  Documents losing;
  if (hasChanges(document) || std::ranges::any_of(ListSavedWith(*document), isLosing)) losing.push_back(document);
  std::ranges::copy_if(ListChangedFrom(*document), std::back_inserter(losing),
                       [&](auto& other) { return IsLibrary(*other) && isLosing(other); });
  return losing;
}

static bool SaveChanges(QORDocument& document) {
  BoxChoice choice{{FileText("Save").ToUtf8(), FileText("Discard").ToUtf8()}, 0, BoxChoice::Buttons};
  if (AskUser(nullptr, FileText("Changed", NameForUser(document)), FileText("Close"), &choice) != 1) return false;
  return choice.chosen == 1 || Save(document);
}

static bool SaveAllChanges(const QORDocument& document, const Documents& losing) {
  return std::ranges::all_of(losing,
                             [&](auto& one) { return (one != &document && IsLost(*one)) || SaveChanges(*one); });
}

bool SaveChangesForUser(QORDocument& document) {
  return SaveAllChanges(document, ListLosingChanges({features::Ref<QORDocument>(&document)}));
}

// ---- close

// What was opened for the document, or changed from its window. Whoever shows others comes before them.
static Documents ListOpenedFor(QORDocument& document) {
  Documents opened = ListChangedFrom(document);
  for (const features::Document* other : QORHistory::ListForRedo(document))
    opened.emplace_back(const_cast<QORDocument*>(static_cast<const QORDocument*>(other)));
  std::ranges::copy(document.ListBelow(), std::back_inserter(opened));
  opened.emplace_back(&document);
  std::ranges::reverse(opened);
  return WithSources(opened);
}

// Also what people changed there before, and may take back, though it was saved since.
static QORHistory::Documents ListAtWork() {
  const std::set<QORDocument*> held = ListInWindows();
  QORHistory::Documents all(held.begin(), held.end());
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  for (QORFrmWindow* window : layout ? layout->GetWindows() : std::vector<QORFrmWindow*>())
    if (window->GetEditor()) all.merge(window->GetEditor()->GetHistory().GetDocuments());
  return all;
}

// What other windows need stays as it is, with all that can be undone there; but changes that nobody saved are gone.
static void Close(QORDocument& document, const Documents& opened) {
  if (document.IsChanged() || !ListAtWork().contains(&document)) document.Close();
  const std::set<QORDocument*> held = ListHeld();
  const Documents linked = WithSources({held.begin(), held.end()});
  QORHistory::Documents needed = ListAtWork();
  needed.insert(linked.begin(), linked.end());
  for (auto& other : opened)
    if (!held.contains(other) && (other->IsChanged() || !needed.contains(other))) other->Close();
}

void CloseDocument(QORDocument& document) { Close(document, ListOpenedFor(document)); }

void CloseDocument(QORFrmEditor& editor) {
  features::Ref<QORDocument> document = editor.GetDocument();
  if (!document) return editor.Close();
  const Documents opened = ListOpenedFor(*document);  // as long as it is known what people did there
  editor.Close();
  Turn::Get().AtEnd([document, opened] { Close(*document, opened); });
}

bool CloseWindowForUser(QORFrmWindow& window) {
  QORFrmEditor* editor = window.GetEditor();
  if (!editor || editor->GetWindowCount() > 1) {
    window.DeleteWindow();
    return true;
  }
  if (editor->GetDocument() && !SaveChangesForUser(*editor->GetDocument())) return false;
  CloseDocument(*editor);
  return true;
}

bool CloseAllForUser() {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  std::vector<QORFrmEditor*> editors;
  Documents leaving;
  for (QORFrmWindow* window : layout->GetWindows())
    if (QORFrmEditor* editor = window->GetEditor(); editor && !std::ranges::count(editors, editor)) {
      editors.push_back(editor);
      if (!editor->GetDocument()) continue;
      leaving.emplace_back(editor->GetDocument());
      const Documents losing = ListLosingChanges(leaving);
      if (losing.empty()) continue;
      layout->SetCurrentWindow(window);  // he sees what he is asked about
      if (!SaveAllChanges(*editor->GetDocument(), losing)) return false;
    }
  for (QORFrmEditor* editor : editors) CloseDocument(*editor);
  return true;
}
}  // namespace qor
