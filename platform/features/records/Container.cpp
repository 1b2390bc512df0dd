#include "features/records/Container.h"

#include <algorithm>
#include <random>
#include <utility>

#include "features/records/Document.h"
#include "features/records/Session.h"
#include "system/numbers.h"

namespace features {
QORMetaClass* Container::MetaObject() {
  static auto* root =
      fct_RetrieveMetaObject("QORContainer", Implementation, QORBaseUnknown::MetaObject(), {}, "QORObjectModelerBase");
  return root;
}

QORMetaClass* LateType(const QORUnicodeString& type, QORMetaClass* supertype) {
  return fct_RetrieveMetaObject(type, Implementation, supertype, {}, "QORObjectModelerBase");
}

Container::~Container() { Close(); }

// How far to go on behind what was read from a file.
static int Leap(int farthest) {
  static std::minstd_rand chance{std::random_device()()};
  return 1 + int(chance() % farthest);
}

// What was made after the file was saved may have been thrown away, while other files that were saved meanwhile still
// name it. They must not take something new for it, so this gets numbers that are some way ahead.
int Container::NextNumber() {
  constexpr int Farthest = 100000, Highest = 1 << 30;
  if (std::exchange(wasRead, false) && lastNumber < Highest) lastNumber += Leap(Farthest);
  return lastNumber + 1;
}

static auto PlaceOfEarly(std::vector<Feature*>& early, const Feature& feature) {
  return std::lower_bound(early.begin(), early.end(), feature.number,
                          [](const Feature* other, int number) { return other->number < number; });
}

void Container::Enter(Feature& feature) {
  features.emplace(feature.number, &feature);
  lastNumber = std::max(lastNumber, feature.number);
  if (feature.role == Feature::StartUp) startUps.push_back(&feature);
  if (feature.IsEarly()) early.insert(PlaceOfEarly(early, feature), &feature);
  CountName(feature, 1);
}

void Container::Leave(Feature& feature) {
  CountName(feature, -1);
  std::erase(startUps, &feature);
  if (feature.IsEarly()) early.erase(PlaceOfEarly(early, feature));
  features.erase(feature.number);  // may be its end
}

// The number in "Solid.3" of a feature made from "Solid"; 0 for other names.
static int NumberInName(const Feature& feature) {
  if (feature.role == Feature::StartUp || !feature.startUp) return 0;
  std::string start = feature.startUp->name.ToUtf8() + ".", name = feature.name.ToUtf8();
  if (!name.starts_with(start)) return 0;
  int number = 0;
  return qor::ReadNumber(std::string_view(name).substr(start.size()), number) ? number : 0;
}

void Container::CountName(const Feature& feature, int by) {
  auto& sameName = named[feature.name];
  if (by > 0)
    sameName.insert(feature.number);
  else
    sameName.erase(feature.number);
  if (sameName.empty()) named.erase(feature.name);

  int number = NumberInName(feature);
  if (!number) return;
  auto& inUse = numbersInNames[feature.startUp->name];
  if (!(inUse[number] += by)) inUse.erase(number);
}

std::vector<Feature*> Container::FindNamed(const QORUnicodeString& name) const {
  std::vector<Feature*> found;
  if (auto at = named.find(name); at != named.end())
    for (int number : at->second) found.push_back(&*features.at(number));
  return found;
}

bool Container::UsesNumberOf(const Feature& feature) const {
  int number = NumberInName(feature);
  auto at = number ? numbersInNames.find(feature.startUp->name) : numbersInNames.end();
  return at != numbersInNames.end() && at->second.count(number);
}

int Container::NextInNames(const QORUnicodeString& startUpName) const {
  auto at = numbersInNames.find(startUpName);
  return at == numbersInNames.end() || at->second.empty() ? 1 : at->second.rbegin()->first + 1;
}

void Container::Close() {
  if (closed) return;
  closed = true;
  Ref<Container> self(this);  // its features hold it
  Session::Quiet quiet;
  for (auto& member : std::exchange(containers, {})) member->Close();
  auto members = std::exchange(features, {});
  for (auto& [number, feature] : members) {
    feature->dead = true;
    feature->slots.clear();
  }
  named.clear();
  startUps.clear();
  early.clear();
  catalogs.clear();
  document = nullptr;
}

Document::Document() : changed(Session::Get().changes + 1) { Session::Get().documents.push_back(this); }

void Document::SetChanged() {
  static std::uint64_t last = 0;  // of any document
  content = ++last;
}

Document::~Document() {
  if (compound) compound->Close();
  std::erase(Session::Get().documents, this);
}

Session& Session::Get() {
  static auto* session = new Session;
  return *session;
}

int Session::NextStamp() {
  constexpr int Farthest = 10000;
  if (std::exchange(mustLeap, false)) stamp += Leap(Farthest);
  return ++stamp;
}

void Session::HasLoaded(int stampRead) {
  if (stampRead <= stamp) return;
  stamp = stampRead;
  mustLeap = true;
}
}  // namespace features
