#include "naming/journal.h"

#include "geometry/operators/QORZRKJournalList.h"

namespace qor::naming {
Journal::Journal(const QORZRKJournalList& journal) {
  for (auto& [type, before, after, info] : journal.items)
    if (type == JournalCreation || type == JournalModification)
      items.push_back({type == JournalCreation,
                       {before.begin(), before.end()},
                       {after.begin(), after.end()},
                       info ? std::optional(info->number) : std::nullopt});
  for (auto& item : items)
    for (auto& object : item.after) {
      bool isSame = !item.isCreation && item.before.size() == 1 && item.before.front() == object;
      if (!isSame) making[object->GetImpl()].push_back(&item);
    }
}

const std::vector<const JournalItem*>& Journal::Making(const Object& object) const {
  static const std::vector<const JournalItem*> none;
  auto found = object ? making.find(object->GetImpl()) : making.end();
  return found == making.end() ? none : found->second;
}
}  // namespace qor::naming
