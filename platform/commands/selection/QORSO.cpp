#include "commands/selection/QORSO.h"

#include <algorithm>

#include "commands/selection/QORCSO.h"
#include "commands/selection/QORISO.h"
#include "commands/selection/QORPSO.h"
#include "commands/selection/followed.h"
#include "features/QORISpecObject.h"

#define REGISTER(N) QOR_REGISTER(N, Implementation, "VisualizationBase")
REGISTER(QORSO)
REGISTER(QORXSO)
REGISTER(QORHSO)
REGISTER(QORPSO)
REGISTER(QORISO)
REGISTER(QORCSO)
REGISTER(QORXSOChangeNotification)
REGISTER(QORCSOChangeNotification)

QORBaseUnknown* QORSO::operator[](int position) const {
  return position >= 1 && position <= GetSize() ? static_cast<QORBaseUnknown*>(members[position - 1].element) : nullptr;
}

// Where equal elements are looked for: the feature nearest the leaf. What lies below it, such as a face, may be another
// object each time it is selected.
static const void* PlaceOf(QORBaseUnknown* element) {
  auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
  QORBaseUnknown* feature = path ? QORPathElement(path).FindElement(QORISpecObject::ClassId()) : nullptr;
  return feature ? feature->GetImpl() : nullptr;
}

QORBaseUnknown* QORSO::Find(QORBaseUnknown* element) const {
  if (!element) return nullptr;
  auto [at, end] = byPlace.equal_range(PlaceOf(element));
  for (; at != end; ++at)
    if (at->second->IsEqual(element)) return at->second;
  return nullptr;
}

QORBaseUnknown_var QORSO::Search(int position, const char* interfaceName) const {
  QORBaseUnknown* element = (*this)[position];
  if (!element) return nullptr;
  auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
  return qor::Take(path ? path->SearchObject(interfaceName) : element->QueryInterface(interfaceName));
}

int QORSO::IsMember(QORBaseUnknown* element) const { return Find(element) != nullptr; }

int QORSO::AddElement(QORBaseUnknown* element, int notify) {
  if (!element || IsMember(element)) return 0;
  const void* place = PlaceOf(element);
  members.push_back({element, place});
  byPlace.emplace(place, members.back().element);
  qor::Follow(dynamic_cast<QORPathElement*>(element->GetImpl()));
  Mirror(element, 1, notify);
  return Changed(notify);
}

void QORSO::TakeOut(QORBaseUnknown* member) {
  auto found = std::ranges::find_if(members, [&](const Member& one) { return one.element.Get() == member; });
  auto [at, end] = byPlace.equal_range(found->place);
  byPlace.erase(std::find_if(at, end, [&](const auto& one) { return one.second == member; }));
  members.erase(found);
}

int QORSO::RemoveElement(QORBaseUnknown* element, int notify) {
  QORBaseUnknown_var found = Find(element);
  if (!found) return 0;
  TakeOut(found);
  Mirror(found, 0, notify);
  return Changed(notify);
}

void QORSO::Empty(int notify) {
  if (members.empty()) return;
  byPlace.clear();
  for (const Member& gone : std::exchange(members, {})) Mirror(gone.element, 0, 0);
  Changed(notify);
}

int QORSO::Changed(int notify) {
  changed = true;
  if (notify) DispatchChange();
  return 1;
}

void QORSO::DispatchChange() {
  if (std::exchange(changed, false)) Tell();
}

// An element is dead when it is itself, or when any object of its path is.
void QORSO::RemoveDeadElements(bool areRenewed) {
  auto isDead = [](QORBaseUnknown* element) {
    auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
    return path ? path->HasDead() : element->IsNull() != 0;
  };
  // Two pieces of an edge, say, which is in one again.
  auto isRepeated = [&](QORBaseUnknown* element) {
    QORBaseUnknown* first = areRenewed ? Find(element) : nullptr;
    return first && first != element;
  };
  std::vector<QORBaseUnknown_var> dead, repeated;
  for (const Member& member : members)
    if (isDead(member.element))
      dead.push_back(member.element);
    else if (isRepeated(member.element))
      repeated.push_back(member.element);
  for (const auto& element : dead) {
    TakeOut(element);
    Mirror(element, 0, 0);
  }
  for (const auto& element : repeated) TakeOut(element);  // the highlighted set does so itself
  if (!dead.empty() || !repeated.empty()) Changed(1);
}

static std::vector<QORXSO*>& Sets() {
  static std::vector<QORXSO*> sets;
  return sets;
}

QORXSO::QORXSO() { Sets().push_back(this); }

QORXSO::~QORXSO() { std::erase(Sets(), this); }

void QORXSO::RemoveDeadFromAll() {
  const bool areRenewed = qor::RenewFollowed();
  auto all = Sets();
  std::erase_if(all, [](auto* set) { return !set->GetSize(); });
  for (auto* set : all)
    if (std::find(Sets().begin(), Sets().end(), set) != Sets().end()) set->RemoveDeadElements(areRenewed);
}

void QORXSO::Tell() {
  QORNotification_var change = qor::Take(NewChange());
  GetDefaultCallbackManager(this)->DispatchCallbacks(change->IsA(), change, qor::Unknown(this));
}

void QORCSO::Tell() {
  if (highlighted) highlighted->DispatchChange();
  QORXSO::Tell();
}

void QORCSO::Mirror(QORBaseUnknown* element, int added, int notify) {
  if (!highlighted) return;
  if (added)
    highlighted->AddElement(element, notify);
  else
    highlighted->RemoveElement(element, notify);
}

void QORCSO::ShowAlone() {
  if (!highlighted) return;
  highlighted->Empty(0);
  for (int i = 1; i <= GetSize(); ++i) highlighted->AddElement((*this)[i], 0);
  highlighted->DispatchChange();
}
