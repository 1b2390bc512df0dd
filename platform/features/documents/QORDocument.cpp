#include "features/documents/QORDocument.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <map>
#include <ranges>
#include <set>

#include "features/LifeCycleObject.h"
#include "features/QORIPersistent.h"
#include "features/QORISpecObject.h"
#include "features/QORInit.h"
#include "features/documents/as_stored.h"
#include "features/documents/files.h"
#include "features/documents/links.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "system/dictionary.h"
#include "system/errors.h"
#include "system/events.h"
#include "system/files.h"
#include "system/whole_files.h"

QOR_REGISTER(QORDocument, Implementation, "QORObjectModelerBase")
QOR_PAIR(QORDocument, QORDocument, static_cast<QORDocument*>(o), nullptr)  // so that handles find it

using features::Absolute;
using features::Container;
using features::Ref;

// The session's references on its open documents.
static std::vector<Ref<QORDocument>>& OpenDocuments() {
  static auto* documents = new std::vector<Ref<QORDocument>>;
  return *documents;
}

// Some systems number the states of a file behind its suffix: "part.prt.3" is a "prt" like all others.
static QORUnicodeString Suffix(const QORUnicodeString& path) {
  std::filesystem::path name = qor::NativePath(path);
  bool isNumbered = name.extension().string().find_first_not_of(".0123456789") == std::string::npos;
  if (isNumbered && name.stem().has_extension()) name = name.stem();
  return name.extension().string().erase(0, 1);
}

QORDocument::QORDocument(QORMetaClass* type) : type(type) {
  compound = features::Own(new Container(this, nullptr, Container::MetaObject()));
}

// The type that somebody makes documents of, as it is written. Empty when nobody does.
static QORUnicodeString FindKnownType(const QORUnicodeString& suffix) {
  std::string given = suffix.ToUtf8();
  for (const GUID& kind : {QORInit::ClassId(), QORIPersistent::ClassId()})
    for (const std::string& type : qor::FindExtendedTypes(kind))
      if (qor::IsSameSuffix(type, given)) return type;
  return {};
}

static QORUnicodeString InOwnLetters(const QORUnicodeString& suffix) {
  QORUnicodeString known = FindKnownType(suffix);
  return known.IsEmpty() ? suffix : known;
}

static QORMetaClass* DocumentType(const QORUnicodeString& name) {
  auto* root = QORDocument::MetaObject();
  return name.IsEmpty() ? root : qor::TypeByName(name.ToUtf8(), root);
}

QORDocument* QORDocument::Create(const QORUnicodeString& storageName, const QORUnicodeString& type) {
  auto& document = OpenDocuments().emplace_back(
      features::Own(new QORDocument(DocumentType(InOwnLetters(type.IsEmpty() ? Suffix(storageName) : type)))));
  document->SetStorageName(storageName);
  return document;
}

QORDocument* QORDocument::Of(const QORBaseUnknown_var& object) {
  auto* implementation = object ? object->GetImpl() : nullptr;
  if (auto* document = dynamic_cast<QORDocument*>(implementation)) return document;
  auto* feature = dynamic_cast<features::Feature*>(implementation);
  auto* container = feature ? static_cast<Container*>(feature->container) : dynamic_cast<Container*>(implementation);
  return container ? static_cast<QORDocument*>(container->document) : nullptr;
}

QORDocument* QORDocument::FindOpen(const std::string& place) {
  for (auto& document : OpenDocuments())
    if (!place.empty() && document->place == place) return document;
  return nullptr;
}

void QORDocument::SetStorageName(const QORUnicodeString& name) {
  storageName = name;
  place = Absolute(name);
}

std::string QORDocument::GetFolder() const { return std::filesystem::path(place).parent_path().string(); }

std::string QORDocument::NameFromHere(const std::string& file) const {
  std::filesystem::path folder = GetFolder(), way = std::filesystem::path(file).lexically_relative(folder);
  return folder.empty() || way.empty() || *way.begin() == ".." ? file : way.string();
}

int QORDocument::IsReadOnly() const { return qor::IsReadOnlyFile(qor::NativePath(storageName)); }

int QORDocument::IsFileReplaced() const {
  std::string now = fileHead.empty() ? fileHead : features::ReadHead(qor::NativePath(storageName));
  return !now.empty() && now != fileHead;
}

bool QORDocument::IsFileGone() const { return HasFile() && QORFileAccess(place.c_str(), QORFileExists); }

void QORDocument::NoteForeignFile() { foreignState = qor::FileState(place.c_str()); }

void QORDocument::FollowForeignFile() {
  const std::string now = foreignState.empty() ? foreignState : qor::FileState(place.c_str());
  if (now.empty() || now == foreignState) return;
  QORIPersistent_var(QORBaseUnknown_var(this))->Load(place.c_str(), 1);
  foreignState = now;
}

bool QORDocument::IsSameAs(const std::string& file) const {
  return !fileHead.empty() && features::ReadHead(file) == fileHead;
}

QORBaseUnknown_var QORDocument::GetCompoundContainer() const { return static_cast<Container*>(compound); }

QORBaseUnknown* QORDocument::GetRootContainer(const char* interfaceName) const {
  return root ? root->QueryInterface(interfaceName) : nullptr;
}

// Types that others are put below, perhaps before one of them exists.
static QORMetaClass* ContainerType(const QORUnicodeString& type, const QORUnicodeString& supertype) {
  static auto* features = features::LateType("QORFeatCont", Container::MetaObject());
  static auto* products = features::LateType("QORProdCont", features);
  static auto* parts [[maybe_unused]] = features::LateType("QORPrtCont", products);
  auto* root = Container::MetaObject();
  return features::LateType(type, supertype.IsEmpty() ? root : features::LateType(supertype, root));
}

// No change: an empty container is nothing to save, and whoever needs one finds or makes it.
Container& QORDocument::AddContainer(Container& parent, const QORUnicodeString& typeName,
                                     const QORUnicodeString& supertype) {
  Ref<Container> made = features::Own(new Container(this, &parent, ContainerType(typeName, supertype)));
  made->id = ++lastContainer;
  parent.containers.push_back(made);
  features::Journal::Get().Join(*made);
  return *made;
}

static QORDocument::Documents (*contents)(QORDocument&) = nullptr;

void QORDocument::EnterContents(Documents (*given)(QORDocument&)) { contents = given; }

template <class List>  // Documents List(QORDocument&): those right below
static QORDocument::Documents ListAllBelow(QORDocument& document, List&& list) {
  QORDocument::Documents below;
  std::set<QORDocument*> passed{&document};
  auto add = [&](auto& add, QORDocument& above) -> void {
    for (auto& other : list(above)) {
      if (other->IsNull() || !passed.insert(other).second) continue;
      add(add, *other);
      below.push_back(other);
    }
  };
  add(add, document);
  return below;
}

static QORDocument::Documents ListContents(QORDocument& document) {
  return contents ? contents(document) : QORDocument::Documents();
}

// An assembly around it is not below it, though a part may lead there to what it was drawn on.
QORDocument::Documents QORDocument::ListBelow() {
  return ListAllBelow(*this, [this](QORDocument& document) {
    Documents direct = ListContents(document);
    for (features::Document* source : features::SourcesOf(document))
      if (auto* other = static_cast<QORDocument*>(source); !other->HasFile() && !other->Shows(*this))
        direct.emplace_back(other);
    return direct;
  });
}

QORDocument::Documents QORDocument::ListShown() { return ListAllBelow(*this, ListContents); }

bool QORDocument::Shows(const QORDocument& other) {
  return std::ranges::any_of(ListShown(), [&](auto& shown) { return shown == &other; });
}

int QORDocument::HasChanges() {
  return IsChanged() || std::ranges::any_of(ListShown(), [](auto& other) { return other->IsChanged(); });
}

// Foreign files are only looked at.
bool QORDocument::MustBeWritten() const { return foreignState.empty() && (IsChanged() || !HasFile() || IsFileGone()); }

// Of a file that is not there yet.
static QORUnicodeString FreePlaceBeside(const std::string& place, const QORUnicodeString& wanted) {
  std::filesystem::path folder = std::filesystem::path(place).parent_path(), name = wanted.ToUtf8();
  std::filesystem::path free = folder / name.filename();
  for (int number = 2; std::filesystem::exists(free) || QORDocument::FindOpen(free.string()); ++number)
    free = folder / (name.stem().string() + "-" + std::to_string(number) + name.extension().string());
  return free.string();
}

// With its folder, since it was saved: its file still tells where it belonged then.
bool QORDocument::WasCopied() const {
  return !folders.empty() && folders.front() != GetFolder() && !IsFileReplaced() && !IsReadOnly();
}

// It was written for another file that could not be.
void QORDocument::LeaveNewFile() {
  std::error_code ignored;
  std::filesystem::remove(place, ignored);
  SetStorageName("");
  fileHead.clear();
  SetChanged();
  features::NameLinksFromOutside(*this);
}

void QORDocument::Save(QORUnicodeString name) {
  if (closed) features::RefuseFile("Closed", name.ToUtf8());
  const Documents below = ListBelow();
  Documents changed = below, made;
  std::erase_if(changed, [](auto& other) { return !other->MustBeWritten(); });
  // Links lead nowhere until their target has a place. So whoever gets one comes first, and then those that link to it.
  // Where one of these files cannot be written, all others stay as they were.
  QORError* failure = qor::Guard([&] {
    for (auto& other : changed)
      if (other->storageName.IsEmpty()) {
        other->WriteFile(FreePlaceBeside(Absolute(name), other->GetDisplayName()));
        made.push_back(other);
      }
    if (MustBeWritten() || place != Absolute(name) || WasCopied()) WriteFile(name);
  });
  if (failure) {
    for (auto& other : made) other->LeaveNewFile();
    qor::Raise(failure);
  }
  // Of the others, one that cannot be written keeps no other from it. Some may only go on with the new file. Nobody was
  // asked about theirs: who closes them is, where it is not written.
  for (auto& other : below) {
    const bool wasChanged = std::ranges::count(changed, other);
    if (!other->MustBeWritten() || (!wasChanged && other->IsFileReplaced())) continue;
    QORError* error = qor::Guard([&] { other->WriteFile(other->storageName); });
    if (failure || !wasChanged)
      Flush(error);
    else
      failure = error;
  }
  if (failure) qor::Raise(failure);
}

void qor::AsStored(QORDocument& document, const std::function<void()>& work) {
  GetDefaultCallbackManager(&document)->DispatchCallbacks(BeforeStored);
  QORError* error = qor::Guard(work);
  GetDefaultCallbackManager(&document)->DispatchCallbacks(AfterStored);
  if (error) qor::Raise(error);
}

static void PutFirst(std::vector<std::string>& folders, const std::string& folder) {
  std::erase(folders, folder);
  folders.insert(folders.begin(), folder);
}

// The file is that of the document, which has been read, or has moved there.
void QORDocument::StandAt(const QORUnicodeString& name) {
  SetStorageName(name);
  if (!formerFiles.empty()) RememberFile();
  features::MoveLinks(*this);
}

void QORDocument::MoveTo(const QORUnicodeString& name) {
  PutFirst(folders, GetFolder());
  StandAt(name);
}

// Where the file of one below came along, as it is here. Empty when it stays where it is.
static std::string FindMoved(const QORDocument& document, const QORDocument& below, bool isElsewhere) {
  const std::string& place = below.GetPlace();
  if (!isElsewhere && !QORFileAccess(place.c_str(), QORFileExists)) return {};
  for (const std::string& from : document.folders)
    if (std::string moved = features::MoveAlong(place, from, document); moved != place)
      if (!QORDocument::FindOpen(moved) && below.IsSameAs(moved)) return moved;
  return {};
}

// --- Folders that are copied, moved or renamed while people work there ---
// An assembly is saved into the new folder. What lies below it at any depth goes on there, too, when its file came
// along unchanged: whoever opens the assembly finds these files, and the former ones stay as they are. What another
// open document shows stays with that one, and of equal files from several folders only one goes on there.
QORDocument::Moves QORDocument::TakeAlong(bool isElsewhere) {
  std::map<QORDocument*, std::string> places;
  const Documents all = ListShown();
  for (auto& below : all) {
    std::string moved = FindMoved(*this, *below, isElsewhere);
    if (!moved.empty() && !std::ranges::count(places | std::views::values, moved)) places[below] = moved;
  }
  for (std::size_t before = 0; before != places.size();) {
    before = places.size();
    for (auto& other : OpenDocuments())
      if (other != this && other->undoable && !places.contains(other))
        for (auto& shown : other->ListShown()) places.erase(shown);
  }
  Moves moves;
  for (auto& below : all)
    if (auto moved = places.find(below); moved != places.end()) {
      moves.emplace_back(below, below->storageName);
      below->MoveTo(moved->second);
    }
  return moves;
}

// One that came along leads to another document than its file does from there: that one is saved under a new name, or
// has not come along.
static bool LeadsElsewhere(const QORDocument& moved,
                           const std::map<const features::Document*, std::string>& formerPlaces) {
  return std::ranges::any_of(features::SourcesOf(moved), [&](features::Document* source) {
    const std::string& place = static_cast<QORDocument*>(source)->GetPlace();
    auto former = formerPlaces.find(source);
    return features::FollowMove(former == formerPlaces.end() ? place : former->second, moved) != place;
  });
}

void QORDocument::FinishMoves(const Moves& moves, const std::string& formerFile) {
  std::set<const features::Document*> along{this};
  std::map<const features::Document*, std::string> formerPlaces{{this, formerFile}};
  for (auto& [document, former] : moves) {
    along.insert(document);
    formerPlaces[document] = Absolute(former);
  }
  for (auto& [document, former] : moves) {
    if (LeadsElsewhere(*document, formerPlaces)) document->SetChanged();
    features::StayWithFile(*document, Absolute(former), along);
  }
  if (place != formerFile) features::StayWithFile(*this, formerFile, along);
}

void QORDocument::WriteFile(const QORUnicodeString& name) {
  const QORUnicodeString openedAs = FindKnownType(Suffix(name));
  if (!openedAs.IsEmpty() && openedAs != type->name.c_str())
    features::RefuseFile("OtherEnding", name.ToUtf8(), type->name.c_str());
  QORUnicodeString old = storageName;
  std::string formerFolder = GetFolder(), formerFile = fileHead.empty() ? "" : place;
  if (place != Absolute(name) && features::LinksTo(*this, Absolute(name)))
    features::RefuseFile("LinkedTo", name.ToUtf8());
  const auto formerFolders = folders;
  const auto formerPlaces = formerFiles;
  const bool showsOthers = !ListShown().empty();
  if (showsOthers && formerFiles.empty() && HasFile()) RememberFile();  // older files do not tell
  SetStorageName(name);
  if (showsOthers) RememberFile();
  features::LinkNames formerNames = features::NameFilesAnew(*this, formerFolder);
  // It may have come to the former folder without being saved there, and its links lead to what lies beside it.
  if (!formerFile.empty()) PutFirst(folders, formerFolder);
  PutFirst(folders, GetFolder());
  if (!formerFile.empty() && formerFile != place)
    std::ranges::copy(features::FollowCopies(*this), std::back_inserter(formerNames));
  const Moves moves = TakeAlong(!formerFile.empty() && formerFolder != GetFolder());
  features::ForgetFoldersOfNamesakes(*this);
  QORError* error =
      qor::Guard([&] { qor::AsStored(*this, [&] { features::WriteDocumentFile(qor::NativePath(name), Write()); }); });
  if (!error) {
    SetUnchanged();
    fileHead = features::ReadHead(qor::NativePath(name));
    features::TryFilesAgain();
    if (place == Absolute(old) && moves.empty()) return;
    FinishMoves(moves, formerFile);
    features::ConnectLinks();  // which led to another one in that file
    for (auto& [document, former] : moves)
      if (document->IsChanged()) document->WriteFile(document->storageName);
    return;
  }
  for (auto& [document, former] : moves) document->MoveTo(former);
  SetStorageName(old);
  folders = formerFolders;
  formerFiles = formerPlaces;
  for (auto& [link, former] : formerNames) link->name = former;
  qor::Raise(error);
}

void QORDocument::Load(QORUnicodeString name) {
  std::string path = qor::NativePath(name);
  fileHead = features::ReadHead(path);  // first: what comes in between is asked about needlessly, not lost
  Read(path, features::ReadDocumentFile(path));
  StandAt(name);
  SetUnchanged();
  features::ConnectLinks();
  features::LeaveFormerAssemblies();
  ++features::Session::Get().changes;  // for whoever misses what is in it
}

// Nothing that happens to a container on its way out keeps a document open.
void QORDocument::Discard(const std::vector<Ref<Container>>& containers) {
  features::Journal::Get().Forget(*this);
  for (auto& container : containers) {
    Flush(qor::Guard([&] {
      if (LifeCycleObject_var life = static_cast<Container*>(container)) life->remove(1);
    }));
    container->Close();
  }
}

void QORDocument::Close() {
  if (closed) return;
  closeLater = locks > 0;
  if (closeLater) return;
  Ref<QORDocument> self(this);
  GetDefaultCallbackManager(this)->DispatchCallbacks(Closing, nullptr, nullptr);
  features::Session::Quiet quiet;
  closing = true;
  features::NameLinksFromOutside(*this);
  Discard(std::vector(compound->containers));
  compound->Close();
  closed = true;
  root = nullptr;
  std::erase(OpenDocuments(), this);
  ++features::Session::Get().changes;  // for trees that show some of it
  GetDefaultCallbackManager(this)->DispatchCallbacks(Closed, nullptr, nullptr);
}

QORBaseUnknown_var ZALVOCreateRootContainer(QORDocument* document, const QORUnicodeString& type,
                                            const char* interfaceName, const QORUnicodeString& supertype) {
  Container& root = document->AddContainer(*document->compound, type, supertype);
  document->SetRootContainer(&root);
  return qor::Take(root.QueryInterface(interfaceName));
}

QORDocument* GetDocumentFromStorageName(const QORUnicodeString& storageName) {
  return QORDocument::FindOpen(Absolute(storageName));
}

int QORLockDocument(QORDocument* document) { return document ? ++document->locks : 0; }

int QORUnLockDocument(QORDocument* document) {
  if (!document || !document->locks) return 0;
  Ref<QORDocument> held(document);
  if (--document->locks == 0 && document->closeLater) document->Close();
  return document->locks;
}
