#pragma once
// One object that is shown in the highlighted set of the current editor for as long as it is held here.
#include "system/component.h"

class QORMcoHighlight {
 public:
  QORMcoHighlight() = default;

  ~QORMcoHighlight() { Clear(); }

  QORMcoHighlight(const QORMcoHighlight&) = delete;

  void Set(QORBaseUnknown* object);  // in place of the one before; null: none
  int Clear();                       // references left on the object, 0 when there was none

 private:
  QORBaseUnknown* held = nullptr;
};
