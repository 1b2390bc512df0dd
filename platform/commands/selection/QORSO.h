#pragma once
// An ordered set of objects, mostly paths, each once. Positions count from 1.
#include <unordered_map>
#include <vector>

#include "features/paths/QORPathElement.h"

class QORSO : public qor::Object {
  QOR_CLASS(QORSO, QORBaseUnknown)

  int GetSize() const { return int(members.size()); }

  QORBaseUnknown* operator[](int position) const;  // borrowed; null outside
  // The object nearest the leaf of the element at that position that answers the interface; empty when none does.
  QORBaseUnknown_var Search(int position, const char* interfaceName) const;

  // 1 when the set changed. With notify 0 the change is told later, by DispatchChange.
  int AddElement(QORBaseUnknown* element, int notify = 1);
  int RemoveElement(QORBaseUnknown* element, int notify = 1);
  void Empty(int notify = 1);
  int IsMember(QORBaseUnknown* element) const;  // paths are compared by their objects

  void DispatchChange();  // tells the changes collected
  // Once followed elements were renewed, also those that are the same as another one now.
  void RemoveDeadElements(bool areRenewed = false);

 protected:
  virtual void Tell() {}

  virtual void Mirror(QORBaseUnknown*, int /*added*/, int /*notify*/) {}

 private:
  struct Member {
    QORBaseUnknown_var element;
    const void* place;
  };

  int Changed(int notify);
  QORBaseUnknown* Find(QORBaseUnknown* element) const;  // the equal one in the set
  void TakeOut(QORBaseUnknown* member);

  std::vector<Member> members;
  std::unordered_multimap<const void*, QORBaseUnknown*> byPlace;  // thousands can be selected at once
  bool changed = false;
};
QOR_DECLARE(QORSO)
