#pragma once
// The place in the tree of the node that the user is acting on, from the root down to it.
#include "features/paths/QORPathElement.h"

class QORPoolPathElement {
 public:
  static QORPathElement* GetCurrent();  // borrowed; null when there is none

  // For who passes an action on: the place lasts as long as this object.
  explicit QORPoolPathElement(const QORPathElement& path);
  ~QORPoolPathElement();
  QORPoolPathElement(const QORPoolPathElement&) = delete;

 private:
  QORPathElement path;
  QORPoolPathElement* const outer;
};
