// Documents of products.
#include <algorithm>
#include <filesystem>
#include <set>

#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "features/documents/files.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "features/records/catalogs.h"
#include "knowledge/QORIParmRestore.h"
#include "products/QORIAsmPiecesFactory.h"
#include "products/QORIProduct.h"
#include "products/model.h"
#include "products/services.h"
#include "system/at_load.h"
#include "system/files.h"

static const char RootContainer[] = "QORProdCont", RootMark[] = "IsRoot";

class QORPrdDocument : public qor::Answers<qor::Object, QORInit, QORIDocRoots> {
  QOR_CLASS(QORPrdDocument, QORBaseUnknown)

  void Init(int) override {
    if (Document().IsNull()) features::RefuseFile("Gone", Document().GetStorageName().ToUtf8());
    Document().BeginWork();
    QORIContainer_var container = Find();
    bool isNew = !container;
    if (isNew) container = ZALVOCreateRootContainer(&Document(), RootContainer, "QORIContainer", "QORFeatCont");
    PrdInitContainerForPrdStructure(container);
    if (!isNew) return Restore();
    std::string name = std::filesystem::path(qor::NativePath(Document().GetDisplayName())).stem().string();
    QORListValQORBaseUnknown_var roots{QORIAsmPiecesFactory_var(container)->CreateProduct(name, 1, nullptr)};
    FeedDocRoots(&roots);
  }

  QORBaseUnknown* GetRootContainer(const char* interfaceName) override {
    return Document().GetRootContainer(interfaceName);
  }

  QORListValQORBaseUnknown_var* GiveDocRoots() override {
    auto* roots = new QORListValQORBaseUnknown_var;
    for (auto& product : Products())
      if (QORIProperty_var(product)->is_property_defined(RootMark)) roots->Append(product);
    return roots;
  }

  void FeedDocRoots(QORListValQORBaseUnknown_var* roots) override {
    for (auto& product : Products())
      if (!roots || !roots->Locate(product)) QORIProperty_var(product)->delete_property(RootMark);
    for (int i = 1; roots && i <= roots->Size(); ++i)
      if (QORIProperty_var properties = (*roots)[i]) properties->define_property(RootMark, short(1));
  }

 private:
  // What depends on parameters listens to them again. Without a root there is nothing that people could work on.
  void Restore() {
    if (!qor::RootsOf(&Document()).Size()) features::RefuseFile("Damaged", Document().GetStorageName().ToUtf8());
    for (auto& member : std::vector(Document().compound->containers))
      if (QORIContainer_var container = QORBaseUnknown_var(&*member))
        for (QORIParmRestore_var object : container->ListMembers(QORIParmRestore::ClassName())) object->Restore();
  }

  QORDocument& Document() const { return *static_cast<QORDocument*>(GetImpl()); }

  QORIContainer_var Find() const {
    return QORICompoundContainer_var(Document().GetCompoundContainer())->GetContainer(RootContainer);
  }

  // References: the roots are among them.
  QORListValQORBaseUnknown_var Products() const {
    QORListValQORBaseUnknown_var references;
    if (features::Container* container = features::ContainerOf(Find()))
      for (products::Feature* startUp : container->startUps)
        if (products::RecordOf(startUp) && &products::ReferenceOf(*startUp) == startUp) references.Append(startUp);
    return references;
  }
};
QOR_REGISTER(QORPrdDocument, DataExtension, "QORProductStructure1", "QORProduct", "QORProcess")
QOR_ANSWERS(QORPrdDocument, QORInit)
QOR_ANSWERS(QORPrdDocument, QORIDocRoots)

// Only open documents are shown. Components within the same document lead on to others.
static void AddShown(products::Feature& reference, std::set<const products::Feature*>& passed,
                     QORDocument::Documents& shown) {
  if (!passed.insert(&reference).second) return;
  for (products::Feature* component : products::ComponentsOf(reference)) {
    products::Feature& below = products::ReferenceOf(*component);
    if (below.container->document == reference.container->document)
      AddShown(below, passed, shown);
    else
      shown.emplace_back(QORDocument::Of(&below));
  }
}

static QORDocument::Documents ListShown(QORDocument& document) {
  features::Session::Quiet opensNothing;
  std::set<const products::Feature*> passed;
  QORDocument::Documents shown;
  for (const auto& root : qor::RootsOf(&document))
    if (products::Feature* product = products::RecordOf(root)) AddShown(*product, passed, shown);
  return shown;
}

// A part or assembly is called as the file that it is saved in: an assembly tells its parts and their variants apart by
// that. One that people gave a name of its own keeps it, as does what stands for a product of another document. This
// belongs to saving, and is no step to undo. False when nothing was called so.
static bool PassName(QORDocument& document, const QORUnicodeString& from, const QORUnicodeString& to) {
  features::Journal::Pause pause;
  bool isPassed = false;
  for (auto& container : document.compound->containers)
    for (features::Feature* feature : container->FindNamed(from)) {
      if (feature->father || feature->Own(products::Attribute().source)) continue;
      feature->SetNames(to, false, feature->displayName);
      if (QORIRedrawEvent_var trees = qor::Unknown(feature)) trees->Redraw();
      isPassed = true;
    }
  for (QORIProduct_var root : qor::RootsOf(&document)) {
    QORIProduct_var reference = root ? root->ReferenceOf() : nullptr;
    QORISpecObject_var feature = reference;
    const bool isIdentified = reference && reference->GetIdentifierText() == from;
    const bool isShown = reference && feature->GetDisplayName() == from;
    if (isIdentified) reference->SetIdentifierText(to);
    if (isShown) feature->SetDisplayName(to);
    if (QORIRedrawEvent_var trees = root) trees->Redraw();
    isPassed |= isIdentified || isShown;
  }
  return isPassed;
}

QOR_AT_LOAD {
  QORDocument::EnterContents(ListShown);
  QORDocument::EnterNaming(PassName);
};
