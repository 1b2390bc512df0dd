#pragma once
// What the specification tree shows of the objects of a part: their aliases, and for most of them no children. Derived
// classes list children.
#include "features/QORISpecObject.h"
#include "tree/QORINavigateObject.h"

class QORPrtGraphNavigId : public qor::Object {
  QOR_CLASS(QORPrtGraphNavigId, QORBaseUnknown)
  virtual QORListValQORUnicodeString* GetIdentificators();
};

class QORPrtGraphNavig : public qor::Answers<QORPrtGraphNavigId, QORINavigateObject> {
  QOR_CLASS(QORPrtGraphNavig, QORPrtGraphNavigId)

  QORListValQORUnicodeString* GetIdentificators() override { return QORPrtGraphNavigId::GetIdentificators(); }

  QORListValQORBaseUnknown_var* GetChildren() override { return new QORListValQORBaseUnknown_var; }

 protected:
  // The feature that the attribute holds, if any.
  void AddSpecAttribute(QORListValQORBaseUnknown_var& children, const QORUnicodeString& attribute) const;
  // The direct children of the type, in order.
  void AddAggregatedElement(QORListValQORBaseUnknown_var& children, const char* type) const;
};

namespace qor {
bool IsShownInTree(const QORBaseUnknown_var& object);  // as its display status says
// Features that serve others and never stand in the tree.
bool IsInnerFeature(const QORISpecObject_var& feature, std::initializer_list<const char*> types);
}  // namespace qor
