#include "features/documents/links.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/bytes.h"
#include "features/documents/file_rules.h"
#include "features/documents/files.h"
#include "features/documents/symbolic_links.h"
#include "features/journal/Journal.h"
#include "features/octets.h"
#include "features/records/Session.h"
#include "features/update/Spread.h"
#include "system/environment.h"
#include "system/errors.h"
#include "system/files.h"

namespace features {
void (*tellUser)(const QORUnicodeString&) = nullptr;
bool (*followsAlike)(const Link&, Feature&) = nullptr;

static constexpr std::uint8_t FeatureMark = 9;

static _SEQUENCE_octet AsOctets(const std::string& bytes) { return {bytes.begin(), bytes.end()}; }

_SEQUENCE_octet Identifier(const Feature& feature) {
  ByteWriter out;
  out.Put(FeatureMark);
  out.Put(feature.number);
  return AsOctets(out.Take());
}

// Some identifiers come without the mark.
Feature* FindByIdentifier(const Container& container, const _SEQUENCE_octet& identifier) {
  if (identifier.size() != 4 && identifier.size() != 5) return nullptr;
  auto found = container.features.find(ByteReader(AsBytes(identifier).substr(identifier.size() - 4)).Get<int>());
  return found == container.features.end() ? nullptr : static_cast<Feature*>(found->second);
}

// --- Links that lead to other documents ---

// What came with the program is found again where it is installed now: its place begins with the name of the variable
// that tells the folders.
static constexpr std::string_view InstalledMark = "$QORStartupPath/";

static const std::vector<std::filesystem::path>& InstalledFolders() {
  static std::string known;
  static std::vector<std::filesystem::path> folders;
  const char* value = QORGetEnv("QORStartupPath");
  if (std::string now = value ? value : ""; now != known) {
    known = now;
    folders.clear();
    std::ranges::replace(now, ':', ';');
    std::istringstream list(now);
    for (std::string folder; std::getline(list, folder, ';');)
      if (!folder.empty()) folders.push_back(Absolute(folder));
  }
  return folders;
}

static std::string NameOfPlace(const std::string& place) {
  for (auto& folder : InstalledFolders())
    if (auto way = std::filesystem::path(place).lexically_relative(folder); !way.empty() && *way.begin() != "..")
      return std::string(InstalledMark) + way.string();
  return place;
}

static std::string PlaceOfName(const std::string& name) {
  if (!name.starts_with(InstalledMark)) return name;
  auto way = name.substr(InstalledMark.size());
  for (auto& folder : InstalledFolders())
    if (std::string place = folder / way; !QORFileAccess(place.c_str(), QORFileExists)) return place;
  return name;
}

namespace {
struct ExternalPlace {
  std::string document;
  int container;
  _SEQUENCE_octet identifier;

  static ExternalPlace Of(const _SEQUENCE_octet& name) {
    ByteReader in(AsBytes(name));
    std::string document = PlaceOfName(std::string(in.GetText()));
    int container = in.Get<int>();
    auto identifier = in.GetText();
    return {document, container, {identifier.begin(), identifier.end()}};
  }

  _SEQUENCE_octet Name() const {
    ByteWriter out;
    out.Put(NameOfPlace(document));
    out.Put(container);
    out.Put(AsBytes(identifier));
    return AsOctets(out.Take());
  }
};

Container* FindContainer(const Container& parent, int id) {
  for (auto& member : parent.containers) {
    if (member->id == id) return member;
    if (auto* inside = FindContainer(*member, id)) return inside;
  }
  return nullptr;
}

// How the files begin that could not be read, by their places. Pictures and trees ask for them again and again.
std::map<std::string, std::string>& RefusedFiles() {
  static auto* files = new std::map<std::string, std::string>;
  return *files;
}

// What the document does by that occasion is no part of what the user is doing.
QORDocument* Open(const std::string& place) {
  if (auto* open = QORDocument::FindOpen(place)) return open;
  if (QORFileAccess(place.c_str(), QORFileReadable)) return nullptr;
  std::string head = ReadHead(place);
  if (auto refused = RefusedFiles().find(place); refused != RefusedFiles().end() && refused->second == head)
    return nullptr;
  Journal::Pause pause;
  auto* document = QORDocument::Create(place);
  QORError* error = qor::Guard([&] {
    QORIPersistent_var(document)->Load(place.c_str(), 0);
    if (QORInit_var init = document) init->Init(0);
  });
  document->SetUnchanged();  // preparing it for work is no change of the user's
  if (!error) return document;
  if (tellUser) tellUser(error->GetNLSMessage());
  Flush(error);
  document->Close();
  RefusedFiles()[place] = head;
  return nullptr;
}

Feature* FindIn(const QORDocument& document, int containerId, const _SEQUENCE_octet& identifier) {
  auto* container = FindContainer(*document.compound, containerId);
  return container ? FindByIdentifier(*container, identifier) : nullptr;
}

// A link that stands in its slot names its target from now on, and no longer leads there.
void LetGo(Link& link) {
  Feature* owner = link.owner;
  link.Leave();
  link.kept = nullptr;
  link.owner = owner;
  link.target = nullptr;
}

// One that stands there, too.
void Lead(Link& link, Feature& target) {
  LetGo(link);
  link.target = &target;
  link.name = ExternalName(target);
  auto later = [](const Link* a, const Link* b) { return a->serial < b->serial; };
  target.pointing.insert(std::ranges::upper_bound(target.pointing, &link, later), &link);
  Forget(*link.owner);
}

// In the document that is found for the file in the name.
template <class Find>  // QORDocument* Find(const std::string& file)
Feature* FindNamed(const _SEQUENCE_octet& name, Find&& find) {
  try {
    auto place = ExternalPlace::Of(name);
    const QORDocument* document = find(place.document);
    return document ? FindIn(*document, place.container, place.identifier) : nullptr;
  } catch (const Unreadable&) {
    return nullptr;
  }
}

// False when the feature is not there that the link names.
template <class Find>
bool Connect(Link& link, Find&& find) {
  Feature* target = FindNamed(link.name, find);
  if (target) Lead(link, *target);
  return target;
}

// Work answers false for a link that stays as it is.
template <class Work>
bool ForEachLink(const Feature& feature, Work&& work) {
  bool all = true;
  auto visit = [&](const LinkPtr& link) { all &= work(*link); };
  for (const Slot& slot : feature.slots) {
    if (auto* single = std::get_if<LinkPtr>(&slot.value)) visit(*single);
    if (auto* list = std::get_if<Links>(&slot.value)) std::ranges::for_each(*list, visit);
  }
  return all;
}

template <class Work>
bool ForEachLink(const Container& container, Work&& work) {
  bool all = true;
  for (auto& [number, feature] : container.features) all &= ForEachLink(*feature, work);
  for (auto& member : container.containers) all &= ForEachLink(*member, work);
  return all;
}

template <class Work>  // void Work(Link&, Feature& target, Document& other)
void ForEachLinkFromOutside(const Container& container, Work&& work) {
  for (auto& [number, feature] : container.features)
    for (Link* link : feature->pointing)
      if (auto* other = link->owner->container->document; other && other != container.document)
        work(*link, *feature, *other);
  for (auto& member : container.containers) ForEachLinkFromOutside(*member, work);
}
}  // namespace

_SEQUENCE_octet ExternalName(const Feature& feature) {
  auto* document = static_cast<QORDocument*>(feature.container->document);
  return document ? ExternalPlace{document->GetPlace(), feature.container->id, Identifier(feature)}.Name()
                  : _SEQUENCE_octet();
}

QORUnicodeString DocumentIn(const _SEQUENCE_octet& externalName) {
  try {
    return ExternalPlace::Of(externalName).document;
  } catch (const Unreadable&) {
    return {};
  }
}

Feature* FindNamesake(const _SEQUENCE_octet& externalName, const QORDocument& other) {
  return FindNamed(externalName, [&](const std::string&) { return &other; });
}

std::vector<Name>& WaysThroughAssemblies() {
  static std::vector<Name> names;
  return names;
}

// False when it still leads to the same place.
static bool LeadTo(Link& link, const std::string& file) {
  try {
    auto place = ExternalPlace::Of(link.name);
    place.document = file;
    return std::exchange(link.name, place.Name()) != link.name;
  } catch (const Unreadable&) {  // leads nowhere, wherever the document is
    return false;
  }
}

static bool MoveLink(Link& link, const QORDocument& document) {
  return LeadTo(link, FindFile(DocumentIn(link.name).ToUtf8(), document));
}

// --- Copies of assemblies ---
// A part that is drawn on others follows them in an assembly that shows it. When the one that its links name does not,
// or is gone, an open copy of that assembly takes its place: a copy of the file, or what was saved anew or renamed.

// What the link names there. A start-up stands for a product that the document shows itself: a copy around the document
// would contain itself with that in place.
static Feature* FindInCopy(const Link& link, const QORDocument& copy) {
  if (link.owner->role == Feature::StartUp) return nullptr;
  Feature* target = FindNamesake(link.name, copy);
  const std::string file = DocumentIn(link.name).ToUtf8();
  return target && WasIn(file, *target, *link.owner->container->document) ? target : nullptr;
}

// What the file shows, with all in between open: it may show others there than the document.
static bool ShowsInFile(QORDocument& former, const QORDocument& other) {
  for (std::size_t known = 0; !former.Shows(other);) {
    ForEachLink(*former.compound, [](Link& link) { return Resolve(link) != nullptr; });
    QORDocument::Documents shown = former.ListShown();  // the other one may be saved with it: that would ask this again
    if (shown.size() <= known) return false;
    known = shown.size();
    for (auto& one : shown) ForEachLink(*one->compound, [](Link& link) { return Resolve(link) != nullptr; });
  }
  return true;
}

// The open document where its target was deleted, which may be taken back: until that closes, the link stays with it.
static const Document* DeletedIn(const Link& link) {
  return link.target && !link.Get() ? link.target->container->document : nullptr;
}

// Which file a link means by now: the one that it names, where that is, unless a copy of that assembly takes its place.
static std::string FileMeantBy(const Link& link, const QORDocument& document) {
  const std::string named = DocumentIn(link.name).ToUtf8(), file = FindFile(named, document);
  if (const Document* home = DeletedIn(link); home && home == QORDocument::FindOpen(named)) return file;
  for (QORDocument* copy : ListCopiesAround(document, named))
    if (FindInCopy(link, *copy)) {
      QORDocument* former = Open(file);
      return former && former != copy && ShowsInFile(*former, document) ? file : copy->GetPlace();
    }
  return file;
}

Feature* Resolve(Link& link) {
  if (Feature* target = link.Get()) return target;
  if (link.name.empty() || Session::Get().quiet) return nullptr;
  auto* document = static_cast<QORDocument*>(link.owner->container->document);
  if (document) LeadTo(link, FileMeantBy(link, *document));
  return Connect(link, Open) ? link.Get() : nullptr;
}

void TryFilesAgain() { RefusedFiles().clear(); }

void ResolveLinks(Feature& feature) {
  ForEachLink(feature, [](Link& link) { return Resolve(link) != nullptr; });
}

std::vector<Name>& AttributesOfFiles() {
  static std::vector<Name> names;
  return names;
}

template <class Work>
static void ForEachFile(Container& container, Work&& work) {
  for (auto& [number, feature] : container.features)
    for (Slot& slot : feature->slots)
      if (auto* files = std::get_if<Texts>(&slot.value); files && std::ranges::count(AttributesOfFiles(), slot.name))
        std::ranges::for_each(*files, work);
  for (auto& member : container.containers) ForEachFile(*member, work);
}

std::map<Link*, const Document*>& LinksToFiles() {
  static auto* links = new std::map<Link*, const Document*>;
  return *links;
}

template <class Find>  // std::string Find(const std::string& file): where it is by now
static void NameFiles(const QORDocument& document, const std::string& formerFolder, Find&& find) {
  for (auto& [link, holder] : LinksToFiles()) {
    if (holder != &document) continue;
    QORNameParts parts = QORSplitName_B(link->name);
    std::string name = SequenceToUnicode(parts[NameTarget]).ToUtf8();
    if (name.empty()) continue;
    std::error_code none;
    auto former = std::filesystem::absolute(std::filesystem::path(formerFolder) / name, none).lexically_normal();
    std::string file = find(former.string());
    if (!std::filesystem::exists(file, none)) continue;
    parts[NameTarget] = UnicodeToSequence(document.NameFromHere(file));
    link->name = QORAssembleName_B(parts);
  }
}

void NameFilesAnew(const QORDocument& document, const std::string& formerFolder) {
  if (document.GetFolder() != formerFolder)
    NameFiles(document, formerFolder, [](const std::string& file) { return file; });
}

// A part that was copied together with what it follows does not go back to the first folder for that. The assembly that
// leads there has another name by now when it is not found here.
static bool IsCopiedWithSources(const QORDocument& document) {
  const std::string& from = document.folders.front();
  if (!IsThere((std::filesystem::path(from) / std::filesystem::path(document.GetPlace()).filename()).string()))
    return false;
  return !ForEachLink(*document.compound, [&](Link& link) {
    if (link.slot != ExternalInputs || link.name.empty()) return true;
    const std::string file = DocumentIn(link.name).ToUtf8(), moved = MoveAlong(file, from, document);
    return moved == file || !IsThere(moved);
  });
}

void MoveLinks(QORDocument& document) {
  if (std::ranges::all_of(document.folders, [&](auto& folder) { return folder == document.GetFolder(); })) return;
  ForEachFile(*document.compound, [&](QORUnicodeString& file) { file = FindFile(file.ToUtf8(), document); });
  NameFiles(document, document.folders.front(), [&](const std::string& file) { return FindFile(file, document); });
  if (!document.waiting) return;
  const bool hasSources = IsCopiedWithSources(document);
  ForEachLink(*document.compound, [&](Link& link) {
    if (link.Get() || link.name.empty() || MoveLink(link, document) || !hasSources) return true;
    if (std::ranges::count(WaysThroughAssemblies(), link.slot))
      LeadTo(link, MoveAlong(DocumentIn(link.name).ToUtf8(), document.folders.front(), document));
    return true;
  });
}

LookedFor ListLookedFor(const QORDocument& document) {
  LookedFor all;
  for (auto& [link, holder] : LinksToFiles())
    if (holder == &document) all.links[link] = link->name;
  ForEachLink(*document.compound, [&](Link& link) {
    if (!link.Get() && !link.name.empty()) all.links[&link] = link.name;
    return true;
  });
  ForEachFile(*document.compound, [&](const QORUnicodeString& file) { all.files.push_back(file); });
  return all;
}

void LookAgainFor(const LookedFor& all, QORDocument& document) {
  for (auto& [link, holder] : LinksToFiles())
    if (auto former = all.links.find(link); former != all.links.end()) link->name = former->second;
  ForEachLink(*document.compound, [&](Link& link) {
    auto former = all.links.find(&link);
    if (former == all.links.end()) return true;
    if (link.Get()) LetGo(link);
    link.name = former->second;
    Forget(*link.owner);
    return document.waiting = true;
  });
  auto former = all.files.begin();
  ForEachFile(*document.compound, [&](QORUnicodeString& file) { file = *former++; });
}

static bool IsConnected(Link& link) {
  return link.Get() || link.name.empty() || IsNameOnly(link.name) || Connect(link, QORDocument::FindOpen);
}

void ConnectLinks() {
  for (Document* document : Session::Get().documents)
    if (document->waiting) document->waiting = !ForEachLink(*document->compound, IsConnected);
}

void ConnectLinks(const Feature& feature) {
  if (!ForEachLink(feature, IsConnected) && feature.container->document) feature.container->document->waiting = true;
}

std::vector<Document*> SourcesOf(const Document& document, bool withStartUps) {
  auto sources = Session::Get().documents;  // in the order in which they were opened
  std::erase_if(sources, [&](Document* one) { return one == &document || !one->undoable; });
  if (sources.empty()) return sources;  // mostly, and there are many links
  std::set<Document*> found;
  ForEachLink(*document.compound, [&](Link& link) {
    if (link.Get() && (withStartUps || link.owner->role != Feature::StartUp))
      found.insert(link.target->container->document);
    return true;
  });
  std::erase_if(sources, [&](Document* one) { return !found.contains(one); });
  return sources;
}

void AddWithSources(const Document& document, DocumentSet& to, const DocumentSet& leftOut) {
  if (!to.insert(&document).second) return;
  for (const Document* source : SourcesOf(document))
    if (!leftOut.contains(source)) AddWithSources(*source, to, leftOut);
}

void NameLinksFromOutside(Document& document) {
  ForEachLinkFromOutside(*document.compound, [](Link& link, Feature& target, Document& other) {
    link.name = ExternalName(target);
    other.waiting = true;
  });
}

// What was deleted in the document may still be in that file.
template <class IsMeant>  // bool IsMeant(QORDocument& other)
static void LeadToDeleted(const Document& document, const std::string& file, IsMeant&& isMeant) {
  if (!document.content) return;  // nobody changed it since it was read
  for (Document* other : Session::Get().documents)
    ForEachLink(*other->compound, [&](Link& link) {
      if (other == &document || DeletedIn(link) != &document || !isMeant(static_cast<QORDocument&>(*other)))
        return true;
      link.name = ExternalName(*link.target);
      LeadTo(link, file);
      LetGo(link);
      return other->waiting = true;
    });
}

void NameLinksToDeleted(const QORDocument& document) {
  LeadToDeleted(document, document.GetPlace(), [](QORDocument&) { return true; });
}

void StayWithReplacedFile(QORDocument& document) {
  const QORDocument::Documents shown = document.ListShown();
  std::vector<Link*> staying;
  ForEachLinkFromOutside(*document.compound, [&](Link& link, Feature&, Document& other) {
    if (link.owner->role == Feature::StartUp || IsAmong(static_cast<QORDocument&>(other), shown)) return;
    staying.push_back(&link);
    other.waiting = true;
  });
  for (Link* link : staying) LetGo(*link);
}

bool LinksTo(const Document& document, const std::string& place) {
  return !ForEachLink(*document.compound, [&](Link& link) {
    if (link.Get()) {
      auto* source = static_cast<QORDocument*>(link.target->container->document);
      return !source || source == &document || link.owner->role == Feature::StartUp || source->GetPlace() != place;
    }
    return link.name.empty() || IsNameOnly(link.name) || DocumentIn(link.name).ToUtf8() != place;
  });
}

// A start-up stands for a product of another document. Who shows that tells whether it is missing: nobody may. What is
// only watched for changes is found by another link.
std::vector<std::string> ListMissingFiles(const QORDocument& document) {
  std::vector<std::string> missing;
  ForEachLink(*document.compound, [&](Link& link) {
    if (link.Get() || link.name.empty() || IsNameOnly(link.name) || link.owner->role == Feature::StartUp) return true;
    if (link.slot == ExternalInputs) return true;
    std::string file = DocumentIn(link.name).ToUtf8();
    if (!std::ranges::count(missing, file) && !IsThere(FileMeantBy(link, document))) missing.push_back(file);
    return true;
  });
  return missing;
}

// --- Save under another name ---

// A way through several documents, such as one from the root of an assembly down to a part.
static bool IsStepOfWayFrom(const DocumentSet& documents, const Link& link) {
  auto* way = std::get_if<Links>(&link.owner->Read(link.slot));
  Feature* first = way ? way->front()->Get() : nullptr;
  return first && documents.contains(first->container->document);
}

// Copies of bodies tell where they come from. Those that find their source through an assembly have no other link
// there.
static bool FollowsThrough(const DocumentSet& assemblies, const Document& document, const std::vector<Link*>& links) {
  return std::ranges::all_of(links,
                             [](const Link* link) { return link->slot == Reference || link->owner->IsNull(); }) &&
         std::ranges::any_of(SourcesOf(document), [&](const Document* one) { return assemblies.contains(one); });
}

// False, and no link is changed, unless all that they lead to is there, and stands there as it does here.
static bool LeadInto(QORDocument* document, const std::vector<Link*>& links) {
  std::vector<Feature*> targets;
  for (Link* link : links) {
    Feature* target = document ? FindIn(*document, link->target->container->id, Identifier(*link->target)) : nullptr;
    if (!target || (followsAlike && !followsAlike(*link, *target))) return false;
    targets.push_back(target);
  }
  for (std::size_t i = 0; i < links.size(); ++i) Lead(*links[i], *targets[i]);
  return true;
}

// When that is gone one day, a copy can take its place.
static void RememberAssembly(QORDocument& document, const QORDocument& assembly, const std::string& formerFile) {
  std::erase_if(document.assemblies, [&](const std::vector<FormerFile>& formers) {
    return formers.front().place == formerFile || formers.front().place == assembly.GetPlace();
  });
  if (!assembly.formerFiles.empty()) document.assemblies.push_back(assembly.formerFiles);
}

void StayWithFile(QORDocument& document, const std::string& file, const DocumentSet& along, bool isCopy) {
  std::map<QORDocument*, std::vector<Link*>> leading;
  DocumentSet showing;
  ForEachLinkFromOutside(*document.compound, [&](Link& link, Feature&, Document& other) {
    if (other.undoable && link.slot != ExternalInputs && !along.contains(&other))
      leading[static_cast<QORDocument*>(&other)].push_back(&link);
  });
  for (auto& [other, links] : leading)
    if (!isCopy && other->Shows(document)) showing.insert(other);
  for (auto& [other, links] : leading) {
    const bool follows = FollowsThrough(showing, *other, links);
    bool goesOn = showing.contains(other) ||
                  std::erase_if(links, [&](Link* link) { return follows || IsStepOfWayFrom(showing, *link); }) > 0;
    if (!showing.contains(other) && !links.empty()) {
      QORDocument* former = file.empty() ? nullptr : Open(file);
      const bool leaves = former && document.Shows(*other) && !ShowsInFile(*former, *other);
      goesOn |= leaves || !LeadInto(former, links);
    }
    if (!goesOn) continue;
    if (!showing.contains(other)) RememberAssembly(*other, document, file);
    other->SetChanged();
  }
  auto staysThere = [&](QORDocument& other) { return !along.contains(&other) && (isCopy || !other.Shows(document)); };
  if (!file.empty()) LeadToDeleted(document, file, staysThere);
  NameLinksFromOutside(document);
}

void FollowCopies(const QORDocument& document) {
  bool isWhole = true;
  std::vector<std::pair<Link*, Feature*>> led;
  ForEachLink(*document.compound, [&](Link& link) {
    if (link.Get() || link.name.empty() || IsNameOnly(link.name) || IsAdded(link)) return true;
    auto copies = ListCopiesAround(document, DocumentIn(link.name).ToUtf8());
    Feature* target = copies.empty() ? nullptr : FindInCopy(link, *copies.front());
    if (target) led.emplace_back(&link, target);
    isWhole &= target || copies.empty();
    return true;
  });
  if (!isWhole) return;
  Journal::Pause pause;  // this belongs to saving, and is no step to undo
  for (auto& [link, target] : led) {
    link->name = ExternalName(*target);
    MakeStale(*link->owner);
  }
}
}  // namespace features
