#pragma once
// Answered by objects that are not picked as what their place in the tree says. QORPoolPathElement has that place.
#include "system/component.h"

class QORPathElement;

class QORINavigateObjectModify : public QORBaseUnknown {
  QOR_INTERFACE(QORINavigateObjectModify, QORBaseUnknown, "cc2ca39e-cdef-5e84-b765-a57ddcb686c7", "Tree")
  // A new path for the caller, or null for the one of the tree. Flag 0: a click picks nothing.
  virtual QORPathElement* DecodeSentCommand(int& flag) = 0;
};
QOR_HANDLE(QORINavigateObjectModify)
