#pragma once
// Children of a feature in its list "_FtrList". Positions count from 1; listings extend the list they are given.
#include "features/QORISpecObject.h"

class QORIDescendants : public QORBaseUnknown {
  QOR_INTERFACE(QORIDescendants, QORBaseUnknown, "089573fd-5632-502c-a219-e8836ddc9b23", "QORObjectSpecsModeler")
  virtual void AppendChild(const QORISpecObject_var& child) = 0;
  virtual void PrependChild(const QORISpecObject_var& child) = 0;
  virtual void InsertChild(const QORISpecObject_var& child, int position) = 0;  // from 2 on; others change nothing
  virtual void RemoveChild(const QORISpecObject_var& child) = 0;                // deletes it
  virtual int GetPosition(const QORISpecObject_var& child) = 0;
  virtual void MoveChild(const QORISpecObject_var& child, int position) = 0;
  virtual QORISpecObject_var GetChild(int index) = 0;
  virtual int GetNumberOfChildren() = 0;
  virtual void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;
  virtual void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;  // deepest first
};
QOR_HANDLE(QORIDescendants)

namespace qor {
// What stands below any object, as a list to go through.
inline QORListValQORISpecObject_var ChildrenOf(const QORBaseUnknown_var& object,
                                               const char* interfaceName = QORISpecObject::ClassName()) {
  QORListValQORISpecObject_var children;
  if (QORIDescendants_var father = object) father->GetDirectChildren(interfaceName, children);
  return children;
}

inline QORListValQORISpecObject_var DescendantsOf(const QORBaseUnknown_var& object,
                                                  const char* interfaceName = QORISpecObject::ClassName()) {
  QORListValQORISpecObject_var descendants;
  if (QORIDescendants_var father = object) father->GetAllChildren(interfaceName, descendants);
  return descendants;
}

// Whether the feature is the other one, or lies somewhere below it.
inline bool IsWithin(QORISpecObject_var feature, const QORISpecObject_var& other) {
  while (feature && !(feature == other)) feature = feature->GetFather();
  return !!feature;
}
}  // namespace qor
