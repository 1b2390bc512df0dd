#include "commands/selection/Collecting.h"

#include <algorithm>
#include <vector>

#include "commands/headers/QORCommandHeaderWithCSO.h"
#include "commands/selection/QORCSO.h"

namespace qor {
static std::vector<const Collecting*>& AllCollecting() {
  static std::vector<const Collecting*> all;
  return all;
}

Collecting::Collecting(const QORCSO* selection, Count count, Test suits)
    : selection(selection), count(count), suits(std::move(suits)) {
  AllCollecting().push_back(this);
  QORCommandHeaderWithCSO::CheckAll();  // some would take away what is gathered
}

Collecting::~Collecting() {
  std::erase(AllCollecting(), this);
  QORCommandHeaderWithCSO::CheckAll();
}

const Collecting* Collecting::In(const QORCSO& selection) {
  for (const Collecting* one : AllCollecting())
    if (one->selection == &selection && one->count == Several) return one;
  return nullptr;
}

bool Collecting::Holds(const QORCSO& selection) {
  return std::ranges::any_of(AllCollecting(),
                             [&](const Collecting* one) { return one->selection == &selection && one->count != One; });
}

bool Collecting::Awaits(const QORCSO& selection, QORPathElement* path) {
  return std::ranges::any_of(AllCollecting(),
                             [&](const Collecting* one) { return one->selection == &selection && one->Suits(path); });
}

bool Collecting::Lacks(const QORCSO& selection, QORPathElement* path) {
  auto isThere = [&](const Collecting* one) {
    for (int i = 1; i <= selection.GetSize(); ++i)
      if (QORPathElement_var selected = selection[i]; selected && one->Suits(selected)) return true;
    return false;
  };
  return std::ranges::any_of(AllCollecting(), [&](const Collecting* one) {
    return one->selection == &selection && one->Suits(path) && !isThere(one);
  });
}
}  // namespace qor
