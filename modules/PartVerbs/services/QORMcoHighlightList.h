#pragma once
// Objects that are shown in the highlighted set of the current editor for as long as they are held here.
#include "system/component.h"
#include "system/lists.h"

class QORMcoHighlightList {
 public:
  QORMcoHighlightList() = default;

  ~QORMcoHighlightList() { Clear(); }

  QORMcoHighlightList(const QORMcoHighlightList&) = delete;

  int Set(const QORListValQORBaseUnknown_var& objects);  // in place of those before; answers their number
  void Clear();

 private:
  QORListValQORBaseUnknown_var held;
};
