#include "system/hash.h"

#include <algorithm>

QORHashTable::QORHashTable(int size)
    : QORHashTable([](void* element) { return reinterpret_cast<std::uintptr_t>(element); },
                   [](void* a, void* b) { return std::intptr_t(a != b); }, size) {}

QORHashTable::QORHashTable(Hash hash, Compare compare, int size) : hash(std::move(hash)), compare(std::move(compare)) {
  entries.reserve(std::max(size, 0));
}

QORHashTable::Entries::const_iterator QORHashTable::Find(void* element) const {
  auto [i, end] = entries.equal_range(hash(element));
  while (i != end && compare(i->second.element, element) != 0) ++i;
  return i == end ? entries.end() : i;
}

int QORHashTable::Insert(void* element) {
  if (Find(element) != entries.end()) return 0;
  entries.emplace(hash(element), Entry{++last, element});
  items.emplace_back(last, element);
  return 1;
}

void* QORHashTable::Locate(void* element) const {
  auto found = Find(element);
  return found == entries.end() ? nullptr : found->second.element;
}

void* QORHashTable::Remove(void* element) {
  auto found = Find(element);
  if (found == entries.end()) return nullptr;
  std::pair<unsigned long, void*> gone(found->second.serial, found->second.element);
  items.erase(std::lower_bound(items.begin(), items.end(), gone));
  entries.erase(found);
  return gone.second;
}

void QORHashTable::RemoveAll() {
  entries.clear();
  items.clear();
}

using Named = std::pair<std::string, void*>;

static const std::string& Name(void* entry) { return static_cast<Named*>(entry)->first; }

QORHashDico::QORHashDico(int size)
    : names([](void* entry) { return std::hash<std::string>{}(Name(entry)); },
            [](void* a, void* b) { return Name(a).compare(Name(b)); }, size) {}

int QORHashDico::Insert(const char* name, void* element) {
  auto* entry = new Named(name, element);
  if (names.Insert(entry)) return 1;
  delete entry;
  return 0;
}

void* QORHashDico::Locate(const char* name) const {
  Named wanted(name, nullptr);
  auto* found = static_cast<Named*>(names.Locate(&wanted));
  return found ? found->second : nullptr;
}

void* QORHashDico::Remove(const char* name) {
  Named wanted(name, nullptr);
  auto* gone = static_cast<Named*>(names.Remove(&wanted));
  void* element = gone ? gone->second : nullptr;
  delete gone;
  return element;
}

void QORHashDico::RemoveAll() {
  for (int i = 1; i <= Size(); ++i) delete At(i);
  names.RemoveAll();
}
