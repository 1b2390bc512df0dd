#pragma once
// Children of a feature by family: each attribute that holds components is one, "_FtrList" where none is named. A
// family that does not exist yet is made when it is named.
#include "features/QORISpecObject.h"

class QORINewDescendants : public QORBaseUnknown {
  QOR_INTERFACE(QORINewDescendants, QORBaseUnknown, "3d7742bc-36c7-5f97-897f-a333ca0a459d", "QORObjectSpecsModeler")
  virtual void AppendChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
  virtual void AppendChild(const QORISpecObject_var& child) = 0;
  virtual void PrependChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
  virtual void PrependChild(const QORISpecObject_var& child) = 0;
  virtual void InsertChildInFamily(const QORISpecObject_var& child, const QORUnicodeString& family, int position) = 0;
  virtual void InsertChild(const QORISpecObject_var& child, int position) = 0;
  virtual void RemoveChild(const QORISpecObject_var& child) = 0;
  virtual int GetPositionInFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
  virtual int GetPosition(const QORISpecObject_var& child) = 0;
  virtual void MoveChild(const QORISpecObject_var& child, int position) = 0;
  virtual QORISpecObject_var GetChildInFamily(int index, const QORUnicodeString& family) = 0;
  virtual QORISpecObject_var GetChild(int index) = 0;
  virtual int GetNumberOfChildrenInFamily(const QORUnicodeString& family) = 0;
  virtual int GetNumberOfChildren() = 0;
  virtual void GetDirectChildrenInFamily(const char* interfaceName, const QORUnicodeString& family,
                                         QORListValQORISpecObject_var& children) = 0;
  virtual void GetDirectChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;
  virtual void GetAllChildrenInFamily(const char* interfaceName, const QORUnicodeString& family,
                                      QORListValQORISpecObject_var& children) = 0;
  virtual void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) = 0;
  virtual QORUnicodeString GetFamilyOfChild(const QORISpecObject_var& child) = 0;
  virtual QORListValQORUnicodeString ListFamilies() = 0;
  virtual void ChangeFamily(const QORISpecObject_var& child, const QORUnicodeString& family) = 0;
};
QOR_HANDLE(QORINewDescendants)
