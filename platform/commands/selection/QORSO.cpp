#include "commands/selection/QORSO.h"

#include <algorithm>

#include "commands/selection/QORCSO.h"
#include "commands/selection/QORISO.h"
#include "commands/selection/QORPSO.h"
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

static auto At(std::vector<QORBaseUnknown_var>& elements, QORBaseUnknown* element) {
  return std::find_if(elements.begin(), elements.end(), [&](const auto& one) { return one->IsEqual(element); });
}

QORBaseUnknown* QORSO::operator[](int position) const {
  return position >= 1 && position <= GetSize() ? static_cast<QORBaseUnknown*>(elements[position - 1]) : nullptr;
}

QORBaseUnknown_var QORSO::Search(int position, const char* interfaceName) const {
  QORBaseUnknown* element = (*this)[position];
  if (!element) return nullptr;
  auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
  return qor::Take(path ? path->SearchObject(interfaceName) : element->QueryInterface(interfaceName));
}

int QORSO::IsMember(QORBaseUnknown* element) const {
  auto& all = const_cast<std::vector<QORBaseUnknown_var>&>(elements);
  return element && At(all, element) != all.end();
}

int QORSO::AddElement(QORBaseUnknown* element, int notify) {
  if (!element || IsMember(element)) return 0;
  elements.push_back(element);
  Mirror(element, 1, notify);
  return Changed(notify);
}

int QORSO::RemoveElement(QORBaseUnknown* element, int notify) {
  auto found = element ? At(elements, element) : elements.end();
  if (found == elements.end()) return 0;
  QORBaseUnknown_var kept = *found;
  elements.erase(found);
  Mirror(kept, 0, notify);
  return Changed(notify);
}

void QORSO::Empty(int notify) {
  if (elements.empty()) return;
  auto gone = std::exchange(elements, {});
  for (const auto& element : gone) Mirror(element, 0, 0);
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
void QORSO::RemoveDeadElements() {
  auto isDead = [](QORBaseUnknown* element) {
    auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
    if (!path) return element->IsNull() != 0;
    QORPathElement walk(*path);
    walk.InitToTopElement();
    while (QORBaseUnknown* object = walk.NextChildElement())
      if (object->IsNull()) return true;
    return false;
  };
  std::vector<QORBaseUnknown_var> dead;
  std::copy_if(elements.begin(), elements.end(), std::back_inserter(dead), isDead);
  for (const auto& element : dead) {
    elements.erase(std::find_if(elements.begin(), elements.end(), [&](const auto& one) {
      return static_cast<QORBaseUnknown*>(one) == static_cast<QORBaseUnknown*>(element);
    }));
    Mirror(element, 0, 0);
  }
  if (!dead.empty()) Changed(1);
}

static std::vector<QORXSO*>& Sets() {
  static std::vector<QORXSO*> sets;
  return sets;
}

QORXSO::QORXSO() { Sets().push_back(this); }

QORXSO::~QORXSO() { std::erase(Sets(), this); }

void QORXSO::RemoveDeadFromAll() {
  auto all = Sets();
  for (auto* set : all)
    if (std::find(Sets().begin(), Sets().end(), set) != Sets().end()) set->RemoveDeadElements();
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
