#include "commands/selection/Collecting.h"

#include <algorithm>
#include <vector>

#include "commands/headers/QORCommandHeaderWithCSO.h"

namespace qor {
static std::vector<const Collecting*>& AllCollecting() {
  static std::vector<const Collecting*> all;
  return all;
}

Collecting::Collecting(const QORCSO* selection, Test suits) : selection(selection), suits(std::move(suits)) {
  AllCollecting().push_back(this);
  QORCommandHeaderWithCSO::CheckAll();  // some would take away what is gathered
}

Collecting::~Collecting() {
  std::erase(AllCollecting(), this);
  QORCommandHeaderWithCSO::CheckAll();
}

const Collecting* Collecting::In(const QORCSO& selection) {
  auto found = std::ranges::find(AllCollecting(), &selection, &Collecting::selection);
  return found == AllCollecting().end() ? nullptr : *found;
}
}  // namespace qor
