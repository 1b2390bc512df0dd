#include "TagCore/model/MarkerContainer.h"
#include "TagCore/model/attributes.h"
#include "TagCore/model/catalog.h"
#include "TagLink/interfaces/QORIVMKURLPersistent.h"
#include "features/QORIFollower.h"
#include "neighbours/assembly/left_behind.h"
#include "products/QORIProduct.h"
#include "system/catalogs.h"

// What a tree shows below a component is there only while the product is open: the component behind it is stored, and
// has the same hyperlinks wherever it stands.
static QORBaseUnknown_var Stored(const QORBaseUnknown_var& element) {
  QORIProduct_var product = element, above = product ? product->FatherOf() : nullptr;
  QORIProduct_var component = above ? product->ComponentIn(above->ReferenceOf()) : nullptr;
  return component ? QORBaseUnknown_var(component) : element;
}

class QORVMKURLPersistentImpl : public qor::Answers<qor::Object, QORIVMKURLPersistent> {
  QOR_CLASS(QORVMKURLPersistentImpl, QORBaseUnknown)

  QORISpecObject_var AddUrl(QORBaseUnknown_var element) override {
    if (!GetUrlContainer()) return nullptr;
    QORISpecObject_var startUp =
        markers::NeedStartUp("QORVMKUrlStartUp", "QORVMKUrlFeat", QORIVMKURLLink::ClassName(), {});
    QORIVMKURLLink_var made = container.Make(startUp, name);
    if (made) made->SetElement(Stored(element));
    return made;
  }

  QORIVMKURLLink_var GetUrl(QORILinkableObject_var element) override {
    if (!CanHaveUrl(element)) return nullptr;
    QORIVMKURLLink_var found = Find(element);
    return found ? found : QORIVMKURLLink_var(AddUrl(element));
  }

  int HasUrl(QORILinkableObject_var element) override { return CanHaveUrl(element) && Find(element); }

  void RemoveUrl(QORBaseUnknown_var hyperlink) override { markers::Remove(hyperlink); }

  QORIContainer_var GetUrlContainer() override { return container.Need(GetImpl()); }

  int GetUrlLinkSize(QORILinkableObject_var element) override {
    QORIVMKURLLink_var found = CanHaveUrl(element) ? Find(element) : nullptr;
    return found ? found->GetUrlListSize() : 0;
  }

 private:
  // An object that other documents cannot name has no hyperlinks.
  static bool CanHaveUrl(const QORILinkableObject_var& element) {
    return element && !element->GetName_B(QORILinkableObject::StoredName).empty();
  }

  QORIVMKURLLink_var Find(const QORILinkableObject_var& element) {
    QORILinkableObject_var stored = Stored(element);
    QORIContainer_var all = GetUrlContainer();
    if (!all) return nullptr;
    for (const auto& member : all->ListMembers(QORIVMKURLLink::ClassName())) {
      QORIVMKURLLink_var hyperlink = member;
      if (QORILinkableObject_var(qor::Take(hyperlink->GetElement())) == stored) return hyperlink;
    }
    return nullptr;
  }

  MarkerContainer container{"VMKUrlContainer", "Hyperliens"};
  const QORUnicodeString name = QORMsgCatalog::BuildMessage("QORVMKUrl", "URL.Text");
};
QOR_REGISTER(QORVMKURLPersistentImpl, DataExtension, "Marker", "QORProduct", "QORProcess")
QOR_ANSWERS(QORVMKURLPersistentImpl, QORIVMKURLPersistent)

class QORVMKURLFollower : public qor::Answers<qor::Object, QORIFollower> {
  QOR_CLASS(QORVMKURLFollower, QORBaseUnknown)

  // As far as its product shows the object.
  void Follow(const QORBaseUnknown_var& copy) override {
    const QORIVMKURLLink_var hyperlink = GetImpl();
    const QORBaseUnknown_var object = Stored(copy);
    const bool isNew = !(QORBaseUnknown_var(qor::Take(hyperlink->GetElement())) == object);
    if (isNew && FindInProduct(object, hyperlink)) hyperlink->SetElement(object);
    neighbours::TellLost(copy, [hyperlink] {
      const bool isLost = !hyperlink->IsNull() && !FindObjectInProduct(hyperlink);
      return isLost ? QORListValQORBaseUnknown_var{hyperlink} : QORListValQORBaseUnknown_var();
    });
  }
};
QOR_REGISTER(QORVMKURLFollower, DataExtension, "Marker", "QORVMKUrlFeat")
QOR_ANSWERS(QORVMKURLFollower, QORIFollower)
