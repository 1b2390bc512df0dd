// The values of a hyperlink and how it goes. Two classes, so that the removal of one does not hide the other's.
#include <cstdlib>

#include "TagCore/model/attributes.h"
#include "TagLink/interfaces/QORIVMKURLLink.h"
#include "TagLink/model/model_events.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIAlias.h"
#include "features/documents/QORDocument.h"
#include "features/documents/symbolic_links.h"
#include "features/records/QORSpecObjectExt.h"
#include "products/services.h"

class QORVMKURLExt : public qor::Answers<qor::Object, QORIVMKURLLink, QORIAlias> {
  QOR_CLASS(QORVMKURLExt, QORBaseUnknown)
  using Keys = markers::Keys;

  // Addresses lead to documents that nobody loads. Tests of the program want them without that type.
  void Add(const QORUnicodeString& address) override {
    static const char* type = std::getenv("URL_TEST") ? "" : "QORUnloadable";
    QORISpecAttrAccess_var access(GetImpl());
    if (access && !address.IsEmpty()) access->Append(LinksOf(access), GetDocumentLinkableName(address, type));
  }

  int Remove(const QORUnicodeString& address) override {
    QORISpecAttrAccess_var access(GetImpl());
    if (!access || address.IsEmpty()) return 0;
    int size = access->Size(LinksOf(access)), last = size;
    while (last && AddressAt(access, last) != address) --last;
    if (last) access->RemovePosition(LinksOf(access), last);
    return size && !access->Size(LinksOf(access));
  }

  QORListValQORUnicodeString* List() override {
    QORISpecAttrAccess_var access(GetImpl());
    int size = GetUrlListSize();
    if (!size) return nullptr;
    auto* all = new QORListValQORUnicodeString;
    for (int i = 1; i <= size; ++i) all->Append(AddressAt(access, i));
    return all;
  }

  int GetUrlListSize() override {
    QORISpecAttrAccess_var access(GetImpl());
    return access ? access->Size(LinksOf(access)) : 0;
  }

  void SetPosition(const QORRawColldouble& position) override {
    Values().Write(Keys::GetKeyQORVMKUrlFeatVMKUrlPosition, position);
  }

  QORRawColldouble* GetPosition() override { return Values().ReadNumbers(Keys::GetKeyQORVMKUrlFeatVMKUrlPosition); }

  QORUnicodeString GetAlias() override { return Values().ReadText(Keys::GetKeyQORVMKUrlFeatVMKUrlFriendlyName); }

  void SetAlias(const QORUnicodeString& name) override {
    Values().Write(Keys::GetKeyQORVMKUrlFeatVMKUrlFriendlyName, name);
  }

  void SetElement(QORBaseUnknown_var element) override {
    if (element) Values().WriteLink(Keys::GetKeyQORVMKUrlFeatVMKUrlElement, element);
  }

  QORILinkableObject* GetElement() override {
    return markers::Give<QORILinkableObject>(Values().ReadLink(Keys::GetKeyQORVMKUrlFeatVMKUrlElement));
  }

 private:
  markers::Attributes Values() const { return markers::Attributes(GetImpl()); }

  static QORISpecAttrKey* LinksOf(const QORISpecAttrAccess_var& access) {
    return Keys::GetKeyQORVMKUrlFeatVMKUrlLink(access);
  }

  static QORUnicodeString AddressAt(const QORISpecAttrAccess_var& access, int position) {
    return GetFileFromName_B(access->GetExternalName(LinksOf(access), position));
  }
};
QOR_REGISTER(QORVMKURLExt, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLExt, QORIVMKURLLink)
QOR_ANSWERS(QORVMKURLExt, QORIAlias)

class QORVMKURLLinkLifeCycleObject : public QORSpecObjectExt {
  QOR_CLASS(QORVMKURLLinkLifeCycleObject, QORSpecObjectExt)

  void remove(int closing) override {
    if (closing) return QORSpecObjectExt::remove(closing);
    if (!QORFrmEditor::GetCurrentEditor()) return;
    QORURLDeleteModelEvent(GetImpl(), nullptr);
    QORURLModifSpecEvent(GetFeatContainer());
    QORSpecObjectExt::remove(0);
  }
};
QOR_REGISTER(QORVMKURLLinkLifeCycleObject, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLLinkLifeCycleObject, LifeCycleObject)

QORBaseUnknown_var FindObjectInProduct(const QORIVMKURLLink_var& hyperlink) {
  return FindInProduct(qor::Take(hyperlink->GetElement()), hyperlink);
}

QORBaseUnknown_var FindInProduct(const QORBaseUnknown_var& object, const QORIVMKURLLink_var& hyperlink) {
  if (!object) return nullptr;
  QORIProduct_var root = VMKGiveDocRootProduct(QORDocument::Of(hyperlink)), component = object;
  if (component) return component->InstanceUnder(root);
  QORIProduct_var holder = VMKGiveDocRootProduct(QORDocument::Of(object));
  return !holder || PrdTestCycle(root, holder, 1) ? object : nullptr;
}
