#pragma once
// A move is a copy whose original goes. Containers that answer this leave nothing behind that served the original
// alone, and lead over who stands on it, as a sketch on a plane or a chamfer on a boss, if the copy is theirs too.
#include <functional>

#include "system/component.h"
#include "system/lists.h"

class QORISuccession : public QORBaseUnknown {
  QOR_INTERFACE(QORISuccession, QORBaseUnknown, "3c1b5d52-9a0e-4a0b-8a43-6a2f0f6f7e11", "QORObjectSpecsModeler")
  // Before the originals go. Each has its copy at the same position. Once they have gone, the answer is called: an
  // error when somebody cannot follow.
  virtual std::function<void()> LeadOver(const QORListValQORBaseUnknown_var& originals,
                                         const QORListValQORBaseUnknown_var& copies) = 0;
};
QOR_HANDLE(QORISuccession)
