// Addresses as documents of earlier versions keep them: in a list on the object itself.
#include "TagLink/interfaces/QORIURLLink.h"
#include "TagLink/interfaces/QORIURLLinkable.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"

class QORURLSpecObject : public qor::Answers<qor::Object, QORIURLLinkable> {
  QOR_CLASS(QORURLSpecObject, QORBaseUnknown)

  int HasOldLinks() override {
    QORISpecAttribute_var links = OldLinks();
    return links ? links->Size() : 0;
  }

  QORUnicodeString GetOldLinks(int keep) override {
    QORISpecAttribute_var links = OldLinks();
    if (!links) return "";
    QORISpecAttrAccess_var access(GetImpl());
    QORIURLLink_var first = access->GetExternal(access->GetKey(Attribute), 1);
    QORUnicodeString address = first ? first->GetStringReference() : "";
    if (!keep) QORISpecObject_var(GetImpl())->RemoveAttribute(links);
    return address;
  }

 private:
  static constexpr const char* Attribute = "URLLinks";

  QORISpecAttribute_var OldLinks() const {
    QORISpecObject_var feature(GetImpl());
    return feature ? feature->GetAttribute(Attribute) : nullptr;
  }
};
QOR_REGISTER(QORURLSpecObject, CodeExtension, "Marker", "QORSpecObject", "QORElement")
QOR_ANSWERS(QORURLSpecObject, QORIURLLinkable)
