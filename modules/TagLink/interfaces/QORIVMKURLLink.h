#pragma once
// The addresses of one object of the model, with the name and the place of their symbol.
#include "features/QORILinkableObject.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIVMKURLLink : public QORBaseUnknown {
  QOR_INTERFACE(QORIVMKURLLink, QORBaseUnknown, "879e7820-ce55-0000-0280-020cc3000000", "Marker")
  // Its property that tells which component was clicked, as PrdDescribeWay names it: several may show the object.
  static constexpr char Way[] = "WayToComponent";

  virtual void Add(const QORUnicodeString& address) = 0;
  virtual int Remove(const QORUnicodeString& address) = 0;  // the last one like it; 1 when none is left then
  // Lists are new, for the caller. Null without addresses.
  virtual QORListValQORUnicodeString* List() = 0;
  virtual int GetUrlListSize() = 0;
  // x, y and z in space; then the same as the component saw it, which may move.
  virtual void SetPosition(const QORRawColldouble& position) = 0;
  virtual QORRawColldouble* GetPosition() = 0;
  virtual QORUnicodeString GetAlias() = 0;
  virtual void SetAlias(const QORUnicodeString& name) = 0;
  virtual void SetElement(QORBaseUnknown_var element) = 0;
  virtual QORILinkableObject* GetElement() = 0;  // one reference for the caller; null when it was deleted
};
QOR_HANDLE(QORIVMKURLLink)

// Its object, where the product of the hyperlink shows it. Null when it was deleted, and also when only the component
// or sub-assembly that it stands in was removed there: then its own file still has it.
QORBaseUnknown_var FindObjectInProduct(const QORIVMKURLLink_var& hyperlink);
QORBaseUnknown_var FindInProduct(const QORBaseUnknown_var& object, const QORIVMKURLLink_var& hyperlink);  // any other
