#include "features/update/Update.h"

#include <algorithm>
#include <set>

#include "features/QORSpecRoot.h"
#include "features/documents/files.h"
#include "features/journal/Journal.h"
#include "features/records/Container.h"
#include "features/records/Session.h"
#include "features/update/Basis.h"
#include "features/update/QORSpecCycleError.h"
#include "features/update/Spread.h"

namespace features {
const Value& Attribute::Read() const {
  static const Value none;
  return owner ? owner->Read(name) : none;
}

Attribute Follow(Feature& feature, Name name) {
  Attribute at{&feature, name}, slow = at;
  for (bool step = false;; step = !step) {
    auto* link = std::get_if<LinkPtr>(&at.Read());
    if (!link || (*link)->attribute == Itself) return at;
    at = {(*link)->Get(), (*link)->attribute};
    if (!at.owner || !at.owner->Declared(at.name)) return {nullptr, Itself};
    if (step) {  // half as fast: meets the first one in a loop
      auto& next = std::get<LinkPtr>(slow.Read());
      slow = {next->Get(), next->attribute};
    }
    if (slow.owner == at.owner && slow.name == at.name) return {nullptr, Itself};
  }
}

namespace {
struct Progress {
  int depth = 0;                     // updates under way, one in the other
  int number = 0;                    // of the outermost one
  int asking = 0;                    // questions under way
  std::vector<Ref<Feature>> turned;  // fell behind by what they said, or no longer are
  std::vector<Ref<Feature>> searching;
  std::uint64_t searched = 0;         // Session::changes by then
  std::vector<Ref<Feature>> settled;  // said to be up to date by others, in an update
};

Progress& progress = *new Progress;  // never destroyed: its features need others that may be gone by then

template <class T>
struct Scope {  // sets a value for the time of a block

  Scope(T& place, T value) : place(place), old(std::exchange(place, value)) {}

  ~Scope() { place = old; }

  Scope(const Scope&) = delete;
  T& place;
  T old;
};

// What the link brings into the update of its owner. Early features come last, so they are no inputs of their father.
Feature* InputOf(const Link& link) {
  if (link.component && link.Get() && link.target->IsEarly()) return nullptr;
  if (link.attribute == Itself) return link.Get();
  Feature* referred = link.Get();
  if (!referred || !referred->Declared(link.attribute)) return nullptr;
  Attribute end = Follow(*referred, link.attribute);
  const Value& value = end.Read();
  if (auto* held = std::get_if<LinkPtr>(&value))
    if (Feature* target = (*held)->Get()) return target;
  bool computed = end.owner && end.owner->Quality(end.name) == sp_OUT;
  return computed ? end.owner : nullptr;
}

// Visits the inputs in the order of the attributes and of their lists, until told to stop.
template <class Visit>  // bool Visit(Feature&, const Link&)
void ForEachInput(const Feature& feature, Visit&& visit) {
  auto visitLink = [&](const LinkPtr& link) {
    Feature* input = InputOf(*link);
    return !input || visit(*Producer(*input), *link);
  };
  std::vector<const Slot*> in;
  for (const Slot& slot : feature.slots)
    if ((std::holds_alternative<LinkPtr>(slot.value) || std::holds_alternative<Links>(slot.value)) &&
        feature.Quality(slot.name) == sp_IN)
      in.push_back(&slot);
  if (in.size() > 1)
    std::sort(in.begin(), in.end(), [&](auto* a, auto* b) { return feature.Rank(a->name) < feature.Rank(b->name); });
  for (const Slot* slot : in) {
    if (auto* single = std::get_if<LinkPtr>(&slot->value); single && !visitLink(*single)) return;
    if (auto* list = std::get_if<Links>(&slot->value))
      for (const LinkPtr& link : *list)
        if (!visitLink(link)) return;
  }
}

bool Ask(Feature& feature) {
  if (feature.known) return feature.answer;
  if (progress.depth && feature.clean && feature.updatedIn == progress.number) return true;
  if (feature.asking) return false;  // a loop
  QORISpecObject_var face(&feature);
  bool answer = face->IsUpToDate(nullptr) != 0;
  if (answer != feature.answer) feature.known = false;
  return answer;
}

void BeginToSearch(Feature& feature) {
  if (!std::exchange(feature.searching, true)) progress.searching.emplace_back(&feature);
}

// After any change, they look once more.
void AskAgain() {
  Session& session = Session::Get();
  if (progress.searched == session.changes) return;
  std::erase_if(progress.searching, [](auto& feature) { return feature->container->closed; });
  for (auto& feature : progress.searching) Forget(*feature);  // also of deleted ones, which an undo may bring back
  progress.searched = session.changes;
}
}  // namespace

static bool IsSwitch(const Link& link) {
  static const Name activity = NameOf("Activity");
  return link.slot == activity;
}

static bool IsSwitchedOff(Feature& feature) {
  if (!QORISpecObject_var(&feature)->IsInactive()) return false;
  bool isSettled = true;
  ForEachInput(feature, [&](Feature& input, const Link& link) {
    if (IsSwitch(link)) isSettled &= Ask(input);
    return true;
  });
  return isSettled;
}

static bool IsElsewhere(const Feature& input, const Feature& feature) {
  return input.container->document != feature.container->document;
}

static bool FindOut(Feature& feature, std::optional<bool> isAsBuilt) {
  Scope asking(feature.asking, true);
  Scope question(progress.asking, progress.asking + 1);
  Journal::Pause pause;

  // Outside of an update every input is asked, whatever the answers: some look for their own inputs by that occasion.
  bool answer = feature.clean && isAsBuilt.value_or(true), inUpdate = progress.depth != 0, known = !inUpdate;
  if (inUpdate && !answer) return false;
  if (answer && IsSwitchedOff(feature)) {  // it makes nothing of its inputs, even if one of them needs the feature
    feature.known = known;
    return feature.answer = true;
  }
  ForEachInput(feature, [&](Feature& input, const Link& link) {
    answer &= Ask(input);
    if (IsAdded(link) && !isAsBuilt) answer &= link.stampSeen == input.stamp;
    known &= input.known || input.asking;
    return answer || !inUpdate;
  });
  feature.known = known;
  return feature.answer = answer;
}

// Nobody marked them: who shows their state, or that of their readers, learns of it here.
static void TellTurned() {
  Journal::Pause pause;
  for (auto& feature : std::exchange(progress.turned, {}))
    if (!feature->IsNull()) {
      auto readers = ReadersOf(*feature);
      Publish(*feature, QORSpecRoot::UpdateStampEvent);
      for (auto& reader : readers) Publish(*reader, QORSpecRoot::UpdateStampEvent);
    }
}

bool IsUpToDate(Feature& feature, std::optional<bool> isAsBuilt) {
  if (isAsBuilt) BeginToSearch(feature);
  if (!progress.depth && !progress.asking) AskAgain();
  if (feature.known) return feature.answer;
  if (feature.asking) return false;
  bool answer = FindOut(feature, isAsBuilt), isBehind = feature.clean && !answer;
  if (progress.depth) return answer;
  if (feature.searching && std::exchange(feature.behind, isBehind) != isBehind) progress.turned.emplace_back(&feature);
  if (!progress.asking) TellTurned();
  return answer;
}

void CompareInputs() {
  static std::uint64_t compared = 0;
  if (std::exchange(compared, Session::Get().changes) == Session::Get().changes) return;
  for (auto& feature : std::vector(progress.searching))
    if (!feature->IsNull()) Flush(qor::Guard([&] { QORISpecObject_var(&*feature)->IsUpToDate(nullptr); }));
}

// The end of an update: the results change their state with the feature.
static void Conclude(Feature& feature, bool clean, int stamp, std::uint64_t basis) {
  feature.SetBuilt(stamp, basis);
  feature.SetClean(clean);
  for (Feature* result : Results(feature)) {
    bool changes = result->clean != clean;
    Conclude(*result, clean, stamp, BasisOf(*result));
    if (changes) Publish(*result, QORSpecRoot::UpdateStampEvent);
  }
}

static const Links& ListOf(const Feature& feature, Name slot) {
  static const Links none;
  auto* list = std::get_if<Links>(&feature.Read(slot));
  return list ? *list : none;
}

// It may know more, and looks for inputs by that occasion.
static bool AskExtension(QORSpecObjectExt& extension, const QORIDomain_var& domain) {
  Journal::Pause pause;
  return extension.IsUpToDate(domain) != 0;
}

// True when the state of one of them has to be remembered.
template <class Chosen>  // bool Chosen(const Link&)
static bool UpdateInputs(const Feature& feature, const QORIDomain_var& domain, Chosen&& chosen) {
  std::vector<Ref<Feature>> inputs;
  bool remembers = false;
  ForEachInput(feature, [&](Feature& input, const Link& link) {
    remembers |= IsElsewhere(input, feature) || IsAdded(link);
    if (chosen(link)) inputs.emplace_back(&input);
    return true;
  });
  for (auto& input : inputs)  // one that was up to date may no longer be so, now that others are built
    if (!input->IsNull() && (!input->known || !input->answer || input->searching))
      QORISpecObject_var(&*input)->Update(domain);
  return remembers;
}

// Remembers from which state of its inputs the feature was built, where no change of them reaches it for sure.
static void Look(Feature& feature) {
  ForEachInput(feature, [&](Feature& input, const Link& link) {
    if (IsElsewhere(input, feature) || IsAdded(link)) feature.SetSeen(const_cast<Link&>(link), input.stamp);
    return true;
  });
}

// Whoever computes the value of a parameter settles that before its own build is over, from which the value follows.
static void TrustSettled() {
  if (progress.depth > 1) return;
  for (auto& feature : std::exchange(progress.settled, {})) TrustState(*feature);
}

void ForEachInputOf(const Feature& feature, const std::function<bool(Feature&, const Link&)>& visit) {
  ForEachInput(feature, visit);
}

void RefuseIfGone(const Feature& feature) {
  if (feature.IsNull())
    RefuseFile("Gone", (feature.displayName.IsEmpty() ? feature.name : feature.displayName).ToUtf8());
}

int Update(QORSpecObjectExt& extension, Feature& feature, const QORIDomain_var& domain) {
  RefuseIfGone(feature);
  Ref<Feature> self(&feature);
  if (feature.updating) qor::Raise(new QORSpecCycleError(&feature));
  if (AskExtension(extension, domain)) return 0;

  Journal::OfUpdate transaction;
  if (!progress.depth) ++progress.number;
  Scope depth(progress.depth, progress.depth + 1);
  Scope updating(feature.updating, true);
  feature.refused = false;

  int result = 0;
  bool built = false, remembers = false;
  QORError* error = qor::Guard([&] {
    // What switches the feature comes first: an inactive one makes nothing of its other inputs.
    remembers = UpdateInputs(feature, domain, [](const Link& link) { return IsSwitch(link); });
    if (extension.IsInactive()) return;
    UpdateInputs(feature, domain, [](const Link& link) { return !IsSwitch(link); });
    if (feature.clean) MakeReadersStale(feature);  // only an input was out of date, and nobody has told them
    result = extension.Build();
    built = !result;
  });
  if (error || result) {  // perhaps only an input was out of date before
    if (feature.clean) MakeReadersStale(feature);
    feature.SetBuilt(feature.stamp, 0);
    feature.SetClean(false);
    TrustSettled();
  }
  if (error) {
    if (auto* cycle = dynamic_cast<QORSpecCycleError*>(error)) cycle->Pass(&feature);
    qor::Raise(error);
  }
  if (result) return result;

  feature.updatedIn = progress.number;
  if (remembers) Look(feature);
  std::uint64_t basis = feature.refused ? 0 : built ? BasisOf(feature) : BasisOfInactive(feature);
  Conclude(feature, !feature.refused, built ? Session::Get().NextStamp() : feature.stamp, basis);
  TrustSettled();
  Publish(feature, QORSpecRoot::UpdateEvent);
  return 0;
}

void UpdateEarly(Container& container, const QORIDomain_var& domain) {
  // A build may change features that were built before it, so those are built again, as often as it takes one change to
  // pass through all of them.
  std::set<Feature*> failed;
  for (size_t turn = 0; turn <= container.early.size(); ++turn) {
    std::vector<Ref<Feature>> stale;
    for (Feature* feature : container.early)
      if (!feature->clean && !failed.count(feature)) stale.emplace_back(feature);
    if (stale.empty()) return;
    for (auto& feature : stale) {
      int result = 1;
      if (!feature->IsNull()) Flush(qor::Guard([&] { result = QORISpecObject_var(&*feature)->Update(domain); }));
      if (result) failed.insert(feature);
    }
  }
}

void SetUpToDate(Feature& feature, bool upToDate) {
  if (!upToDate) return (void)MakeStale(feature, true);
  feature.refused = false;
  if (feature.clean) return;
  feature.SetBuilt(Session::Get().NextStamp(), BasisOf(feature));
  feature.SetClean(true);
  if (progress.depth) progress.settled.emplace_back(&feature);
  Publish(feature, QORSpecRoot::UpdateStampEvent);
}

void AddInput(Feature& feature, Name slot, Feature& input) {
  Journal::Pause pause;  // whoever adds inputs remembers it where no undo reaches
  BeginToSearch(feature);
  if (feature.Place(slot, &input)) return;
  {
    Session::Quiet quiet;  // an input that is up to date changes nothing
    auto link = std::make_unique<Link>(&input);
    link->stampSeen = input.stamp;
    feature.Insert(slot, int(ListOf(feature, slot).size()) + 1, std::move(link));
  }
  Changed(feature);
}

void RemoveInput(Feature& feature, Name slot, Feature& input) {
  int position = feature.Place(slot, &input);
  if (!position) return;
  {
    Session::Quiet quiet;
    feature.Erase(slot, position);
  }
  Changed(feature);
}

void Silence(Feature& feature, Name name, const Feature* other) {
  if (!other) return;
  for (Link* link : other->pointing)
    if (link->owner == &feature && (name == Itself || link->slot == name)) link->silent = true;
}
}  // namespace features
