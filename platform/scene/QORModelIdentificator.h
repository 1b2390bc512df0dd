#pragma once
// What a representation stands for. It holds no reference: a display ends the identification of its representation when
// it dies; whoever identifies another one ends that himself.
#include "system/component.h"

class QORModelIdentificator {
 public:
  QORModelIdentificator(QORBaseUnknown* object = nullptr) : object(object ? object->GetImpl() : nullptr) {}

  QORBaseUnknown* GetObject() const { return object; }  // borrowed, always the implementation

 private:
  QORBaseUnknown* object;
};
