#include "features/records/attributes.h"

#include <algorithm>
#include <set>

#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/links.h"
#include "features/documents/symbolic_links.h"
#include "features/records/catalogs.h"
#include "features/update/Update.h"

namespace features {
const Declaration& DeclarationOf(const Feature& feature, Name name) {
  static const Declaration none{Itself, TCKind(0), TCKind(0), sp_NEUTRAL, {}};
  auto* declared = feature.Declared(name);
  return declared ? *declared : none;
}

// --- Reading ---

template <class Item>
static const Item* ItemAt(const Value& value, int position) {
  if (auto* list = std::get_if<std::vector<Item>>(&value))
    return position >= 1 && position <= int(list->size()) ? &(*list)[position - 1] : nullptr;
  return position <= 1 ? std::get_if<Item>(&value) : nullptr;  // 1 is the only one, too
}

template <class T>
T Read(Feature& feature, Name name, int position) {
  const Value& value = Follow(feature, name).Read();
  if constexpr (std::is_same_v<T, Feature*>) {
    auto* link = ItemAt<LinkPtr>(value, position);
    return link ? (*link)->Get() : nullptr;
  } else if constexpr (std::is_same_v<T, _SEQUENCE_octet> || std::is_same_v<T, void*>) {
    auto* whole = std::get_if<T>(&value);
    return whole ? *whole : T();
  } else {
    auto* item = ItemAt<T>(value, position);
    return item ? *item : T();
  }
}

template int Read(Feature&, Name, int);
template double Read(Feature&, Name, int);
template QORUnicodeString Read(Feature&, Name, int);
template Feature* Read(Feature&, Name, int);
template _SEQUENCE_octet Read(Feature&, Name, int);
template void* Read(Feature&, Name, int);

static bool IsBroken(const LinkPtr& link) { return !link->Get() && !link->name.empty(); }

int Size(Feature& feature, Name name) {
  const Value& value = Follow(feature, name).Read();
  return std::visit(
      []<class T>(const T& held) {
        if constexpr (requires { held.size(); })
          return int(held.size());
        else if constexpr (std::is_same_v<T, LinkPtr>)
          return int(held->Get() || IsBroken(held));
        else
          return int(!std::is_same_v<T, std::monostate>);
      },
      value);
}

bool IsValued(Feature& feature, Name name) {
  auto* declared = feature.Declared(name);
  if (!declared || declared->kind == tk_list) return declared != nullptr;
  Attribute end = Follow(feature, name);
  auto* slot = end.owner ? end.owner->Own(end.name) : nullptr;
  if (!slot || !slot->written) return false;
  if (auto* link = std::get_if<LinkPtr>(&slot->value)) return (*link)->Get() || IsBroken(*link);
  return slot->value.index() != 0;
}

// --- Writing ---

// The kind of element that an attribute of this kind takes, as a place in Element.
static size_t ElementOf(TCKind kind) {
  switch (kind) {
    case tk_double:
      return 1;
    case tk_string:
      return 2;
    case tk_specobject:
    case tk_component:
    case tk_external:
      return 3;
    default:
      return 0;
  }
}

// A list that refers to another attribute shows the content of that one, and is not edited itself.
static bool IsOwnList(const Feature& feature, Name name) {
  return DeclarationOf(feature, name).kind == tk_list && !std::holds_alternative<LinkPtr>(feature.Read(name));
}

static bool IsAt(const Value& list, int position, const Element& element) {
  return std::visit(
      [&]<class T>(const T& given) {
        auto* held = ItemAt<T>(list, position);
        return held && *held == given;
      },
      element);
}

static Value AsValue(Element element) {
  return std::visit([](auto& held) { return Value(std::move(held)); }, element);
}

HRESULT Write(Feature& feature, Name name, Element element, int position) {
  auto* declared = feature.Declared(name);
  bool list = declared && declared->kind == tk_list;
  if (!declared || ElementOf(list ? declared->element : declared->kind) != element.index()) return E_FAIL;
  if (!list) {
    if (position > 1 || position < 0) return E_FAIL;
    feature.Write(name, AsValue(std::move(element)));
    return S_OK;
  }
  int size = Size(feature, name);
  if (position == 0) position = size + 1;
  if (!IsOwnList(feature, name) || position < 0 || position > size + 1) return E_FAIL;
  if (IsAt(feature.Read(name), position, element)) return S_OK;  // no change
  if (position <= size)
    feature.Replace(name, position, std::move(element));
  else
    feature.Insert(name, position, std::move(element));
  return S_OK;
}

HRESULT WriteOctets(Feature& feature, Name name, const _SEQUENCE_octet& value) {
  const Declaration& declared = DeclarationOf(feature, name);
  if (declared.kind != tk_octet && declared.element != tk_octet) return E_FAIL;
  feature.Write(name, value);
  return S_OK;
}

HRESULT WritePointer(Feature& feature, Name name, void* value) {
  if (DeclarationOf(feature, name).kind != tk_pointer) return E_FAIL;
  feature.Write(name, value);
  return S_OK;
}

// A feature has one father: whoever holds another one's component takes it over.
static bool TakeOver(Feature& owner, Feature& component) {
  for (auto* above = &owner; above; above = above->father)
    if (above == &component) return false;
  component.LeaveFather();
  return true;
}

// What a new link may lead to. Nothing: an empty place in a list of references. External links may lead to what is no
// feature and has only a name.
static HRESULT Prepare(Feature& feature, Name name, const QORBaseUnknown_var& target, LinkPtr& link) {
  auto* declared = feature.Declared(name);
  Feature* record = FeatureOf(target);
  if (!declared || !declared->HoldsLinks()) return E_FAIL;
  bool external = declared->HoldsExternals();
  if (target && !record) {
    QORISymbolicLink_var named = external ? QORISymbolicLink_var(target) : nullptr;
    if (!named || !IsNameOnly(named->GetName_B())) return E_FAIL;
    link = std::make_unique<Link>();
    link->name = named->GetName_B();
    return S_OK;
  }
  if (declared->HoldsComponents() && (!record || !TakeOver(feature, *record))) return E_FAIL;
  link = std::make_unique<Link>(record);
  if (record && external) link->name = ExternalName(*record);
  return S_OK;
}

HRESULT WriteLink(Feature& feature, Name name, const QORBaseUnknown_var& target, int position) {
  auto* declared = feature.Declared(name);
  bool list = declared && declared->kind == tk_list;
  if (declared && !list && !target) {
    Clear(feature, name);
    return S_OK;
  }
  Feature* record = FeatureOf(target);
  if (declared && record && Read<Feature*>(feature, name, position) == record && (!list || position > 0)) {
    auto* own = std::get_if<LinkPtr>(&feature.Read(name));
    if (!own || (*own)->attribute == Itself) return S_OK;
  }
  LinkPtr link;
  if (HRESULT failed = Prepare(feature, name, target, link)) return failed;
  if (list) position = std::min(position, Size(feature, name) + 1);  // it may have left this very list
  return Write(feature, name, std::move(link), position);
}

HRESULT InsertLink(Feature& feature, Name name, const QORBaseUnknown_var& target, int position) {
  if (!IsOwnList(feature, name) || position < 1 || position > Size(feature, name) + 1) return E_FAIL;
  LinkPtr link;
  if (HRESULT failed = Prepare(feature, name, target, link)) return failed;
  feature.Insert(name, std::min(position, Size(feature, name) + 1), std::move(link));
  return S_OK;
}

HRESULT Refer(Feature& feature, Name name, Feature& other, Name otherName) {
  if (!feature.Declared(name) || !other.Declared(otherName)) return E_FAIL;
  feature.Write(name, std::make_unique<Link>(&other, otherName));
  return S_OK;
}

Attribute Referred(const Feature& feature, Name name) {
  auto* link = std::get_if<LinkPtr>(&feature.Read(name));
  bool refers = link && (*link)->attribute != Itself && (*link)->Get();
  return refers ? Attribute{(*link)->target, (*link)->attribute} : Attribute{};
}

Feature* ReadExternal(Feature& feature, Name name, int position) {
  auto* link = ItemAt<LinkPtr>(Follow(feature, name).Read(), position);
  return link ? Resolve(**link) : nullptr;
}

_SEQUENCE_octet ExternalName(Feature& feature, Name name, int position) {
  auto* link = ItemAt<LinkPtr>(Follow(feature, name).Read(), position);
  return link ? (*link)->name : _SEQUENCE_octet();
}

void Clear(Feature& feature, Name name) {
  if (feature.Declared(name)) feature.Write(name, {});
}

// --- Who points here ---

QORListValQORISpecAttribute_var* Pointing(const Feature& feature, Name read, const char* interfaceName,
                                          const QORUnicodeString& name) {
  auto* found = new QORListValQORISpecAttribute_var;
  std::set<std::pair<Feature*, Name>> met;
  for (Link* link : std::vector(feature.pointing))
    if (link->attribute == read && link->slot >= FirstAttribute && !link->owner->IsNull() &&
        (read != Itself || link->owner != &feature) && (name.IsEmpty() || TextOf(link->slot) == name) &&
        met.emplace(link->owner, link->slot).second && qor::Take(link->owner->QueryInterface(interfaceName)))
      found->Append(Handle(*link->owner, link->slot));
  return found;
}
}  // namespace features

using features::Feature, features::FeatureOf, features::Name, features::Ref;

// --- Keys ---

class QORSpecAttrKey : public qor::Answers<qor::Object, QORISpecAttrKey> {
  QOR_CLASS(QORSpecAttrKey, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORSpecAttrKey(Feature& feature, Name name) : feature(&feature), name(name) {}

  int IsEqual(const QORBaseUnknown* other) const override {
    auto* key = other ? dynamic_cast<const QORSpecAttrKey*>(other->GetImpl()) : nullptr;
    return key && key->name == name;
  }

  QORUnicodeString GetName() const override { return features::TextOf(name); }

  int GetNameNumber() const override { return name; }

  TCKind GetType() const override { return features::DeclarationOf(*feature, name).kind; }

  TCKind GetElementType() const override { return features::DeclarationOf(*feature, name).element; }

  QORAttrInOut GetQuality() const override { return feature->Quality(name); }

 private:
  Ref<Feature> feature;  // that gave the key
  Name name;
};
QOR_REGISTER(QORSpecAttrKey, Implementation, "QORObjectSpecsModeler")
QOR_ANSWERS(QORSpecAttrKey, QORISpecAttrKey)

QORISpecAttrKey_var features::KeyOf(Feature& feature, Name name) {
  return qor::Take<QORISpecAttrKey>(new QORSpecAttrKey(feature, name));
}

void QORSpecGetCatalogKey(QORISpecAttrAccess*, const char* catalog, const char* attribute, QORISpecAttrKey** key) {
  *key = nullptr;
  auto* container = features::FindCatalog(QORUnicodeString(catalog) + ".feat");
  Name name = features::NameOf(attribute);
  if (!container) return;
  for (Feature* startUp : container->startUps)
    if (startUp->Declared(name)) {
      *key = new QORSpecAttrKey(*startUp, name);
      return;
    }
}

// --- Attributes as objects ---

class QORSpecAttribute : public qor::Answers<qor::Object, QORISpecAttribute, QORISpecEvents> {
  QOR_CLASS(QORSpecAttribute, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORSpecAttribute(Feature& owner, Name name) : owner(&owner), name(name) {}

  int IsNull() const override { return owner->IsNull() || !owner->Declared(name); }

  int IsEqual(const QORBaseUnknown* other) const override {
    auto* attribute = other ? dynamic_cast<const QORSpecAttribute*>(other->GetImpl()) : nullptr;
    return attribute && attribute->owner == owner && attribute->name == name;
  }

  QORUnicodeString GetName() const override { return features::TextOf(name); }

  QORISpecObject_var GetOwner() const override { return &*owner; }

  TCKind GetType() const override { return features::DeclarationOf(*owner, name).kind; }

  TCKind GetElementType() const override { return features::DeclarationOf(*owner, name).element; }

  QORAttrInOut GetQuality() const override { return owner->Quality(name); }

  void SetQuality(QORAttrInOut quality) override { owner->SetQuality(name, quality); }

  int TestValue() override { return features::IsValued(*owner, name); }

  void ClearValue() override { features::Clear(*owner, name); }

  int GetInteger(int position) override { return features::Read<int>(*owner, name, position); }

  double GetDouble(int position) override { return features::Read<double>(*owner, name, position); }

  int GetBoolean(int position) override { return GetInteger(position); }

  QORUnicodeString GetString(int position) override { return features::Read<QORUnicodeString>(*owner, name, position); }

  _SEQUENCE_octet GetOctets() override { return features::Read<_SEQUENCE_octet>(*owner, name, 0); }

  void* GetPointer() override { return features::Read<void*>(*owner, name, 0); }

  QORISpecObject_var GetSpecObject(int position) override { return features::Read<Feature*>(*owner, name, position); }

  HRESULT SetInteger(int value, int position) override { return features::Write(*owner, name, value, position); }

  HRESULT SetDouble(double value, int position) override { return features::Write(*owner, name, value, position); }

  HRESULT SetBoolean(int value, int position) override { return SetInteger(value != 0, position); }

  HRESULT SetString(const QORUnicodeString& value, int position) override {
    return features::Write(*owner, name, value, position);
  }

  HRESULT SetOctets(const _SEQUENCE_octet& value) override { return features::WriteOctets(*owner, name, value); }

  HRESULT SetPointer(void* value) override { return features::WritePointer(*owner, name, value); }

  HRESULT SetSpecObject(const QORBaseUnknown_var& value, int position) override {
    return features::WriteLink(*owner, name, value, position);
  }

  int Size() override { return features::Size(*owner, name); }

  void SetSetting(int value) override {
    for (features::Declaration own : std::vector(owner->declarations))
      if (own.name == name) {
        own.setting = value;
        owner->Declare(own);
      }
  }

  HRESULT Refer(const QORISpecAttribute_var& other) override {
    auto* end = other ? dynamic_cast<QORSpecAttribute*>(other->GetImpl()) : nullptr;
    return end ? features::Refer(*owner, name, *end->owner, end->name) : E_FAIL;
  }

  QORISpecAttribute_var GetReferred() override {
    auto [other, attribute] = features::Referred(*owner, name);
    return other ? features::Handle(*other, attribute) : nullptr;
  }

  QORListValQORISpecAttribute_var* InverseAttrLink(const char* interfaceName, const QORUnicodeString& filter) override {
    return features::Pointing(*owner, name, interfaceName, filter);
  }

  int IsUpToDate(QORIDomain_var domain) override {
    QORISpecObject_var computes = features::Follow(*owner, name).owner;
    return !computes || computes->IsUpToDate(domain);
  }

  int Update(QORIDomain_var domain) override {
    QORISpecObject_var computes = features::Follow(*owner, name).owner;
    return computes ? computes->Update(domain) : 0;
  }

  const char* GetDestructionEventName() override { return QORISpecEvents_var(&*owner)->GetDestructionEventName(); }

  const char* GetModificationEventName() override { return QORISpecEvents_var(&*owner)->GetModificationEventName(); }

  void TakeEventsOf(const QORISpecEvents_var& other) override { features::Silence(*owner, name, FeatureOf(other)); }

 private:
  Ref<Feature> owner;
  Name name;
};
QOR_REGISTER(QORSpecAttribute, Implementation, "QORObjectSpecsModeler")
QOR_ANSWERS(QORSpecAttribute, QORISpecAttribute)
QOR_ANSWERS(QORSpecAttribute, QORISpecEvents)

QORISpecAttribute_var features::Handle(Feature& owner, Name name) {
  return qor::Take<QORISpecAttribute>(new QORSpecAttribute(owner, name));
}

// --- Attributes by key ---

class QORSpecAttrAccess : public qor::Answers<qor::Object, QORISpecAttrAccess> {
  QOR_CLASS(QORSpecAttrAccess, QORBaseUnknown)

  QORISpecAttrKey_var GetKey(const QORUnicodeString& name) override {
    Name number = features::NameOf(name);
    return Record().Declared(number) ? features::KeyOf(Record(), number) : nullptr;
  }

  QORListValQORISpecAttrKey_var ListKeys() override {
    QORListValQORISpecAttrKey_var keys;
    for (Name name : Record().Attributes()) keys.Append(features::KeyOf(Record(), name));
    return keys;
  }

  int TestAttributeValue(const QORISpecAttrKey* key) override { return features::IsValued(Record(), Of(key)); }

  int GetInteger(const QORISpecAttrKey* key, int position) override { return Get<int>(key, position); }

  double GetDouble(const QORISpecAttrKey* key, int position) override { return Get<double>(key, position); }

  int GetBoolean(const QORISpecAttrKey* key, int position) override { return Get<int>(key, position); }

  QORUnicodeString GetString(const QORISpecAttrKey* key, int position) override {
    return Get<QORUnicodeString>(key, position);
  }

  _SEQUENCE_octet GetOctets(const QORISpecAttrKey* key) override { return Get<_SEQUENCE_octet>(key, 0); }

  void* GetPointer(const QORISpecAttrKey* key) override { return Get<void*>(key, 0); }

  QORISpecObject_var GetSpecObject(const QORISpecAttrKey* key, int position) override {
    return Get<Feature*>(key, position);
  }

  QORBaseUnknown_var GetExternal(const QORISpecAttrKey* key, int position) override {
    if (Feature* target = features::ReadExternal(Record(), Of(key), position)) return target;
    return features::Locate(GetExternalName(key, position));
  }

  _SEQUENCE_octet GetExternalName(const QORISpecAttrKey* key, int position) override {
    return features::ExternalName(Record(), Of(key), position);
  }

  HRESULT SetInteger(const QORISpecAttrKey* key, int value, int position) override { return Set(key, value, position); }

  HRESULT SetDouble(const QORISpecAttrKey* key, double value, int position) override {
    return Set(key, value, position);
  }

  HRESULT SetBoolean(const QORISpecAttrKey* key, int value, int position) override {
    return Set(key, value != 0 ? 1 : 0, position);
  }

  HRESULT SetString(const QORISpecAttrKey* key, const QORUnicodeString& value, int position) override {
    return Set(key, value, position);
  }

  HRESULT SetOctets(const QORISpecAttrKey* key, const _SEQUENCE_octet& value) override {
    return features::WriteOctets(Record(), Of(key), value);
  }

  HRESULT SetPointer(const QORISpecAttrKey* key, void* value) override {
    return features::WritePointer(Record(), Of(key), value);
  }

  HRESULT SetSpecObject(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position) override {
    return features::WriteLink(Record(), Of(key), value, position);
  }

  HRESULT SetExternal(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position) override {
    return features::WriteLink(Record(), Of(key), value, position);
  }

  void Unset(const QORISpecAttrKey* key) override { features::Clear(Record(), Of(key)); }

  int Size(const QORISpecAttrKey* key) override { return features::Size(Record(), Of(key)); }

  HRESULT Append(const QORISpecAttrKey* key, const QORBaseUnknown_var& value) override {
    return InsertAt(key, value, Size(key) + 1);
  }

  HRESULT InsertAt(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position) override {
    return features::InsertLink(Record(), Of(key), value, position);
  }

  int Locate(const QORISpecAttrKey* key, const QORBaseUnknown_var& value) override {
    auto at = features::Follow(Record(), Of(key));
    return at.owner ? at.owner->Place(at.name, FeatureOf(value)) : 0;
  }

  HRESULT RemoveValue(const QORISpecAttrKey* key, const QORBaseUnknown_var& value) override {
    return RemovePosition(key, Locate(key, value));
  }

  HRESULT RemovePosition(const QORISpecAttrKey* key, int position) override {
    if (!features::IsOwnList(Record(), Of(key)) || position < 1 || position > Size(key)) return E_FAIL;
    Record().Erase(Of(key), position);
    return S_OK;
  }

  HRESULT MoveToPosition(const QORISpecAttrKey* key, const QORBaseUnknown_var& value, int position) override {
    int from = Locate(key, value);
    if (!features::IsOwnList(Record(), Of(key)) || !from || position < 1 || position > Size(key)) return E_FAIL;
    Record().Move(Of(key), from, position);
    return S_OK;
  }

  HRESULT Refer(const QORISpecAttrKey* key, const QORISpecAttrKey* otherKey, const QORBaseUnknown_var& other) override {
    Feature* target = FeatureOf(other);
    return target ? features::Refer(Record(), Of(key), *target, Of(otherKey)) : E_FAIL;
  }

  QORISpecAttrKey_var GetReferred(const QORISpecAttrKey* key, QORISpecObject_var& owner) override {
    auto [other, name] = features::Referred(Record(), Of(key));
    owner = other;
    return other ? features::KeyOf(*other, name) : nullptr;
  }

  QORISpecAttrKey_var GetFinal(const QORISpecAttrKey* key, QORISpecObject_var& owner) override {
    auto [last, name] = features::Follow(Record(), Of(key));
    owner = last;
    return last ? features::KeyOf(*last, name) : nullptr;
  }

  QORAttrInOut GetQuality(const QORISpecAttrKey* key) override { return Record().Quality(Of(key)); }

  void SetQuality(const QORISpecAttrKey* key, QORAttrInOut quality) override {
    if (Record().Declared(Of(key))) Record().SetQuality(Of(key), quality);
  }

  QORListValQORBaseUnknown_var* ListValues(const QORISpecAttrKey* key, const char* interfaceName) override {
    auto* found = new QORListValQORBaseUnknown_var;
    for (int i = 1, size = Size(key); i <= size; ++i) Add(Get<Feature*>(key, i), interfaceName, *found);
    return found;
  }

  QORListValQORBaseUnknown_var* ListPointingFeatures(const char* interfaceName) override {
    auto* found = new QORListValQORBaseUnknown_var;
    for (features::Link* link : std::vector(Record().pointing))
      if (link->attribute == features::Itself && link->slot >= features::FirstAttribute && !link->owner->IsNull())
        Add(link->owner, interfaceName, *found);
    return found;
  }

 private:
  Feature& Record() const { return *static_cast<Feature*>(GetImpl()); }

  static Name Of(const QORISpecAttrKey* key) { return key ? key->GetNameNumber() : features::Itself; }

  template <class T>
  T Get(const QORISpecAttrKey* key, int position) {
    return features::Read<T>(Record(), Of(key), position);
  }

  HRESULT Set(const QORISpecAttrKey* key, features::Element value, int position) {
    return features::Write(Record(), Of(key), std::move(value), position);
  }

  static void Add(Feature* feature, const char* interfaceName, QORListValQORBaseUnknown_var& found) {
    if (auto answer = qor::Take(feature ? feature->QueryInterface(interfaceName) : nullptr)) found.Append(answer);
  }
};
QOR_REGISTER(QORSpecAttrAccess, CodeExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORSpecAttrAccess, QORISpecAttrAccess)
