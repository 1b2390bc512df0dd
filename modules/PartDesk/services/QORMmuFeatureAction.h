#pragma once
// Does to a feature what the user asked for, and writes it into the execution log as a call on the part.
#include "features/QORISpecObject.h"

class QORMmuFeatureAction {
 public:
  enum Mode { Perform = 2, Record = 4 };  // combined

  explicit QORMmuFeatureAction(QORBaseUnknown* object) : feature(QORBaseUnknown_var(object)) {}

  // All answer 0, also when the object cannot do it.
  int Activate(int mode);
  int Inactivate(int mode);
  int DefineInWorkObject(int mode);  // makes it the current feature of its part

 private:
  void Write(const char* method);
  QORISpecObject_var feature;
};
