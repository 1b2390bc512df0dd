#pragma once
// Reserved.
#include "system/component.h"

class QORIParentChildren : public QORBaseUnknown {
 public:
  virtual void Reserved1() = 0;
  virtual void Reserved2() = 0;
};
