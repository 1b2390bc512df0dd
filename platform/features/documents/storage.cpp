// What stands in the file of a document: its own properties, its containers, and what each of them writes about itself.
#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <unordered_map>

#include "features/QORIProjectFlag.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecContStream.h"
#include "features/documents/bytes.h"
#include "features/documents/feature_stream.h"
#include "features/documents/files.h"
#include "features/documents/links.h"
#include "features/records/Session.h"
#include "features/records/catalogs.h"
#include "features/stored_rules.h"
#include "features/update/Basis.h"
#include "system/errors.h"

namespace features {
namespace {
enum EntryTag : std::uint16_t {
  DocumentEntry = 1,
  ContainerEntry,
  ContainerContent,
  FormerFiles = 5,
  Assembly,
  FileName
};

// Fathers before their members, in order of creation.
void Collect(const Container& container, std::vector<Container*>& all) {
  for (auto& member : container.containers) {
    all.push_back(member);
    Collect(*member, all);
  }
}

// Contents are read in this order: geometry refers to features, and the naming graph to both.
int Rank(Container& container, const QORIStream_var& stream) {
  static const std::map<std::string, int> ranks = {{"ZRKGeom", 1}, {"QORMFBRP", 3}};
  if (dynamic_cast<QORSpecContStream*>(static_cast<QORIStream*>(stream))) return 0;
  auto own = ranks.find(container.type->name);
  return own == ranks.end() ? 2 : own->second;
}

void PutTexts(ByteWriter& out, const std::vector<QORUnicodeString>& texts) {
  out.Put(std::uint32_t(texts.size()));
  for (auto& text : texts) out.Put(text.ToUtf8());
}

std::vector<QORUnicodeString> GetTexts(ByteReader& in) {
  std::vector<QORUnicodeString> texts(in.GetCount());
  for (auto& text : texts) text = std::string(in.GetText());
  return texts;
}

std::vector<QORUnicodeString> FlagsToWrite(Container& container) {
  QORIProjectFlag_var flags(&container);
  if (!flags) return {};
  std::unique_ptr<QORListValQORUnicodeString> list(flags->GetFlagOnWriteEvent());
  return list ? std::vector(list->begin(), list->end()) : std::vector<QORUnicodeString>();
}

void PutFormerFile(ByteWriter& out, const FormerFile& file) {
  out.Put(file.place);
  out.Put(std::uint32_t(file.lastNumbers.size()));
  for (auto& [container, number] : file.lastNumbers) {
    out.Put(container);
    out.Put(number);
  }
}

FormerFile GetFormerFile(ByteReader& in) {
  FormerFile file{std::string(in.GetText()), {}};
  for (auto left = in.GetCount(); left > 0; --left) {
    int container = in.Get<int>();
    file.lastNumbers[container] = in.Get<int>();
  }
  return file;
}

void PutEntry(ByteWriter& out, Container& container, bool isRoot) {
  std::vector<QORUnicodeString> catalogs;
  for (auto& catalog : container.catalogs) catalogs.push_back(catalog->catalog);
  out.Put(container.id);
  out.Put(container.parent->id);
  out.Put(isRoot);
  out.Put(container.lastNumber);
  out.Put(container.userId.ToUtf8());
  PutTexts(out, NamesOfType(container.type, Container::MetaObject()));
  PutTexts(out, catalogs);
  PutTexts(out, FlagsToWrite(container));
}

std::vector<std::string> GetFolders(ByteReader& in) {
  std::vector<std::string> folders;
  while (!in.AtEnd()) folders.emplace_back(in.GetText());
  return folders;
}

void PutContent(ByteWriter& out, Container& container) {
  QORIStream_var stream(&container);
  QORStreamArea* written = nullptr;
  HRESULT status = stream ? stream->Stream(written) : S_OK;
  std::unique_ptr<QORStreamArea> area(written);
  if (status != S_OK) throw Unreadable{"NotSaved", container.type->name};
  out.Put(area ? std::string_view(area->GetBlock(), area->GetLength()) : std::string_view());
}
}  // namespace

std::vector<std::string> ReadFolders(const std::string& content) {
  std::uint16_t tag;
  ByteReader rest(content), record;
  if (!rest.Next(tag, record) || tag != DocumentEntry) return {};
  record.GetText();   // the type
  record.Get<int>();  // the number of the last container
  return GetFolders(record);
}
}  // namespace features

using features::ByteReader;
using features::ByteWriter;
using features::Container;
using features::Ref;
using features::Unreadable;

void QORDocument::RememberFile() {
  std::vector<Container*> containers;
  features::Collect(*compound, containers);
  std::erase_if(formerFiles, [&](auto& former) { return former.place == place; });
  auto& lastNumbers = formerFiles.insert(formerFiles.begin(), {place, {}})->lastNumbers;
  for (Container* container : containers) lastNumbers[container->id] = container->lastNumber;
}

std::string QORDocument::Write() {
  std::vector<Container*> containers;
  features::Collect(*compound, containers);
  ByteWriter out;
  out.Record(features::DocumentEntry, [&] {
    out.Put(type->name);
    out.Put(lastContainer);
    for (auto& folder : folders) out.Put(folder);
  });
  if (naming) out.Record(features::FileName, [&] { out.Put(std::filesystem::path(place).filename().string()); });
  out.Record(features::FormerFiles, [&] {
    for (auto& file : formerFiles) features::PutFormerFile(out, file);
  });
  for (auto& assembly : assemblies)
    out.Record(features::Assembly, [&] {
      for (auto& file : assembly) features::PutFormerFile(out, file);
    });
  for (Container* container : containers)
    out.Record(features::ContainerEntry, [&] { features::PutEntry(out, *container, container == root); });
  try {
    for (Container* container : containers)
      out.Record(features::ContainerContent, [&] {
        out.Put(container->id);
        features::PutContent(out, *container);
      });
  } catch (const Unreadable& why) {
    features::RefuseFile(why.key, storageName.ToUtf8(), why.detail);
  }
  return out.Take();
}

namespace {
struct Rule {
  std::string type;
  bool (*holds)(const QORISpecObject_var&);
};

std::vector<Rule>& Rules() {
  static auto* rules = new std::vector<Rule>;
  return *rules;
}

// Whoever goes through all that a feature holds would never arrive if it held itself somewhere. To climb from each does
// not tell: of several that hold a feature, one is its father.
void CheckBelow(const features::Feature& feature, std::unordered_map<const features::Feature*, bool>& isAbove) {
  auto [known, isNew] = isAbove.emplace(&feature, true);
  if (!isNew && known->second) throw Unreadable();
  if (!isNew) return;
  bool& isHeldNow = known->second;
  auto check = [&](const features::LinkPtr& link) {
    if (link->holds && link->Get()) CheckBelow(*link->target, isAbove);
  };
  for (const features::Slot& slot : feature.slots) {
    if (auto* single = std::get_if<features::LinkPtr>(&slot.value)) check(*single);
    if (auto* list = std::get_if<features::Links>(&slot.value)) std::ranges::for_each(*list, check);
  }
  isHeldNow = false;
}

void CheckRules(const Container& container, std::unordered_map<const features::Feature*, bool>& isAbove) {
  for (auto& [number, feature] : container.features) {
    CheckBelow(*feature, isAbove);
    if (!features::HoldsDeclared(*feature)) throw Unreadable();
    for (const Rule& rule : Rules())
      if (feature->role == features::Feature::Instance && feature->IsAKindOf(rule.type.c_str()) &&
          !rule.holds(&*feature))
        throw Unreadable();
  }
  for (auto& member : container.containers) CheckRules(*member, isAbove);
}

// Makes room for the containers of a file. Unless all of them could be read, the former ones come back.
class Replacement {
 public:
  Replacement(Container& compound, Ref<Container>& root, bool& loading)
      : compound(compound), root(root), loading(loading), oldRoot(std::exchange(root, nullptr)) {
    old.swap(compound.containers);
    loading = true;
  }

  ~Replacement() {
    loading = false;
    if (complete) return;
    old.swap(compound.containers);
    root = oldRoot;
    for (auto& unfinished : old) unfinished->Close();
  }

  // Answers the former ones.
  const std::vector<Ref<Container>>& Complete() {
    complete = true;
    return old;
  }

 private:
  Container& compound;
  Ref<Container>& root;
  bool& loading;
  Ref<Container> oldRoot;
  std::vector<Ref<Container>> old;
  bool complete = false;
};

struct Content {
  Container* container;
  QORIStream_var stream;
  std::string_view bytes;
  int rank;
};

// The containers and what they will read, in that order.
class Registration {
 public:
  explicit Registration(QORDocument& document) : document(document) { known[0] = document.compound; }

  void Enter(ByteReader& in) {
    int id = in.Get<int>(), parentId = in.Get<int>();
    bool isRoot = in.Get<bool>();
    int lastNumber = in.Get<int>();
    QORUnicodeString userId = std::string(in.GetText());
    auto parent = known.find(parentId);
    if (parent == known.end() || known.contains(id)) throw Unreadable();

    auto* type = features::TypeOfNames(features::GetTexts(in), Container::MetaObject());
    Ref<Container> made = features::Own(new Container(&document, parent->second, type));
    made->id = id;
    made->lastNumber = lastNumber;
    made->wasRead = true;
    made->userId = userId;
    for (auto& file : features::GetTexts(in)) catalogs.emplace_back(made, file);
    made->projectFlags = features::GetTexts(in);
    parent->second->containers.push_back(made);
    known[id] = made;
    if (isRoot) document.SetRootContainer(made);
  }

  void AddContent(ByteReader& in) {
    auto container = known.find(in.Get<int>());
    if (container == known.end()) throw Unreadable();
    contents.push_back({container->second, {}, in.GetText(), 0});
  }

  void Read() {
    for (auto& [container, file] : catalogs) features::OpenCatalog(*container, file);
    for (Content& content : contents) {
      content.stream = content.container;
      content.rank = features::Rank(*content.container, content.stream);
    }
    std::ranges::stable_sort(contents, {}, &Content::rank);
    auto ofFeatures =
        std::ranges::subrange(contents.begin(), std::ranges::upper_bound(contents, 0, {}, &Content::rank));
    MakeStartUps(ofFeatures);
    for (Content& content : ofFeatures) features::ReadInstances(*content.container, content.bytes);
    for (Content& content : contents) {
      QORStreamArea area(content.bytes.data(), content.bytes.size());
      if (content.stream && content.stream->UnStream(&area) != S_OK) throw Unreadable();
    }
    for (Content& content : ofFeatures)
      for (auto& [number, feature] : content.container->features) features::TrustState(*feature);
  }

 private:
  // A start-up can stand below one of any other container.
  template <class Contents>
  static void MakeStartUps(Contents& contents) {
    auto waits = [](Content& content) { return !features::ReadStartUps(*content.container, content.bytes); };
    long before, waiting = std::ranges::distance(contents) + 1;
    do {
      before = std::exchange(waiting, std::ranges::count_if(contents, waits));
    } while (waiting && waiting < before);
    if (waiting) throw Unreadable();
  }

  QORDocument& document;
  std::map<int, Container*> known;
  std::vector<std::pair<Container*, QORUnicodeString>> catalogs;
  std::vector<Content> contents;
};
}  // namespace

qor::StoredRule::StoredRule(const char* type, bool (*holds)(const QORISpecObject_var&)) {
  Rules().push_back({type, holds});
}

std::string QORDocument::Read(const std::string& path, const std::string& content) {
  std::string fileName;
  std::vector<std::string> savedIn;
  std::vector<features::FormerFile> savedAs;
  std::vector<std::vector<features::FormerFile>> followed;
  features::Session::Quiet quiet;
  features::NameLinksFromOutside(*this);  // they will lead to the new containers
  Replacement replacement(*compound, root, loading);
  try {
    Registration registration(*this);
    std::uint16_t tag;
    for (ByteReader rest(content), record; rest.Next(tag, record);) {
      if (tag == features::DocumentEntry) {
        std::string saved(record.GetText());
        if (saved != type->name) throw Unreadable{"WrongType", saved};
        lastContainer = record.Get<int>();
        savedIn = features::GetFolders(record);
      }
      if (tag == features::FileName) fileName = record.GetText();
      while (tag == features::FormerFiles && !record.AtEnd()) savedAs.push_back(features::GetFormerFile(record));
      if (tag == features::Assembly && !record.AtEnd()) followed.emplace_back();
      while (tag == features::Assembly && !record.AtEnd()) followed.back().push_back(features::GetFormerFile(record));
      if (tag == features::ContainerEntry) registration.Enter(record);
      if (tag == features::ContainerContent) registration.AddContent(record);
    }
    registration.Read();
    std::unordered_map<const features::Feature*, bool> isAbove;
    CheckRules(*compound, isAbove);
  } catch (const Unreadable& why) {
    features::RefuseFile(why.key, path, why.detail);
  } catch (const std::exception&) {  // of a list or text that cannot be so long
    features::RefuseFile("Damaged", path);
  }
  if (auto& former = replacement.Complete(); !former.empty()) Discard(former);
  folders = savedIn;
  formerFiles = savedAs;
  assemblies = followed;
  return fileName;
}
