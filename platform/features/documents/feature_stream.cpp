#include "features/documents/feature_stream.h"

#include <algorithm>
#include <unordered_map>

#include "features/documents/bytes.h"
#include "features/documents/links.h"
#include "features/early/QOREarlySpecAttr.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "features/records/catalogs.h"

namespace features {
namespace {
enum StreamTag : std::uint16_t { TextTable = 1, StartUpTable, FeatureTable, FeatureValues };
enum class Target : std::uint8_t { None, Feature, StartUp, OtherDocument };

// --- Writing ---

// Two tables grow while the features are written, which name their entries by number. Start-ups count from 1.
class Writer {
 public:
  explicit Writer(const Container& container) : container(container) {}

  std::string Write();

 private:
  std::uint32_t Text(const QORUnicodeString& text);
  std::uint32_t StartUp(const Feature* startUp);
  void PutIdentity(const Feature&);
  void PutFeature(const Feature&);

  template <class List, class PutItem>
  void PutList(const List& list, PutItem&& put) {
    out.Put(std::uint32_t(list.size()));
    for (auto& item : list) put(item);
  }

  template <class... Kinds>
  void Put(const std::variant<Kinds...>& value) {
    out.Put(std::uint8_t(value.index()));
    std::visit([this](auto& held) { Put(held); }, value);
  }

  template <class Item>
  void Put(const std::vector<Item>& list) {
    PutList(list, [this](const Item& item) { Put(item); });
  }

  template <Plain Number>
  void Put(Number value) {
    out.Put(value);
  }

  void Put(const QORUnicodeString& value) { out.Put(Text(value)); }

  void Put(const _SEQUENCE_octet& value) { out.Put(AsBytes(value)); }

  void Put(std::monostate) {}

  void Put(void*) {}

  void Put(const LinkPtr&);

  const Container& container;
  ByteWriter out, texts, startUps;
  std::unordered_map<std::u16string, std::uint32_t> textNumbers;
  std::unordered_map<const Feature*, std::uint32_t> startUpNumbers;
};

std::uint32_t Writer::Text(const QORUnicodeString& text) {
  auto& characters = text.Characters();
  auto [at, fresh] = textNumbers.emplace(characters, std::uint32_t(textNumbers.size()));
  if (fresh) texts.Put(std::string_view(reinterpret_cast<const char*>(characters.data()), 2 * characters.size()));
  return at->second;
}

std::uint32_t Writer::StartUp(const Feature* startUp) {
  if (!startUp) return 0;
  auto [at, fresh] = startUpNumbers.emplace(startUp, std::uint32_t(startUpNumbers.size() + 1));
  if (fresh) {
    auto& home = *startUp->container;
    startUps.Put(Text(home.document ? QORUnicodeString() : home.catalog));
    startUps.Put(home.id);
    startUps.Put(startUp->number);
    startUps.Put(Text(startUp->type->name));
    startUps.Put(Text(startUp->name));
  }
  return at->second;
}

// Instances have the type of their start-up; the others name their own and all above it.
void Writer::PutIdentity(const Feature& feature) {
  out.Put(feature.number);
  out.Put(feature.role == Feature::StartUp);
  out.Put(StartUp(feature.startUp));
  bool ownType = feature.role == Feature::StartUp || !feature.startUp;
  Put(ownType ? NamesOfType(feature.type, Feature::MetaObject()) : std::vector<QORUnicodeString>());
}

// Attributes that live in memory and inputs of the session are gone after a load, and so are slots that say nothing.
static bool IsSaved(const Feature& feature, const Slot& slot) {
  auto* declared = feature.Declared(slot.name);
  return slot.name != SessionInputs && !(declared && declared->kind == tk_pointer) &&
         !std::holds_alternative<void*>(slot.value) && (slot.quality || slot.written);
}

void Writer::PutFeature(const Feature& feature) {
  out.Put(feature.number);
  Put(feature.name);
  Put(feature.displayName);
  out.Put(feature.automatic);
  out.Put(feature.clean);
  out.Put(feature.stamp);

  std::vector<const Declaration*> declarations;
  for (auto& declaration : feature.declarations)
    if (declaration.kind != tk_pointer) declarations.push_back(&declaration);
  PutList(declarations, [this](const Declaration* declaration) {
    Put(TextOf(declaration->name));
    out.Put(declaration->kind);
    out.Put(declaration->element);
    out.Put(declaration->quality);
    Put(declaration->requiredType);
    out.Put(declaration->setting);
  });

  std::vector<const Slot*> slots;
  for (auto& slot : feature.slots)
    if (IsSaved(feature, slot)) slots.push_back(&slot);
  PutList(slots, [this](const Slot* slot) {
    Put(TextOf(slot->name));
    out.Put(slot->quality ? std::int8_t(*slot->quality) : std::int8_t(-1));
    out.Put(slot->written);
    Put(slot->value);
  });

  PutList(feature.properties, [this](auto& property) {
    Put(property.first);
    Put(property.second.AsVariant());
  });
}

void Writer::Put(const LinkPtr& link) {
  Feature* target = link->Get();
  auto where = Target::None;
  if (target && target->container->document == container.document) {
    where = Target::Feature;
  } else if (target && !target->container->document) {
    where = Target::StartUp;
  } else {
    // Taken anew: the other document may have moved since.
    if (target && target->container->document->undoable) link->name = ExternalName(*target);
    if (!link->name.empty()) where = Target::OtherDocument;
  }
  out.Put(where);
  out.Put(link->serial);
  out.Put(link->silent);
  out.Put(link->stampSeen);
  Put(TextOf(link->attribute));
  Put(link->name);
  if (where == Target::Feature) {
    out.Put(target->container->id);
    out.Put(target->number);
  }
  if (where == Target::StartUp) out.Put(StartUp(target));
}

std::string Writer::Write() {
  std::vector<const Feature*> members;
  for (auto& [number, feature] : container.features)
    if (!feature->IsNull()) members.push_back(feature);
  out.Record(FeatureTable, [&] {
    for (auto* feature : members) PutIdentity(*feature);
  });
  for (auto* feature : members) out.Record(FeatureValues, [&] { PutFeature(*feature); });

  ByteWriter whole;
  whole.Record(TextTable, [&] { whole.Append(texts.Take()); });
  whole.Record(StartUpTable, [&] { whole.Append(startUps.Take()); });
  whole.Append(out.Take());
  return whole.Take();
}

// --- Reading ---

struct Origin {  // where a start-up is found
  QORUnicodeString catalog;
  int container, number;
  QORUnicodeString type, name;
};

class Reader {
 public:
  Reader(Container& container, std::string_view bytes);
  bool Make(Feature::Role role);  // false when a start-up waits for another one
  void ReadValues();

 private:
  void Enter(Container&);
  Feature* FindFeature(int containerId, int number) const;
  Feature* FindStartUp(std::uint32_t position);  // null for 0, and when it does not exist yet
  void MakeFeature(Feature::Role role, int number, Feature* startUp, const std::vector<QORUnicodeString>& types);
  void ReadFeature(ByteReader&);

  template <class T>
  T Get(ByteReader& in) {
    T value;
    Get(in, value);
    return value;
  }

  template <class... Kinds>
  void Get(ByteReader& in, std::variant<Kinds...>& value) {
    using Variant = std::variant<Kinds...>;
    using Read = Variant (*)(Reader&, ByteReader&);
    static constexpr Read read[] = {[](Reader& self, ByteReader& in) { return Variant(self.Get<Kinds>(in)); }...};
    auto kind = in.Get<std::uint8_t>();
    if (kind >= sizeof...(Kinds)) throw Unreadable();
    value = read[kind](*this, in);
  }

  template <class Item>
  void Get(ByteReader& in, std::vector<Item>& list) {
    list.resize(in.GetCount());
    for (auto& item : list) Get(in, item);
  }

  template <Plain Number>
  void Get(ByteReader& in, Number& value) {
    value = in.Get<Number>();
  }

  void Get(ByteReader& in, QORUnicodeString& value);

  void Get(ByteReader& in, _SEQUENCE_octet& value) {
    auto bytes = in.GetText();
    value.assign(bytes.begin(), bytes.end());
  }

  void Get(ByteReader&, std::monostate&) {}

  void Get(ByteReader&, void*&) { throw Unreadable(); }  // addresses are never saved

  void Get(ByteReader& in, LinkPtr&);

  Container& container;
  std::vector<QORUnicodeString> texts;
  std::vector<Origin> origins;
  std::vector<Feature*> startUps;  // found so far, by position
  ByteReader table;
  std::vector<ByteReader> values;
  std::unordered_map<int, Container*> containers;
};

Reader::Reader(Container& container, std::string_view bytes) : container(container) {
  std::uint16_t tag;
  for (ByteReader rest(bytes), record; rest.Next(tag, record);) {
    if (tag == TextTable)
      while (!record.AtEnd()) {
        auto text = record.GetText();
        std::vector<char16_t> characters(text.size() / 2);
        text.copy(reinterpret_cast<char*>(characters.data()), 2 * characters.size());
        texts.push_back(QORUnicodeString(characters.data(), int(characters.size())));
      }
    if (tag == StartUpTable)
      while (!record.AtEnd()) {
        auto& origin = origins.emplace_back();
        Get(record, origin.catalog);
        Get(record, origin.container);
        Get(record, origin.number);
        Get(record, origin.type);
        Get(record, origin.name);
      }
    if (tag == FeatureTable) table = record;
    if (tag == FeatureValues) values.push_back(record);
  }
  startUps.resize(origins.size());
  Enter(container);
  if (container.document) Enter(*container.document->compound);
}

void Reader::Enter(Container& known) {
  containers[known.id] = &known;
  for (auto& member : known.containers) Enter(*member);
}

void Reader::Get(ByteReader& in, QORUnicodeString& value) {
  auto position = in.Get<std::uint32_t>();
  if (position >= texts.size()) throw Unreadable();
  value = texts[position];
}

Feature* Reader::FindFeature(int containerId, int number) const {
  auto home = containers.find(containerId);
  if (home == containers.end()) return nullptr;
  auto found = home->second->features.find(number);
  return found == home->second->features.end() ? nullptr : static_cast<Feature*>(found->second);
}

Feature* Reader::FindStartUp(std::uint32_t position) {
  if (!position) return nullptr;
  if (position > origins.size()) throw Unreadable();
  Feature*& found = startUps[position - 1];
  if (found) return found;
  const Origin& origin = origins[position - 1];
  if (origin.catalog.IsEmpty()) return found = FindFeature(origin.container, origin.number);
  if (Container* catalog = OpenCatalog(container, origin.catalog))
    for (Feature* startUp : catalog->startUps)
      if (startUp->name == origin.name && origin.type == startUp->type->name.c_str()) return found = startUp;
  throw Unreadable{"MissingStartUp", origin.type};
}

bool Reader::Make(Feature::Role role) {
  bool all = true;
  for (ByteReader rest = table; !rest.AtEnd();) {
    int number = rest.Get<int>();
    auto its = rest.Get<bool>() ? Feature::StartUp : Feature::Instance;
    auto origin = rest.Get<std::uint32_t>();
    auto types = Get<std::vector<QORUnicodeString>>(rest);
    if (its != role || container.features.contains(number)) continue;
    Feature* startUp = FindStartUp(origin);
    if (origin && !startUp)
      all = false;
    else
      MakeFeature(role, number, startUp, types);
  }
  return all;
}

void Reader::MakeFeature(Feature::Role role, int number, Feature* startUp, const std::vector<QORUnicodeString>& types) {
  bool isInstance = role == Feature::Instance;
  if (isInstance && !startUp && !types.empty()) {
    Feature* made = QOREarlySpecAttr::Make(types.front(), container, number);
    if (!made) throw Unreadable{"MissingStartUp", types.front()};
    Own(made);
    return;
  }
  if (isInstance != types.empty() || (isInstance && !startUp)) throw Unreadable();  // it would lack its attributes
  QORMetaClass* type = isInstance ? startUp->type : TypeOfNames(types, Feature::MetaObject());
  Own(new Feature(container, type, startUp, role, number));
}

void Reader::ReadValues() {
  for (ByteReader& record : values) ReadFeature(record);
}

// Whoever reads an attribute takes for granted that it holds what its type declares.
static bool Fits(const Declaration& declared, const Value& value) {
  auto* link = std::get_if<LinkPtr>(&value);
  if (std::holds_alternative<std::monostate>(value) || (link && (*link)->attribute != Itself)) return true;
  bool isList = declared.kind == tk_list;
  auto holds = [&]<class Single, class List>(Single*, List*) {
    return isList ? std::holds_alternative<List>(value) : std::holds_alternative<Single>(value);
  };
  switch (isList ? declared.element : declared.kind) {
    case tk_double:
      return holds((double*)nullptr, (Doubles*)nullptr);
    case tk_string:
      return holds((QORUnicodeString*)nullptr, (Texts*)nullptr);
    case tk_octet:
      return std::holds_alternative<_SEQUENCE_octet>(value);
    case tk_specobject:
    case tk_component:
    case tk_external:
      return holds((LinkPtr*)nullptr, (Links*)nullptr);
    default:
      return holds((int*)nullptr, (Integers*)nullptr);
  }
}

// No feature may hold one of its own fathers: whoever climbs from there would never arrive.
static void CheckFathers(const Feature& owner, Name slot, const Value& value) {
  auto* declared = owner.Declared(slot);
  if (!declared || !declared->HoldsComponents()) return;
  auto check = [&](const LinkPtr& link) {
    for (auto* father = &owner; father; father = father->father)
      if (father == link->target) throw Unreadable();
  };
  if (auto* single = std::get_if<LinkPtr>(&value)) check(*single);
  if (auto* list = std::get_if<Links>(&value)) std::for_each(list->begin(), list->end(), check);
}

static CORBAAny AsAny(const CORBAAny::Value& value) {
  return std::visit(
      []<class T>(const T& held) {
        if constexpr (std::is_same_v<T, std::monostate>)
          return CORBAAny();
        else
          return CORBAAny(held);
      },
      value);
}

void Reader::ReadFeature(ByteReader& in) {
  Feature* feature = FindFeature(container.id, in.Get<int>());
  if (!feature) throw Unreadable();
  auto name = Get<QORUnicodeString>(in), displayName = Get<QORUnicodeString>(in);
  feature->SetNames(name, in.Get<bool>(), displayName);
  bool clean = in.Get<bool>();
  int stamp = in.Get<int>();
  if (constexpr int Unreachable = 1 << 30; stamp > Unreachable) throw Unreadable();  // the next ones could not go on

  for (auto count = in.GetCount(); count--;) {
    Declaration declaration{};
    declaration.name = NameOf(Get<QORUnicodeString>(in));
    declaration.kind = in.Get<TCKind>();
    declaration.element = in.Get<TCKind>();
    declaration.quality = in.Get<QORAttrInOut>();
    Get(in, declaration.requiredType);
    Get(in, declaration.setting);
    feature->Declare(std::move(declaration));
  }
  for (auto count = in.GetCount(); count--;) {
    Name slot = NameOf(Get<QORUnicodeString>(in));
    auto quality = in.Get<std::int8_t>();
    bool written = in.Get<bool>();
    auto value = Get<Value>(in);
    if (quality >= 0) feature->SetQuality(slot, QORAttrInOut(quality));
    if (!written) continue;
    CheckFathers(*feature, slot, value);
    feature->Write(slot, std::move(value));
  }
  for (auto count = in.GetCount(); count--;) {
    auto property = Get<QORUnicodeString>(in);
    feature->SetProperty(property, AsAny(Get<CORBAAny::Value>(in)));
  }
  feature->clean = clean;
  feature->stamp = stamp;
  Session::Get().HasLoaded(stamp);
}

void Reader::Get(ByteReader& in, LinkPtr& link) {
  auto where = in.Get<Target>();
  auto serial = in.Get<std::uint64_t>();
  bool silent = in.Get<bool>();
  int stampSeen = in.Get<int>();
  Name attribute = NameOf(Get<QORUnicodeString>(in));
  auto name = Get<_SEQUENCE_octet>(in);
  Feature* target = nullptr;
  if (where == Target::Feature) {
    int home = in.Get<int>();
    target = FindFeature(home, in.Get<int>());
  }
  if (where == Target::StartUp) target = FindStartUp(in.Get<std::uint32_t>());
  if (!target && (where == Target::Feature || where == Target::StartUp)) throw Unreadable();

  link = std::make_unique<Link>(target, attribute);
  link->serial = serial;
  link->silent = silent;
  link->stampSeen = stampSeen;
  link->name = std::move(name);
  if (where == Target::OtherDocument && container.document) container.document->waiting = true;
  Session::Get().linkSerial = std::max(Session::Get().linkSerial, serial);
}
}  // namespace

std::vector<QORUnicodeString> NamesOfType(const QORMetaClass* type, const QORMetaClass* root) {
  std::vector<QORUnicodeString> names;
  for (; type && type != root; type = type->base) names.push_back(type->name);
  return names;
}

QORMetaClass* TypeOfNames(const std::vector<QORUnicodeString>& names, QORMetaClass* root) {
  QORMetaClass* type = root;
  for (auto name = names.rbegin(); name != names.rend(); ++name) {
    auto* above = type;
    type = LateType(*name, above);
    if (type->base != above) throw Unreadable();  // the name of something else
  }
  return type;
}

// When an attribute is taken back that began with its first element, its list stays, without any.
static bool IsEmptyList(const Value& value) {
  return std::visit(
      []<class T>(const T& held) {
        if constexpr (requires {
                        held.empty();
                        held.begin();
                      })
          return held.empty();
        else
          return false;
      },
      value);
}

bool HoldsDeclared(const Feature& feature) {
  return std::ranges::all_of(feature.slots, [&](const Slot& slot) {
    auto* declared = feature.Declared(slot.name);
    return !slot.written || slot.name < FirstAttribute ||
           (declared ? Fits(*declared, slot.value) : IsEmptyList(slot.value));
  });
}

std::string WriteFeatures(const Container& container) { return Writer(container).Write(); }

bool ReadStartUps(Container& container, std::string_view bytes) {
  return Reader(container, bytes).Make(Feature::StartUp);
}

void ReadInstances(Container& container, std::string_view bytes) { Reader(container, bytes).Make(Feature::Instance); }

void ReadValues(Container& container, std::string_view bytes) { Reader(container, bytes).ReadValues(); }
}  // namespace features
