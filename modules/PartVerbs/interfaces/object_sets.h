#pragma once
// Objects by what they are, found at once however many there are. Lists compare with each of their members.
#include <unordered_set>

#include "system/component.h"
#include "system/lists.h"

class QORMcoObjectSet {
 public:
  QORMcoObjectSet() = default;

  explicit QORMcoObjectSet(const QORListValQORBaseUnknown_var& objects) {
    for (const QORBaseUnknown_var& object : objects) Add(object);
  }

  bool Add(const QORBaseUnknown_var& object) { return object && members.insert(object->GetImpl()).second; }

  bool Has(const QORBaseUnknown_var& object) const { return object && members.count(object->GetImpl()); }

 private:
  std::unordered_set<const QORBaseUnknown*> members;
};

// The members of the list that are not in the set, each once.
inline QORListValQORBaseUnknown_var QORMcoWithout(const QORListValQORBaseUnknown_var& list, QORMcoObjectSet gone) {
  QORListValQORBaseUnknown_var kept;
  for (const QORBaseUnknown_var& object : list)
    if (gone.Add(object)) kept.Append(object);
  return kept;
}
