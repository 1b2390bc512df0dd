#pragma once
// The journal of a modeling operation, read backwards: from what came out to what it came from.
#include <optional>
#include <unordered_map>
#include <vector>

#include "system/component.h"

class QORZRKJournalList;

namespace qor::naming {
using Object = QORBaseUnknown_var;

struct JournalItem {
  bool isCreation;  // else the things before were changed into those after
  std::vector<Object> before, after;
  std::optional<int> info;  // which of the operation's faces was made
};

class Journal {
 public:
  explicit Journal(const QORZRKJournalList& journal);

  // The items that made an object; none for one that was left alone.
  const std::vector<const JournalItem*>& Making(const Object& object) const;

 private:
  std::vector<JournalItem> items;
  std::unordered_map<const QORBaseUnknown*, std::vector<const JournalItem*>> making;
};
}  // namespace qor::naming
