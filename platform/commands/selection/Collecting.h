#pragma once
// A panel waits for objects that people select. As long as this lives, a double click on one chooses it, too, and does
// not open it. Where they gather several, each click adds one or takes it away, as with Ctrl, and a click beside them
// changes nothing. A panel may also show there what it edits, and wait for nothing.
#include <functional>

#include "features/paths/QORPathElement.h"

class QORCSO;

namespace qor {
class Collecting {
 public:
  using Test = std::function<bool(QORPathElement&)>;

  enum Count { One, Several, None };

  explicit Collecting(const QORCSO* selection, Count count = None, Test suits = nullptr);
  ~Collecting();
  Collecting(const Collecting&) = delete;

  static const Collecting* In(const QORCSO& selection);  // several; null: each click chooses anew
  static bool Holds(const QORCSO& selection);            // what is selected is there for a panel, not to be taken away
  static bool Awaits(const QORCSO& selection, QORPathElement* path);
  static bool Lacks(const QORCSO& selection, QORPathElement* path);  // and nothing of that kind is selected yet

  bool Suits(QORPathElement* path) const { return path && suits && suits(*path); }

 private:
  const QORCSO* selection;  // compared, never followed
  Count count;
  Test suits;
};
}  // namespace qor
