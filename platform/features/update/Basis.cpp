#include "features/update/Basis.h"

#include <unordered_map>

#include "features/QORISpecObject.h"
#include "features/QORSpecRoot.h"
#include "features/records/Container.h"
#include "features/records/Session.h"
#include "features/update/Spread.h"
#include "features/update/Update.h"

namespace features {
// Sums of these are as good as never equal by chance.
static std::uint64_t Scatter(std::uint64_t number) {
  if (!number) return 0;
  number *= 0x9e3779b97f4a7c15;
  number = (number ^ (number >> 30)) * 0xbf58476d1ce4e5b9;
  number = (number ^ (number >> 27)) * 0x94d049bb133111eb;
  return number ^ (number >> 31);
}

static std::uint64_t OfVersion(std::uint64_t version) { return Scatter(2 * version); }

static std::uint64_t OfStamp(int stamp) { return Scatter(stamp ? 2 * std::uint64_t(stamp) + 1 : 0); }

namespace {
// Follows the links from the inputs of a feature to the values and results that it reads by them.
class Sum {
 public:
  explicit Sum(const Feature& feature) : sum(1 + OfVersion(feature.demand)) {
    for (const Slot& slot : feature.slots)
      if (feature.Quality(slot.name) == sp_IN) Add(slot);
    while (!pending.empty()) {
      const Link& link = *pending.back();
      pending.pop_back();
      Add(link);
    }
  }

  std::uint64_t sum;

 private:
  void Add(const Slot& slot) {
    sum += OfVersion(slot.version);
    if (auto* single = std::get_if<LinkPtr>(&slot.value)) Reach(**single);
    if (auto* list = std::get_if<Links>(&slot.value))
      for (const LinkPtr& link : *list) Reach(*link);
  }

  void Reach(const Link& link) {
    if (link.silent || IsAdded(link) || link.walk == walk) return;
    const_cast<Link&>(link).walk = walk;
    pending.push_back(&link);
  }

  void Add(const Link& link) {
    Feature* target = link.Get();
    if (!target) {
      sum += OfStamp(link.stampSeen);  // its document is not open
      return;
    }
    if (link.component && target->IsEarly()) return;
    const Slot* read = link.attribute == Itself ? nullptr : target->Own(link.attribute);
    if (read) Add(*read);
    bool isWhole = link.attribute == Itself ||
                   (target->Quality(link.attribute) == sp_OUT && target->Read(link.attribute).index() == 0);
    if (isWhole) sum += OfStamp(target->stamp);  // not its producer's: somebody may have given a result another value
  }

  std::uint32_t walk = NextWalk();
  std::vector<const Link*> pending;
};
}  // namespace

std::uint64_t BasisOf(const Feature& feature) { return Sum(feature).sum; }

static bool IsInactive(Feature& feature) { return QORISpecObject_var(&feature)->IsInactive() != 0; }

constexpr std::uint64_t switchedOff = 0x5851f42d4c957f2d;

std::uint64_t BasisOfInactive(const Feature& feature) { return switchedOff + OfVersion(feature.demand); }

KeepBasis::KeepBasis(Feature& feature) : feature(feature), before(feature.basis ? BasisOf(feature) : 0) {}

KeepBasis::~KeepBasis() {
  if (feature.basis && feature.basis != BasisOfInactive(feature)) feature.basis += BasisOf(feature) - before;
}

namespace {
class States {
 public:
  explicit States(const std::vector<Ref<Feature>>& reached) {
    for (auto& feature : reached) found.emplace(feature, Open);
  }

  // Whoever is met while he is asked is in a loop, which is never up to date.
  bool IsClean(Feature& feature) {
    auto at = found.find(&feature);
    if (at == found.end()) return feature.clean;
    if (at->second == Open) {
      at->second = Dirty;
      bool isClean = Judge(feature);
      found[&feature] = isClean ? Clean : Dirty;
      return isClean;
    }
    return at->second == Clean;
  }

 private:
  bool Judge(Feature& feature) {
    if (!feature.basis) return false;
    bool isInactive = IsInactive(feature);
    if (isInactive && feature.basis == BasisOfInactive(feature)) return true;
    return feature.basis == BasisOf(feature) && (isInactive || AreInputsClean(feature));
  }

  bool AreInputsClean(const Feature& feature) {
    bool areClean = true;
    ForEachInputOf(feature, [&](Feature& input, const Link& link) {
      areClean = link.silent || IsAdded(link) || IsClean(input);
      return areClean;
    });
    return areClean;
  }

  enum State { Open, Clean, Dirty };

  std::unordered_map<const Feature*, State> found;
};
}  // namespace

void TrustState(Feature& feature) {
  if (!feature.clean || feature.IsNull()) return;
  std::uint64_t now = BasisOf(feature);
  if (feature.basis != now) feature.basis = IsInactive(feature) ? BasisOfInactive(feature) : now;
}

void FindStates(const std::vector<Ref<Feature>>& reached) {
  States states(reached);
  std::vector<Ref<Feature>> rising, falling;
  for (auto& feature : reached) {
    if (feature->IsNull()) continue;
    Feature* producer = Producer(*feature);
    bool isClean = states.IsClean(producer->stamp == feature->stamp ? *producer : *feature);
    if (feature->clean != isClean) (isClean ? rising : falling).push_back(feature);
  }
  for (auto& feature : rising) feature->SetClean(true);
  for (auto& feature : falling) feature->SetClean(false);
  for (auto* changed : {&rising, &falling})
    for (auto& feature : *changed) Publish(*feature, QORSpecRoot::UpdateStampEvent);
}
}  // namespace features
