#pragma once
// A cursor that walks the features of a part in the order in which they were built: the features of a body in turn, and
// those of a body that an operation takes in, then that body, just before the operation. After the main body its first
// feature comes again. Previous retraces Next.
#include "features/QORISpecObject.h"

class QORMuiModelScaner {
 public:
  explicit QORMuiModelScaner(const QORISpecObject_var& feature);

  QORISpecObject_var GetCurrent() const { return current; }

  int SetCurrent(const QORISpecObject_var& feature);
  QORISpecObject_var BackToStart();
  QORISpecObject_var Last();
  QORISpecObject_var Next();
  QORISpecObject_var Previous();  // empty when nothing was found: the cursor stays

 private:
  QORISpecObject_var First() const;  // leaf of the body that the cursor is in
  QORISpecObject_var PreviousSibling() const;
  int LoadChildren(const QORISpecObject_var& object);
  QORISpecObject_var Neighbour(const QORISpecObject_var& object, int step) const;

  QORISpecObject_var start, current;
  QORListValQORISpecObject_var children;  // of that body, in order
};
