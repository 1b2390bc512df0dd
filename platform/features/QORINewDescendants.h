#pragma once
// Children of a feature by family: each attribute that holds components is one, "_FtrList" where none is named. A
// family that does not exist yet is made when it is named.
#include "features/QORISpecObject.h"

class QORINewDescendants : public QORBaseUnknown {
  QOR_INTERFACE(QORINewDescendants, QORBaseUnknown, "5120fe94-4d5c-11d2-ade8-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual void AppendChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
  virtual void AppendChild(const QORISpecObject_var& child) = 0;
  virtual void PrependChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
  virtual void PrependChild(const QORISpecObject_var& child) = 0;
  virtual void InsertChildInFamily(const QORISpecObject_var& child, int position, const QORUnicodeString& family) = 0;
  virtual void InsertChild(const QORISpecObject_var& child, int position) = 0;
  virtual void RemoveChild(const QORISpecObject_var& child) = 0;

  virtual int GetPositionInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
  virtual int GetPosition(const QORISpecObject_var& child) = 0;
  virtual void MoveChild(const QORISpecObject_var& child, int position) = 0;
  virtual QORISpecObject_var GetChildInFamily(int position, const QORUnicodeString& family) = 0;
  virtual QORISpecObject_var GetChild(int position) = 0;
  virtual int GetNumberOfChildrenInFamily(const QORUnicodeString& family) = 0;
  virtual int GetNumberOfChildren() = 0;

  virtual void GetDirectChildrenInFamily(const char* interfaceName, QORListValQORISpecObject_var& children,
                                         const QORUnicodeString& family) = 0;
  virtual void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;
  virtual void GetAllChildrenInFamily(const char* interfaceName, QORListValQORISpecObject_var& children,
                                      const QORUnicodeString& family) = 0;
  virtual void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;  // deepest first

  virtual QORUnicodeString GetFamilyOfChild(const QORISpecObject_var& child) = 0;
  virtual void ListFamilies(QORListValQORUnicodeString& families) = 0;
  virtual void ChangeFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
};
QOR_HANDLE(QORINewDescendants)
