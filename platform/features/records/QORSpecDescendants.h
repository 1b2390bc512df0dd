#pragma once
// Children of a feature by the common rules. A type with rules of its own derives from this class and overrides the
// protected operations.
#include "features/QORIDescendants.h"
#include "features/QORINewDescendants.h"

namespace features {
class Feature;
}

class QORSpecDescendants : public qor::Answers<qor::Object, QORIDescendants, QORINewDescendants> {
  QOR_CLASS(QORSpecDescendants, QORBaseUnknown)
  void AppendChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) override;
  void AppendChild(const QORISpecObject_var& child) override;
  void PrependChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) override;
  void PrependChild(const QORISpecObject_var& child) override;
  void InsertChildInFamily(const QORISpecObject_var& child, int position, const QORUnicodeString& family) override;
  void InsertChild(const QORISpecObject_var& child, int position) override;
  void RemoveChild(const QORISpecObject_var& child) override;
  int GetPositionInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) override;
  int GetPosition(const QORISpecObject_var& child) override;
  void MoveChild(const QORISpecObject_var& child, int position) override;
  QORISpecObject_var GetChildInFamily(int index, const QORUnicodeString& family) override;
  QORISpecObject_var GetChild(int index) override;
  int GetNumberOfChildrenInFamily(const QORUnicodeString& family) override;
  int GetNumberOfChildren() override;
  void GetDirectChildrenInFamily(const char* interfaceName, QORListValQORISpecObject_var& children,
                                 const QORUnicodeString& family) override;
  void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override;
  void GetAllChildrenInFamily(const char* interfaceName, QORListValQORISpecObject_var& children,
                              const QORUnicodeString& family) override;
  void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override;
  QORUnicodeString GetFamilyOfChild(const QORISpecObject_var& child) override;
  void ListFamilies(QORListValQORUnicodeString& families) override;
  void ChangeFamily(const QORISpecObject_var& child, const QORUnicodeString& family) override;

 protected:
  virtual QORBaseUnknown_var GetNamingFather();  // names of new children are numbered below it: the document's root

  virtual void OnAdded(const QORISpecObject_var&) {}

  virtual void OnRemoved(const QORISpecObject_var&) {}

  virtual void OnMoved(const QORISpecObject_var&) {}

  [[noreturn]] virtual void Fail(const char* text);  // raises the error with this text

 private:
  int GetFamily(const QORUnicodeString& family);  // the number of its name; made when missing
  int GetRole(const QORISpecObject_var& child);   // 0 without one
  void Add(const QORISpecObject_var& child, const QORUnicodeString& family, int position, const char* taken);
  features::Feature& Record() const;
};
