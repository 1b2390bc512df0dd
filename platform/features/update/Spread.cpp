#include "features/update/Spread.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <set>

#include "features/QORSpecRoot.h"
#include "features/journal/Journal.h"
#include "features/records/Container.h"
#include "features/records/Document.h"
#include "features/records/Session.h"
#include "system/events.h"

namespace features {
static std::vector<Feature*> Held(const Value& value) {
  std::vector<Feature*> held;
  auto add = [&](const LinkPtr& link) {
    Feature* target = link->attribute == Itself ? link->Get() : nullptr;
    if (target) held.push_back(target);
  };
  if (auto* single = std::get_if<LinkPtr>(&value)) add(*single);
  if (auto* list = std::get_if<Links>(&value)) std::for_each(list->begin(), list->end(), add);
  return held;
}

// A component that one of its father's outputs holds, and none of the inputs.
static bool IsResult(const Feature& feature) {
  bool out = false;
  for (const Link* link : feature.pointing)
    if (link->owner == feature.father && link->attribute == Itself) {
      QORAttrInOut quality = feature.father->Quality(link->slot);
      if (quality == sp_IN) return false;
      out |= quality == sp_OUT;
    }
  return out;
}

Feature* Producer(Feature& feature) {
  Feature* producer = &feature;
  while (producer->father && IsResult(*producer)) producer = producer->father;
  return producer;
}

std::vector<Feature*> Results(const Feature& feature) {
  std::vector<Feature*> results;
  for (const Slot& slot : feature.slots)
    if (feature.Quality(slot.name) == sp_OUT)
      for (Feature* held : Held(slot.value))
        if (held->father == &feature && IsResult(*held)) results.push_back(held);
  return results;
}

std::uint32_t NextWalk() {
  static std::uint32_t last = 0;
  return ++last;
}

constexpr Name anything = -1;  // the feature itself, and all of its attributes

// Follows the inputs backwards: from a feature or an attribute to whoever reads it. An input attribute leads to its
// owner; one of any quality leads to the attributes that refer to it. "reach" is told every owner and says whether to
// go on.
template <class Reach>
class Outward {
 public:
  explicit Outward(Reach reach) : reach(std::move(reach)) {}

  void From(Feature& feature, Name name) {
    pending.emplace_back(&feature, name);
    while (!pending.empty()) {
      auto [next, read] = pending.back();
      pending.pop_back();
      Readers(*next, read);
    }
  }

 private:
  void Readers(Feature& feature, Name read) {
    for (Link* link : feature.pointing)
      if (link->walk != number &&
          (link->attribute == read || read == anything || (read == Itself && StandsFor(feature, link->attribute)))) {
        link->walk = number;
        Feature& owner = *link->owner;
        if (owner.dead) continue;
        bool isInput = owner.Quality(link->slot) == sp_IN && !(link->component && feature.IsEarly());
        if (isInput && reach(owner, link)) pending.emplace_back(&owner, Itself);
        pending.emplace_back(&owner, link->slot);
      }
    if (read == Itself || read == anything)
      for (Feature* result : Results(feature))
        if (reach(*result, nullptr)) pending.emplace_back(result, Itself);
  }

  // As long as an output holds nothing, whoever reads it waits for the feature itself; all attributes die with it.
  static bool StandsFor(const Feature& feature, Name attribute) {
    if (attribute == Itself || feature.dead) return true;
    return feature.Quality(attribute) == sp_OUT && feature.Read(attribute).index() == 0;
  }

  std::uint32_t number = NextWalk();
  Reach reach;
  std::vector<std::pair<Feature*, Name>> pending;
};

bool IsAdded(const Link& link) { return link.slot == ExternalInputs || link.slot == SessionInputs; }

static void SpreadStale(Feature& feature, Name name) {
  std::vector<Ref<Feature>> gone;
  Outward([&](Feature& reader, const Link* link) {
    if (!reader.clean || (link && (link->silent || IsAdded(*link)))) return false;
    if (!link) reader.SetBuilt(reader.stamp, 0);  // a result, which is nobody's if it leaves the feature now
    reader.SetClean(false);
    gone.emplace_back(&reader);
    return true;
  }).From(feature, name);
  for (auto& reader : gone) Publish(*reader, QORSpecRoot::UpdateStampEvent);
}

// Who reads a result asks its producer. So nothing is known of the result itself, but perhaps of its readers.
static bool MayBeKnownByReaders(Feature& feature) { return std::exchange(feature.known, false) || IsResult(feature); }

static void ForgetReaders(Feature& feature, Name name) {
  Outward([](Feature& reader, const Link*) { return MayBeKnownByReaders(reader); }).From(feature, name);
}

void Forget(Feature& feature) {
  if (MayBeKnownByReaders(feature)) ForgetReaders(feature, Itself);
}

// The latest changes, each in the place that its number tells. They name what changed, which may be gone since.
struct LatestChange {
  std::uint64_t number;
  const Container* container;
  int feature;
};

static std::array<LatestChange, 1000> latest;

std::optional<std::set<Feature*>> ListChanged(const Container& container, std::uint64_t since) {
  const std::uint64_t now = Session::Get().changes;
  if (now - since > latest.size()) return {};
  std::set<Feature*> changed;
  for (std::uint64_t number = since + 1; number <= now; ++number) {
    const LatestChange& change = latest[number % latest.size()];
    auto feature = container.features.find(change.feature);
    if (change.number != number || change.container != &container || feature == container.features.end()) return {};
    changed.insert(&*feature->second);
  }
  return changed;
}

void Changed(Feature& feature, Name name) {
  Session& session = Session::Get();
  if (session.quiet) return;
  feature.changed = ++session.changes;
  latest[feature.changed % latest.size()] = {feature.changed, &*feature.container, feature.number};
  if (Document* document = feature.container->document) document->changed = feature.changed;
  for (Slot& slot : feature.slots)
    if (slot.name == name) slot.changed = feature.changed;
  Forget(feature);
  if (name != Itself) ForgetReaders(feature, name);
}

static auto& Followers() {
  static auto* followers = new std::map<Name, void (*)(Feature&)>;
  return *followers;
}

void FollowAttribute(const char* name, void (*follow)(Feature&)) { Followers()[NameOf(name)] = follow; }

static void Outdate(Feature& feature) {
  if (!feature.updating) {
    if (!feature.clean) return;
    feature.SetClean(false);
    Publish(feature, QORSpecRoot::UpdateStampEvent);
  }
  SpreadStale(feature, Itself);
}

void Rewritten(Feature& feature, Name name) {
  if (Session::Get().quiet) return;
  if (feature.Quality(name) == sp_IN) Outdate(feature);
  SpreadStale(feature, name);
  if (auto at = Followers().find(name); at != Followers().end()) at->second(feature);
}

void MakeStale(Feature& feature, bool insist) {
  if (Session::Get().quiet) return;
  if (feature.updating)
    feature.refused |= insist;
  else if (feature.basis)  // else nothing makes it up to date but an update
    feature.Demand();
  Outdate(feature);
}

std::vector<Ref<Feature>> ReadersOf(Feature& feature) {
  std::vector<Ref<Feature>> readers;
  std::set<Feature*> known;
  Outward([&](Feature& reader, const Link*) {
    bool isNew = known.insert(&reader).second;
    if (isNew) readers.emplace_back(&reader);
    return isNew;
  }).From(feature, Itself);
  return readers;
}

void MakeReadersStale(Feature& feature) {
  if (!Session::Get().quiet) SpreadStale(feature, Itself);
}

std::vector<Ref<Feature>> ReachedFrom(const std::vector<Ref<Feature>>& features) {
  std::vector<Ref<Feature>> reached;
  std::set<Feature*> known;
  auto reach = [&](Feature& feature) {
    bool isNew = known.insert(&feature).second;
    if (isNew) reached.emplace_back(&feature);
    return isNew;
  };
  Outward outward([&](Feature& reader, const Link*) { return reach(reader); });
  for (auto& feature : features) {
    reach(*feature);
    outward.From(*feature, anything);
  }
  return reached;
}

void Publish(Feature& feature, const char* event) { GetDefaultCallbackManager(&feature)->DispatchCallbacks(event); }
}  // namespace features

const char* const QORSpecRoot::UpdateEvent = "QORSpecUpdate";
const char* const QORSpecRoot::UpdateStampEvent = "QORSpecUpdateStamp";
