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
#include "features/documents/file_rules.h"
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
  const std::string now = place.empty() ? place : features::ReadHead(place);
  return !now.empty() && now != fileHead;
}

void QORDocument::AcceptFile() {
  fileHead = features::ReadHead(place);
  SetChanged();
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

QORDocument::Naming QORDocument::naming = nullptr;

void QORDocument::EnterNaming(Naming given) { naming = given; }

bool QORDocument::PassName(const QORUnicodeString& from, const QORUnicodeString& to) {
  const std::string before = std::filesystem::path(qor::NativePath(from)).stem(),
                    now = std::filesystem::path(qor::NativePath(to)).stem();
  return naming && !before.empty() && before != now && naming(*this, before, now);
}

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

QORDocument::Documents QORDocument::ListBelow(const Documents& left) {
  return ListAllBelow(*this, [&](QORDocument& document) {
    if (document.HasFile() && features::IsAmong(document, left)) return Documents();
    Documents direct = ListContents(document);
    for (features::Document* source : features::SourcesOf(document, false))
      if (auto* other = static_cast<QORDocument*>(source); !other->HasFile() && ListContents(*other).empty())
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

// By its own save. Foreign files are only looked at.
bool QORDocument::MustBeWritten() const {
  return !IsForeign() && (IsChanged() || !HasFile() || IsFileGone() || WasCopied());
}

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
void QORDocument::LeaveNewFile(const QORUnicodeString& formerName) {
  std::error_code ignored;
  std::filesystem::remove(place, ignored);
  displayName = std::filesystem::path(place).filename().string();
  LoseFile(formerName);
}

// Another document was written there.
void QORDocument::GiveUpFile() {
  features::StayWithReplacedFile(*this);
  displayName = std::filesystem::path(place).filename().string();
  LoseFile("");
}

// It goes on as a new one.
void QORDocument::LoseFile(const QORUnicodeString& name) {
  SetStorageName(name);
  fileHead.clear();
  folders.clear();
  formerFiles.clear();
  SetChanged();
  features::NameLinksFromOutside(*this);
}

// It holds what nobody here has seen: only the document's own save may write over that.
void QORDocument::RefuseReplaced() const {
  if (IsFileReplaced()) features::RefuseFile("Replaced", storageName.ToUtf8());
}

// Links lead nowhere until their target has a place. So new documents come first, and then what needs them. Where that
// cannot be written, they lose their files again, as nobody would find them.
void QORDocument::WriteWithNew(const QORUnicodeString& name, const std::string& beside, const Documents& left) {
  std::vector<std::pair<Ref<QORDocument>, QORUnicodeString>> made;  // with their former names, if they had any
  QORError* error = qor::Guard([&] {
    for (auto& one : features::ListNewBelow(*this, left)) {
      const QORUnicodeString former = one->storageName;
      one->RefuseReplaced();
      one->WriteFile(former.IsEmpty() ? FreePlaceBeside(beside, one->GetDisplayName()) : former);
      made.emplace_back(one, former);
    }
    WriteFile(name);
  });
  if (error) {
    for (auto& [one, former] : made) one->LeaveNewFile(former);
    qor::Raise(error);
  }
  for (auto& [one, former] : made)
    if (one->IsChanged()) one->WriteFile(one->storageName);  // it links to what got its place later
}

void QORDocument::Save(QORUnicodeString name, const Documents& left) {
  if (closed) features::RefuseFile("Closed", name.ToUtf8());
  const bool isSavedAs = HasFile() && place != Absolute(name);
  QORError* failure = nullptr;
  // One that cannot be written keeps no other from it.
  auto write = [&](QORDocument& one, const QORUnicodeString& file) {
    if (features::IsAmong(one, left)) return;
    QORError* error = qor::Guard([&] {
      if (&one != this) one.RefuseReplaced();
      one.WriteWithNew(file, Absolute(name), left);
    });
    if (failure)
      Flush(error);
    else
      failure = error;
  };
  if (isSavedAs || MustBeWritten()) write(*this, name);
  if (!isSavedAs)
    for (auto& other : features::ListSavedWith(*this))
      if (!other->storageName.IsEmpty()) write(*other, other->storageName);
  if (failure) qor::Raise(failure);
}

void qor::AsStored(QORDocument& document, const std::function<void()>& work) {
  GetDefaultCallbackManager(&document)->DispatchCallbacks(BeforeStored);
  QORError* error = qor::Guard(work);
  GetDefaultCallbackManager(&document)->DispatchCallbacks(AfterStored);
  if (error) qor::Raise(error);
}

struct QORDocument::Standing {
  QORUnicodeString name;
  std::vector<std::string> folders;
  std::vector<features::FormerFile> formerFiles;
  features::LookedFor sought;
};

QORDocument::Standing QORDocument::GetStanding() const {
  return {storageName, folders, formerFiles, features::ListLookedFor(*this)};
}

void QORDocument::StandAgain(const Standing& former) {
  SetStorageName(former.name);
  folders = former.folders;
  formerFiles = former.formerFiles;
  features::LookAgainFor(former.sought, *this);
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

// The file of the copy leads to another document than this one does here.
static bool LeadsElsewhere(const QORDocument& below, const QORDocument& assembly, const std::string& formerFile,
                           const std::map<QORDocument*, std::string>& copies) {
  const std::string from = std::filesystem::path(formerFile).parent_path();
  return std::ranges::any_of(features::SourcesOf(below), [&](features::Document* one) {
    auto* source = static_cast<QORDocument*>(one);
    if (copies.contains(source)) return false;
    const std::string& former = source == &assembly ? formerFile : source->GetPlace();
    const std::string there = features::MoveAlong(former, from, assembly);
    return there != source->GetPlace() && features::IsThere(there);
  });
}

// The assembly is saved into another folder. What lies below it at any depth goes on there, too, when it has no changes
// and an equal file lies at the same relative place: whoever opens the assembly finds these files, and the former ones
// stay as they are, as does what other open assemblies show. Of equal files from several folders only one goes on
// there.
QORDocument::Moves QORDocument::GoOnWithCopies(const std::string& formerFile) {
  const std::string from = std::filesystem::path(formerFile).parent_path();
  std::map<QORDocument*, std::string> copies;
  const Documents all = ListShown();
  for (auto& below : all) {
    const std::string copy = features::MoveAlong(below->place, from, *this);
    if (!below->IsChanged() && copy != below->place && !FindOpen(copy) && below->IsSameAs(copy)) copies[below] = copy;
  }
  while (std::erase_if(copies, [&](auto& one) { return LeadsElsewhere(*one.first, *this, formerFile, copies); })) {
  }
  Moves moves;
  for (auto& below : all)
    if (auto copy = copies.find(below); copy != copies.end()) {
      moves.emplace_back(below, below->GetStanding());
      below->MoveTo(copy->second);
    }
  return moves;
}

void QORDocument::WriteFile(const QORUnicodeString& name) {
  const QORUnicodeString openedAs = FindKnownType(Suffix(name));
  if (!openedAs.IsEmpty() && openedAs != type->name.c_str())
    features::RefuseFile("OtherEnding", name.ToUtf8(), type->name.c_str());
  if (place != Absolute(name) && features::LinksTo(*this, Absolute(name)))
    features::RefuseFile("LinkedTo", name.ToUtf8());
  if (qor::IsReadOnlyFile(qor::NativePath(name))) features::RefuseFile("ReadOnly", qor::NativePath(name));
  const Standing former = GetStanding();
  const QORUnicodeString formerName = GetDisplayName();
  std::string formerFolder = GetFolder(), formerFile = fileHead.empty() ? "" : place;
  const Ref<QORDocument> replaced = FindOpen(Absolute(name));
  const bool showsOthers = !ListShown().empty();
  if (showsOthers && formerFiles.empty() && HasFile()) RememberFile();  // older files do not tell
  SetStorageName(name);
  const bool isRenamed = PassName(formerName, name);
  if (showsOthers) RememberFile();
  features::NameFilesAnew(*this, formerFolder);
  // It may have come to the former folder without being saved there, and its links lead to what lies beside it.
  if (!formerFile.empty()) PutFirst(folders, formerFolder);
  PutFirst(folders, GetFolder());
  if (!formerFile.empty() && formerFile != place) features::FollowCopies(*this);
  const bool isElsewhere = !formerFile.empty() && formerFolder != GetFolder();
  const Moves moves = isElsewhere ? GoOnWithCopies(formerFile) : Moves();
  QORError* error = qor::Guard([&] {
    qor::AsStored(*this, [&] {
      const std::string content = Write();
      RequireReadable(content);
      features::WriteDocumentFile(qor::NativePath(name), content);
    });
  });
  if (!error) {
    SetUnchanged();
    fileHead = features::ReadHead(qor::NativePath(name));
    features::TryFilesAgain();
    if (place == Absolute(former.name)) return;
    if (replaced) replaced->GiveUpFile();
    std::set<const features::Document*> along{this};
    for (auto& [document, standing] : moves) along.insert(document);
    for (auto& [document, standing] : moves) {
      features::StayWithFile(*document, Absolute(standing.name), along, true);
      GetDefaultCallbackManager(document)->DispatchCallbacks(Closed);  // for pictures that show the former one now
    }
    ++features::Session::Get().changes;
    features::StayWithFile(*this, formerFile, along);
    return features::ConnectLinks();  // which led to another one in that file
  }
  for (auto& [document, standing] : moves) document->StandAgain(standing);
  StandAgain(former);
  if (isRenamed) PassName(name, formerName);
  qor::Raise(error);
}

// Nothing that happens to a container on its way out keeps a document open.
static void CloseAll(const std::vector<Ref<Container>>& containers) {
  for (auto& container : containers) {
    Flush(qor::Guard([&] {
      if (LifeCycleObject_var life = static_cast<Container*>(container)) life->remove(1);
    }));
    container->Close();
  }
}

// Nobody would notice before the document is opened again, and then there is nothing else left.
void QORDocument::RequireReadable(const std::string& content) const {
  const Ref<QORDocument> trial = features::Own(new QORDocument(type));
  trial->undoable = false;
  QORError* error = qor::Guard([&] { trial->Read(storageName.ToUtf8(), content); });
  CloseAll(std::vector(trial->compound->containers));
  if (!error) return;
  Flush(error);
  features::RefuseFile("Unreadable", storageName.ToUtf8());
}

void QORDocument::BeginWork() {
  if (std::exchange(atWork, true)) features::RefuseFile("InitTwice", GetDisplayName().ToUtf8());
}

void QORDocument::Load(QORUnicodeString name) {
  if (atWork) features::RefuseFile("LoadAfterInit", name.ToUtf8());
  std::string path = qor::NativePath(name);
  const std::string head = features::ReadHead(path);  // first: what comes in between is asked about, not lost
  const std::string formerName = Read(path, features::ReadDocumentFile(path));
  fileHead = head;
  StandAt(name);
  PassName(formerName, place);  // somebody copied or renamed the file
  SetUnchanged();
  features::ConnectLinks();
  ++features::Session::Get().changes;  // for whoever misses what is in it
}

void QORDocument::Discard(const std::vector<Ref<Container>>& containers) {
  features::Journal::Get().Forget(*this);
  CloseAll(containers);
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
  features::NameLinksToDeleted(*this);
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
