#pragma once
// The root objects of a document.
#include "system/component.h"
#include "system/lists.h"

class QORIDocRoots : public QORBaseUnknown {
  QOR_INTERFACE(QORIDocRoots, QORBaseUnknown, "cb33e98b-47a7-5f4b-80d0-f30753941758", "QORObjectModelerBase")
  virtual QORListValQORBaseUnknown_var* GiveDocRoots() = 0;  // a new list for the caller
  virtual void FeedDocRoots(QORListValQORBaseUnknown_var* roots) = 0;
};
QOR_HANDLE(QORIDocRoots)

namespace qor {
inline QORListValQORBaseUnknown_var RootsOf(const QORBaseUnknown_var& document) {
  QORIDocRoots_var holder = document;
  return TakeList(holder ? holder->GiveDocRoots() : nullptr);
}
}  // namespace qor
