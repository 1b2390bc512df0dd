#pragma once
// A value that is a list: of integers, of features it refers to or of features it owns. A class derived from this one
// overrides the operations of its kind and leaves those of the others, which have no storage then.
#include "features/QORISpecObject.h"
#include "features/early/QOREarlyData.h"

class QOREasyEarlyData : public QOREarlyData {
 public:
  int GetSizeInBytes() const override { return RealMemCost(sizeof(QOREasyEarlyData)); }

  void Erase() override { delete this; }

  // 1: attributes with this value are lists of that kind.
  virtual int IntegerAsList() const { return 0; }

  virtual int SpecObjectAsList() const { return 0; }

  virtual int ComponentAsList() const { return 0; }

  // The storage of a new value.
  virtual void AllocateInteger() {}

  virtual void AllocateSpecObject() {}

  virtual void AllocateComponent() {}

  // The stored list itself, or null. 0: the value is of another kind.
  virtual int GetIntegerListRef(int*& values, int& count) const;
  virtual int GetSpecObjectListRef(QORListValQORISpecObject_var*& list) const;
  virtual int GetComponentListRef(QORListValQORISpecObject_var*& list) const;

  // The value takes the list over. It does not free the former one.
  virtual void SetIntegerListRef(int*, int) {}

  virtual void SetSpecObjectListRef(QORListValQORISpecObject_var*) {}

  virtual void SetComponentListRef(QORListValQORISpecObject_var*) {}

 protected:
  // Constructors of derived classes call it: no base reaches what they override.
  void AllocateAll();
  // Gives the copy lists of its own, in place of those that it shares with this value.
  void CopyLists(QOREasyEarlyData& copy, QOREarlySpecAttr* owner, int mode) const;
};
