#include "features/records/Feature.h"

#include <algorithm>
#include <unordered_map>

#include "features/documents/links.h"
#include "features/documents/symbolic_links.h"
#include "features/journal/Journal.h"
#include "features/records/Container.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "features/update/Basis.h"
#include "features/update/Spread.h"

namespace features {
// --- Links ---

Link::Link(Feature* target, Name attribute) : target(target), attribute(attribute), kept(target) {}

Link::Link(const Link& other) : Link(other.target, other.attribute) {
  name = other.name;
  silent = other.silent;
  stampSeen = other.stampSeen;
}

Link::~Link() {
  Leave();
  if (IsNameOnly(name)) LinksToFiles().erase(this);
}

Feature* Link::Get() const { return target && !target->IsNull() ? target : nullptr; }

static auto PlaceOf(std::vector<Link*>& pointing, std::uint64_t serial) {
  return std::lower_bound(pointing.begin(), pointing.end(), serial,
                          [](const Link* link, std::uint64_t serial) { return link->serial < serial; });
}

void Link::Leave() {
  if (!owner) return;
  if (target) {
    kept = target;
    // Its document may be closed before the link is taken back.
    if (Get() && owner->container->document != target->container->document) name = ExternalName(*target);
    target->pointing.erase(std::find(PlaceOf(target->pointing, serial), target->pointing.end(), this));
    if (component) target->FindFather();
  }
  owner = nullptr;
}

void Feature::Stand(LinkPtr& link, Name slot) {
  if (!link) link = std::make_unique<Link>();  // an empty place
  link->owner = this;
  link->slot = slot;
  if (!link->serial) link->serial = ++Session::Get().linkSerial;
  if (IsNameOnly(link->name)) LinksToFiles()[link.get()] = container->document;
  if (!link->target) return;
  auto* declared = Declared(slot);
  bool external = declared && declared->HoldsExternals();
  if (link->Get() && (!external || link->target->container->document == container->document))
    link->name.clear();  // of a former target, or for the time that it waited
  link->holds = link->attribute == Itself && declared && declared->HoldsComponents();
  auto& pointing = link->target->pointing;
  pointing.insert(PlaceOf(pointing, link->serial), link.get());
  if (link->holds) link->target->FindFather();
  link->kept = nullptr;
}

// A feature has one father: whoever took it in last. Its former places only point to it, and get it back when steps are
// turned in another order than they were made in. Nobody is his own ancestor, which could happen when changes return to
// a model that went on without the journal.
void Feature::FindFather() {
  auto isBelow = [this](const Feature* above) {
    while (above && above != this) above = above->father;
    return above == this;
  };
  father = nullptr;
  auto last = std::find_if(pointing.rbegin(), pointing.rend(),
                           [&](const Link* link) { return link->holds && !isBelow(link->owner); });
  if (last != pointing.rend()) father = (*last)->owner;
  for (Link* link : pointing) link->component = link->holds && link->owner == father;
}

template <class Visit>
static void ForEachLink(Value& value, Visit&& visit) {
  if (auto* single = std::get_if<LinkPtr>(&value)) visit(*single);
  if (auto* list = std::get_if<Links>(&value))
    for (LinkPtr& link : *list) visit(link);
}

// --- Types ---

// The declarations of a start-up and those above it, in order. A name declared again keeps its place.
struct Layout {
  std::vector<Declaration> list;
  std::unordered_map<Name, size_t> places;
  int version;

  void Add(const Declaration& declaration) {
    auto [at, fresh] = places.emplace(declaration.name, list.size());
    if (fresh)
      list.push_back(declaration);
    else
      list[at->second] = declaration;
  }
};

static int layoutVersion = 0;  // moves when any start-up declares something

QORMetaClass* Feature::MetaObject() {
  static auto* root = fct_RetrieveMetaObject("QORSpecObject", Implementation, QORBaseUnknown::MetaObject(), {},
                                             "QORObjectSpecsModeler");
  return root;
}

Feature::Feature(Container& container, QORMetaClass* type, Feature* startUp, Role role, int number)
    : container(&container),
      type(type),
      startUp(startUp),
      role(role),
      number(number ? number : container.NextNumber()),
      changed(Session::Get().changes + 1) {
  container.Enter(*this);
  RecordLife(-1);
  Journal::Get().Tell(*this, Journal::Made);
}

Feature::~Feature() {
  for (Link* link : pointing) link->target = nullptr;
}

int Feature::IsNull() const {
  for (auto* f = this; f; f = f->father)
    if (f->dead) return 1;
  return 0;
}

const Layout& Feature::Types() const {
  static const Layout none{};
  if (role == Instance) return startUp ? startUp->Types() : none;
  if (!layout || layout->version != layoutVersion) {
    layout = std::make_unique<Layout>(startUp ? startUp->Types() : none);
    layout->version = layoutVersion;
    for (const Declaration& own : declarations) layout->Add(own);
  }
  return *layout;
}

const Declaration* Feature::Declared(Name name) const {
  if (role == Instance)
    for (const Declaration& own : declarations)
      if (own.name == name) return &own;
  const Layout& types = Types();
  auto at = types.places.find(name);
  return at == types.places.end() ? nullptr : &types.list[at->second];
}

std::vector<Name> Feature::Attributes() const {
  std::vector<Name> names;
  for (const Declaration& inherited : Types().list) names.push_back(inherited.name);
  if (role == Instance)
    for (const Declaration& own : declarations)
      if (!Types().places.count(own.name)) names.push_back(own.name);  // else the start-up learned of it later
  return names;
}

size_t Feature::Rank(Name name) const {
  const Layout& types = Types();
  if (auto at = types.places.find(name); at != types.places.end()) return at->second;
  auto own = std::find_if(declarations.begin(), declarations.end(), [&](auto& d) { return d.name == name; });
  return types.list.size() + (own - declarations.begin()) + (own == declarations.end() ? name : 0);
}

// --- Values ---

const Slot* Feature::Own(Name name) const {
  for (const Slot& slot : slots)
    if (slot.name == name) return &slot;
  return nullptr;
}

Slot& Feature::Get(Name name) {
  if (auto* slot = Own(name)) return const_cast<Slot&>(*slot);
  return slots.emplace_back(Slot{name, {}, false, {}, changed});
}

// Numbers and texts are inherited; what a start-up itself holds or points to stays with it, and addresses as well.
static bool IsInherited(const Value& value) {
  return !std::holds_alternative<LinkPtr>(value) && !std::holds_alternative<Links>(value) &&
         !std::holds_alternative<void*>(value);
}

const Value& Feature::Read(Name name) const {
  static const Value none;
  for (auto* f = this; f; f = f->startUp)
    if (auto* slot = f->Own(name); slot && slot->written)
      return f == this || IsInherited(slot->value) ? slot->value : none;
  return none;
}

QORAttrInOut Feature::Quality(Name name) const {
  if (auto* slot = Own(name); slot && slot->quality) return *slot->quality;
  if (name < FirstAttribute) return name == Reference ? sp_NEUTRAL : sp_IN;
  auto* declared = Declared(name);
  return declared ? declared->quality : sp_NEUTRAL;
}

int Feature::Place(Name name, const Feature* element) const {
  auto* list = std::get_if<Links>(&Read(name));
  if (!list || !element) return 0;
  // The element knows who points to it, so that the list itself need not be followed.
  auto first = list->end();
  for (Link* link : element->pointing)
    if (link->owner == this && link->slot == name && link->attribute == Itself)
      first = std::min(first, std::find_if(list->begin(), first, [&](const LinkPtr& l) { return l.get() == link; }));
  return first == list->end() ? 0 : int(first - list->begin()) + 1;
}

static bool SameLink(const LinkPtr& a, const LinkPtr& b) {
  return a && b ? a->target == b->target && a->attribute == b->attribute && a->name == b->name : a == b;
}

static bool SameValue(const Value& a, const Value& b) {
  if (a.index() != b.index()) return false;
  return std::visit(
      [&]<class T>(const T& held) {
        auto& other = std::get<T>(b);
        if constexpr (std::is_same_v<T, LinkPtr>)
          return SameLink(held, other);
        else if constexpr (std::is_same_v<T, Links>)
          return std::equal(held.begin(), held.end(), other.begin(), other.end(), SameLink);
        else
          return held == other;
      },
      a);
}

// What is read or asked may settle something by that occasion: that is nothing to save.
void Feature::ChangeDocument() {
  Document* document = container->document;
  if (document && !Session::Get().quiet && !Journal::Get().IsPaused()) document->SetChanged();
}

// Makes a change and tells the journal how to turn it: every call turns it back or forward again.
template <class Turn>
void Feature::Do(Turn turn, ChangeKind kind) {
  turn(*this);
  Journal::Get().Record(*this, std::move(turn), kind);
  if (kind == ChangeKind::Mark) return;
  Journal::Get().Tell(*this, Journal::Changed);
  ChangeDocument();
}

static std::uint64_t NextVersion() { return ++Session::Get().versions; }

void Feature::Version::Turn(std::uint64_t& now) {
  std::uint64_t next = other && now == left ? *other : NextVersion();
  other = std::exchange(now, next);
  left = next;
}

// Swaps what the attribute holds with what is given.
void Feature::Exchange(Name name, bool& written, Value& value, std::uint64_t& version) {
  Slot& slot = Get(name);
  ForEachLink(slot.value, [](LinkPtr& link) { link->Leave(); });
  std::swap(slot.value, value);
  std::swap(slot.written, written);
  if (!Session::Get().quiet) std::swap(slot.version, version);
  ForEachLink(slot.value, [&](LinkPtr& link) { Stand(link, name); });
  OnStored(name);
  Changed(*this, name);
}

void Feature::Put(Name name, bool written, Value value) {
  auto inMemory = [](const Value& v) { return std::holds_alternative<void*>(v); };
  std::uint64_t version = NextVersion();
  DeclareAgain(name);
  if (inMemory(value) || inMemory(Read(name)))
    Exchange(name, written, value, version);  // never saved
  else
    Do([=, value = std::move(value)](Feature& f) mutable { f.Exchange(name, written, value, version); });
  Rewritten(*this, name);
}

void Feature::Write(Name name, Value value) {
  auto* own = Own(name);
  bool written = own && own->written;
  if (written ? !SameValue(own->value, value) : value.index() != 0 || Read(name).index() != 0)
    Put(name, true, std::move(value));
}

void Feature::Reset(Name name) {
  if (auto* own = Own(name); own && own->written) Put(name, false, {});
}

// --- Lists ---

template <class T>
inline constexpr bool isList = false;
template <class T>
inline constexpr bool isList<std::vector<T>> = true;

static Value EmptyList(TCKind element) {
  switch (element) {
    case tk_double:
      return Doubles();
    case tk_string:
      return Texts();
    case tk_integer:
    case tk_boolean:
      return Integers();
    default:
      return Links();
  }
}

// The place of an element that was once at that position: by its serial if it is a link, since lists also change
// without the journal, and by steps that are turned back in another order. The end of the list when it is gone.
template <class Item>
static size_t Find(const std::vector<Item>& list, int position, std::uint64_t serial) {
  size_t at = position - 1;
  if constexpr (std::is_same_v<Item, LinkPtr>) {
    if (at < list.size() && list[at]->serial == serial) return at;
    return std::find_if(list.begin(), list.end(), [&](const LinkPtr& l) { return l->serial == serial; }) - list.begin();
  }
  return std::min(at, list.size());
}

// Takes the element out, and remembers where it stood.
template <class Item>
Item Feature::TakeOut(std::vector<Item>& list, size_t at, Spot& spot) {
  spot.position = int(at) + 1;
  if constexpr (std::is_same_v<Item, LinkPtr>) spot.behind = at ? list[at - 1]->serial : 0;
  Item item = std::move(list[at]);
  list.erase(list.begin() + at);
  return item;
}

template <class Item>
int Feature::PutIn(std::vector<Item>& list, const Spot& spot, Item item) {
  size_t before = spot.behind ? Find(list, spot.position - 1, spot.behind) : list.size();
  size_t at = before < list.size() ? before + 1 : std::min<size_t>(spot.position - 1, list.size());
  list.insert(list.begin() + at, std::move(item));
  return int(at) + 1;
}

// The link that the edit is to take out is not in the list.
void Feature::MissOut(Edit& edit) {
  Missing& miss = missing[edit.serial];
  ++miss.times;
  if (miss.held) edit.element.emplace(std::move(miss.held));
}

// Leaves the edit with the link that has to stand in the list now, if any.
void Feature::MissIn(Edit& edit) {
  auto at = missing.find(edit.serial);
  if (at == missing.end()) return;
  Missing& miss = at->second;
  if (miss.held) {
    edit.element.emplace(std::move(miss.held));
  } else {
    --miss.times;
    if (edit.element) miss.held = std::move(std::get<LinkPtr>(*edit.element));
    edit.element.reset();
  }
  if (!miss.times && !miss.held) missing.erase(at);
}

// Takes the element out of the list, and puts it back the next time; or the other way round.
void Feature::TurnEdit(Name name, Edit& edit) {
  std::visit(
      [&]<class T>(T& list) {
        if constexpr (isList<T>) {
          using Item = typename T::value_type;
          constexpr bool links = std::is_same_v<Item, LinkPtr>;
          if (std::exchange(edit.takesOut, !edit.takesOut)) {
            size_t at = Find(list, edit.spot.position, edit.serial);
            if constexpr (links) {
              if (at == list.size()) return MissOut(edit);
              list[at]->Leave();
            }
            if (at == list.size()) return;
            edit.element.emplace(TakeOut(list, at, edit.spot));
            return;
          }
          if constexpr (links) MissIn(edit);
          if (auto* item = edit.element ? std::get_if<Item>(&*edit.element) : nullptr) {
            if constexpr (links) Stand(*item, name);
            if constexpr (links) edit.serial = (*item)->serial;
            edit.spot.position = PutIn(list, edit.spot, std::move(*item));
            edit.element.reset();
          }
        }
      },
      Get(name).value);
  if (!Session::Get().quiet) edit.version.Turn(Get(name).version);
  OnStored(name);
  Changed(*this, name);
}

// Moves an element from one place to another, and exchanges the two for the way back.
void Feature::TurnMove(Name name, std::uint64_t serial, int& from, Spot& to, Version& version) {
  std::visit(
      [&]<class T>(T& list) {
        if constexpr (isList<T>) {
          size_t at = Find(list, from, serial);
          if (at == list.size()) return;
          Spot back;
          auto item = TakeOut(list, at, back);
          from = PutIn(list, to, std::move(item));
          to = back;
        }
      },
      Get(name).value);
  version.Turn(Get(name).version);
  OnStored(name);
  Changed(*this, name);
}

static std::uint64_t SerialAt(const Value& value, int position) {
  auto* links = std::get_if<Links>(&value);
  return links ? (*links)[position - 1]->serial : 0;
}

// The first edit of a list starts from the default.
void Feature::StartList(Name name) {
  DeclareAgain(name);
  Slot& slot = Get(name);
  if (slot.value.index() != 0) return;
  const Declaration* declared = Declared(name);
  const Value& shown = Read(name);
  Value list = EmptyList(declared ? declared->element : tk_specobject);
  std::visit(
      [&]<class T>(T& fresh) {
        if constexpr (isList<T> && !std::is_same_v<T, Links>)
          if (auto* inherited = std::get_if<T>(&shown)) fresh = *inherited;
      },
      list);
  slot.value = std::move(list);
  slot.written = true;
}

// Links find their place by their serials. Of numbers and texts only the position is known, which holds in the order in
// which they were changed.
static ChangeKind KindOfEdit(const Slot& slot) {
  return std::holds_alternative<Links>(slot.value) ? ChangeKind::Part : ChangeKind::Exchange;
}

void Feature::Insert(Name name, int position, Element element) {
  StartList(name);
  Do([name, edit = Edit{{position}, 0, std::move(element)}](Feature& f) mutable { f.TurnEdit(name, edit); },
     KindOfEdit(Get(name)));
  Rewritten(*this, name);
}

void Feature::Replace(Name name, int position, Element element) {
  StartList(name);
  Do(
      [name, out = Edit{{position}, SerialAt(Get(name).value, position), {}},
       in = Edit{{position}, 0, std::move(element)}](Feature& f) mutable {
        f.TurnEdit(name, out);
        in.spot = out.spot;
        f.TurnEdit(name, in);
        std::swap(out, in);
      },
      KindOfEdit(Get(name)));
  Rewritten(*this, name);
}

void Feature::Erase(Name name, int position) {
  StartList(name);
  Do([name,
      edit = Edit{{position}, SerialAt(Get(name).value, position), {}}](Feature& f) mutable { f.TurnEdit(name, edit); },
     KindOfEdit(Get(name)));
  Rewritten(*this, name);
}

void Feature::Move(Name name, int from, int to) {
  if (from == to) return;
  Do([=, serial = SerialAt(Get(name).value, from), to = Spot{to},
      version = Version()](Feature& f) mutable { f.TurnMove(name, serial, from, to, version); },
     KindOfEdit(Get(name)));
  Rewritten(*this, name);
}

void Feature::LeaveFather() {
  if (!father) return;
  auto held = std::find_if(pointing.begin(), pointing.end(), [](const Link* link) { return link->component; });
  Feature& from = *father;
  Name slot = (*held)->slot;
  int position = from.Place(slot, this);
  if (!position)
    from.Write(slot, {});
  else if (from.KeepsPlaces())
    from.Replace(slot, position, std::make_unique<Link>());
  else
    from.Erase(slot, position);
}

Feature* Feature::MakeLike(Container& destination, Feature* other) const {
  return new Feature(destination, type, other);
}

// --- Declarations, names, properties, state ---

void Feature::TurnDeclaration(Name name, size_t& place, std::optional<Declaration>& other) {
  KeepBasis keep(*this);
  auto own = std::find_if(declarations.begin(), declarations.end(), [&](auto& d) { return d.name == name; });
  std::optional<Declaration> old;
  if (own != declarations.end()) {
    old = *own;
    place = own - declarations.begin();
    declarations.erase(own);
  }
  if (other && other->kind != tk_pointer)  // attributes that live in memory are never brought back
    declarations.insert(declarations.begin() + std::min(place, declarations.size()), *other);
  other = old;
  if (role == StartUp) ++layoutVersion;
  Changed(*this, name);
}

void Feature::Declare(Declaration declaration) {
  Name name = declaration.name;
  if (declaration.kind == tk_pointer) {
    declarations.push_back(declaration);
    Journal::Get().Record(*this, [name](Feature& f) { f.Undeclare(name); });
    return;
  }
  declaration.step = Journal::Get().Records(*this) ? Journal::Get().Current() : 0;
  Do([name, place = declarations.size(), other = std::optional(std::move(declaration))](Feature& f) mutable {
    f.TurnDeclaration(name, place, other);
  });
}

// Steps are turned in any order. Each that gives a value to an attribute declares it as well, so that it is there as
// long as one of them stays done. Nobody could open a document with a value that nothing declares.
void Feature::DeclareAgain(Name name) {
  Journal& journal = Journal::Get();
  auto own = std::ranges::find(declarations, name, &Declaration::name);
  if (own == declarations.end() || !own->step || own->step == journal.Current() || !journal.Records(*this)) return;
  journal.Record(*this, [name, place = size_t(0), other = std::optional(*own)](Feature& f) mutable {
    f.TurnDeclaration(name, place, other);
  });
  own->step = journal.Current();
}

void Feature::Undeclare(Name name) {
  auto own = std::find_if(declarations.begin(), declarations.end(), [&](auto& d) { return d.name == name; });
  if (own == declarations.end()) return;
  auto turn = [name, place = size_t(0), other = std::optional<Declaration>()](Feature& f) mutable {
    f.TurnDeclaration(name, place, other);
  };
  if (own->kind != tk_pointer) return Do(turn);
  turn(*this);
  std::erase_if(slots, [&](const Slot& slot) { return slot.name == name; });
}

static bool IsFilled(const Value& value) {
  auto* list = std::get_if<Links>(&value);
  return list ? !list->empty() : value.index() != 0;
}

void Feature::SetQuality(Name name, QORAttrInOut quality) {
  if (Quality(name) == quality) return;
  Do([name, other = std::optional(quality)](Feature& f) mutable {
    KeepBasis keep(f);
    std::swap(f.Get(name).quality, other);
    Changed(f, name);
  });
  if (quality == sp_IN && IsFilled(Read(name))) MakeStale(*this);
}

void Feature::SetNames(const QORUnicodeString& newName, bool newAutomatic, const QORUnicodeString& newDisplayName) {
  if (name == newName && automatic == newAutomatic && displayName == newDisplayName) return;
  Do([n = newName, a = newAutomatic, d = newDisplayName](Feature& f) mutable {
    if (!f.dead) f.container->CountName(f, -1);
    std::swap(f.name, n);
    std::swap(f.automatic, a);
    std::swap(f.displayName, d);
    if (!f.dead) f.container->CountName(f, 1);
    Changed(f);
  });
}

void Feature::SetProperty(const QORUnicodeString& property, std::optional<CORBAAny> value) {
  auto at = properties.find(property);
  if (at == properties.end() ? !value : value == at->second) return;
  Do([property, other = std::move(value)](Feature& f) mutable {
    auto old = f.properties.extract(property);
    if (other) f.properties[property] = *other;
    other = old ? std::optional(old.mapped()) : std::nullopt;
    Changed(f);
  });
}

void Feature::SetClean(bool now) {
  if (std::exchange(clean, now) != now) Changed(*this);
}

// If it was built again since, its results may be those of several builds. They are new to whoever reads them, and have
// to be built once more.
void Feature::TurnBuilt(Built& left, Built& other) {
  bool isBuiltSince = stamp != left.stamp;
  if (isBuiltSince && left.stamp == other.stamp) return std::swap(left, other);
  const Built now{stamp, basis};
  stamp = isBuiltSince ? Session::Get().NextStamp() : other.stamp;
  basis = isBuiltSince ? 0 : other.basis;
  left = {stamp, basis};
  other = now;
  Changed(*this);
}

void Feature::SetBuilt(int newStamp, std::uint64_t newBasis) {
  if (stamp == newStamp && basis == newBasis) return;
  bool isBuilt = stamp != newStamp;
  Do([left = Built{stamp, basis}, other = Built{newStamp, newBasis}](Feature& f) mutable { f.TurnBuilt(left, other); },
     isBuilt ? ChangeKind::Exchange : ChangeKind::Mark);
}

// Whoever follows undo looks at the features that it touches.
void Feature::TakeResult() {
  Do([](Feature&) {});
}

void Feature::Demand() {
  Do([version = Version()](Feature& f) mutable { version.Turn(f.demand); }, ChangeKind::Mark);
}

// The link may have been made anew since, to the same feature.
void Feature::SetSeen(Link& link, int seen) {
  if (link.stampSeen == seen) return;
  int before = std::exchange(link.stampSeen, seen);
  Journal::Get().Record(
      *this,
      [slot = link.slot, target = Ref<Feature>(link.target), other = before](Feature& f) mutable {
        auto is = [&](const Link* one) { return one->owner == &f && one->slot == slot; };
        auto at = std::ranges::find_if(target->pointing, is);
        if (at != target->pointing.end()) std::swap((*at)->stampSeen, other);
      },
      ChangeKind::Mark);
}

// --- Life ---

const char* DestructionEvent() { return "QORSpecObjectDestruction"; }

void Feature::TurnLife(int by) {
  deaths += by;
  if (dead == (deaths > 0)) return;
  dead = !dead;
  if (dead) {
    container->Leave(*this);
    std::vector<Name> inMemory;
    for (const Declaration& own : declarations)
      if (own.kind == tk_pointer && !Journal::Get().IsPassing()) inMemory.push_back(own.name);
    for (Name name : inMemory) Undeclare(name);  // what they point to may be gone when the feature comes back
  } else {
    container->Enter(*this);
    known = true;  // its readers answered without it
  }
  Changed(*this);
}

void Feature::RecordLife(int by) {
  Journal::Get().Record(*this, [by](Feature& f) mutable {
    by = -by;
    if (!f.dead && by > 0 && !Journal::Get().IsPassing()) Publish(f, DestructionEvent());
    f.TurnLife(by);
  });
  ChangeDocument();
}

void Feature::Die() {
  Ref<Feature> self(this);  // its container may be the last to hold it
  RecordLife(1);
  TurnLife(1);
}

void Feature::Return() {
  RecordLife(-1);
  TurnLife(-1);
}

void Feature::ExchangeNumbers(Feature& other) {
  const Ref<Feature> both[] = {this, &other};  // the container may be the last to hold them
  for (auto& one : both)
    if (!one->dead) container->Leave(*one);
  std::swap(number, other.number);
  for (auto& one : both)
    if (!one->dead) container->Enter(*one);
  for (auto& one : both) Changed(*one);
}

void Feature::TakePlaceOf(Feature& gone) {
  ExchangeNumbers(gone);
  Journal::Get().Record(*this, [other = Ref<Feature>(&gone)](Feature& f) { f.ExchangeNumbers(*other); });
  SetNames(gone.name, gone.automatic, gone.displayName);
  ChangeDocument();
}
}  // namespace features
