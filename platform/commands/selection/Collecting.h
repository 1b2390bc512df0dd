#pragma once
// Somebody gathers several objects for a panel. As long as this lives, each click adds one or takes it away, as with
// Ctrl, and a click beside them changes nothing.
#include <functional>

#include "features/paths/QORPathElement.h"

class QORCSO;

namespace qor {
class Collecting {
 public:
  using Test = std::function<bool(QORPathElement&)>;
  Collecting(const QORCSO* selection, Test suits);
  ~Collecting();
  Collecting(const Collecting&) = delete;

  static const Collecting* In(const QORCSO& selection);  // null: each click chooses anew

  bool Suits(QORPathElement* path) const { return path && suits(*path); }

 private:
  const QORCSO* selection;  // compared, never followed
  Test suits;
};
}  // namespace qor
