#pragma once
// One entry of a list of parents and children. Nothing here implements or calls it: it stands for other applications.
#include "system/component.h"

class QORIParentChildren : public QORBaseUnknown {
 public:
  virtual void Reserved1() = 0;
  virtual void Reserved2() = 0;
};
