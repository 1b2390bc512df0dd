// The document of a library: one container with the library, its families and their materials.
#include <memory>

#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "features/QORICatalogManager.h"
#include "features/QORIContainer.h"
#include "features/QORIDocEvents.h"
#include "features/QORIDocRoots.h"
#include "features/QORInit.h"
#include "features/clipboard/QORFormat.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecDocument.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "knowledge/outside/QORIMaterialFeature.h"

using materials::Field, materials::Keys;

class QORMatDocument : public qor::Answers<QORSpecDocument, QORInit, QORIDocRoots, QORIMaterialDocument> {
  QOR_CLASS(QORMatDocument, QORSpecDocument)
  void Init(int destroyExistingData) override;
  QORBaseUnknown* GetRootContainer(const char* interfaceName) override;
  QORListValQORBaseUnknown_var* GiveDocRoots() override;
  void FeedDocRoots(QORListValQORBaseUnknown_var* roots) override;
  QORILibraryFeature* GetRootFeature() override;
  void Reset() override;

 private:
  QORIContainer_var Container() { return qor::Take(GetRootContainer(QORIContainer::ClassName())); }

  QORILibraryFeature_var Library() { return qor::Take(GetRootFeature()); }

  QORILibraryFeature_var FindLibrary();
  void OpenLiterals(const QORIContainer_var& container);
  void BeforeUndoRedoCB(const char*, void*, QORNotification* notification, void*, long);
  void UndoRedoCB(const char*, void*, QORNotification* notification, void*, long);

  QORILibraryFeature_var root;
  materials::Lifetime lifetime{"QORMatDocument"};
};
QOR_REGISTER(QORMatDocument, DataExtension, "Material", "QORMaterial")
QOR_ANSWERS(QORMatDocument, QORInit)
QOR_ANSWERS(QORMatDocument, QORIDocRoots)
QOR_ANSWERS(QORMatDocument, QORIPersistent)
QOR_ANSWERS(QORMatDocument, QORIMaterialDocument)

// What happens to a material climbs to its family and to the library, where views listen. Connections are not stored.
static void RestoreConnections(const QORISpecObject_var& library) {
  if (!library) return;
  Field families(library, Keys::GetKeyRootFamilyList);
  materials::ConnectAll(families);
  for (int i = 1; i <= families.Size(); ++i) {
    Field members(families.Feature(i), Keys::GetKeyFamilyMaterialList);
    materials::ConnectAll(members);
    for (int j = 1; j <= members.Size(); ++j)
      materials::ConnectAll({members.Feature(j), Keys::GetKeyMaterialApplicativeSpecList});
  }
}

void QORMatDocument::Init(int destroyExistingData) {
  materials::Trace("(QORMatDocument::Init) ", std::to_string(destroyExistingData).c_str(), "\n");
  Document().BeginWork();
  QORIContainer_var container = Container();
  if (container) {
    RestoreConnections(Library());
    for (auto& material : container->ListMembers(QORIMaterialFeature::ClassName()))
      for (auto& support : materials::SupportsOf(material)) materials::Redraw(support);  // it may have been missing
  } else {
    container = ZALVOCreateRootContainer(&Document(), "QORMaterialCont", QORIContainer::ClassName(), "QORFeatCont");
    Reset();
  }
  if (container) OpenLiterals(container);
  for (const char* format : {"QORMaterialCont", "AsMaterialLink", "QORDrwCont"}) SpecBindNativeFormat(format, "");
  if (QORIDocEvents_var events = GetImpl()) {
    AddCallback(this, GetImpl(), events->GetAfterUndoRedoEvent(), &QORMatDocument::UndoRedoCB);
    AddCallback(this, GetImpl(), events->GetBeforeUndoRedoEvent(), &QORMatDocument::BeforeUndoRedoCB);
  }
}

void QORMatDocument::OpenLiterals(const QORIContainer_var& container) {
  QORICatalogManager_var catalogs = container;
  QORBaseUnknown_var literals = catalogs ? catalogs->OpenCatalog("Literals.feat", QORIContainer::ClassName()) : nullptr;
  if (QORICkeParmFactory_var factory = literals) factory->Prepare();
}

QORBaseUnknown* QORMatDocument::GetRootContainer(const char* interfaceName) {
  materials::Trace("(QORMatDocument::GetRootContainer) ", interfaceName, "\n");
  return Document().GetRootContainer(interfaceName);
}

// --- The root ---

// One without family is no root, and none is made in its place.
QORILibraryFeature_var QORMatDocument::FindLibrary() {
  QORIContainer_var container = Container();
  if (!container) {
    materials::Trace("(QORMatDocument::GetRootFeature) ERROR: Root container not found!\n");
    return nullptr;
  }
  auto libraries = container->ListMembers(QORILibraryFeature::ClassName());
  for (QORILibraryFeature_var library : libraries)
    if (library->GetFamilyCount()) return library;
  if (libraries.Size()) return nullptr;

  QORIFeatureFactory_var factory = container;
  if (factory) return factory->CreateFeature(materials::Message("NewLibrary", "Library"), "LibraryFeature");
  materials::Trace("(QORMatDocument::GetRootFeature) ERROR: Factory not found in Root container!\n");
  return nullptr;
}

QORILibraryFeature* QORMatDocument::GetRootFeature() {
  if (!root) root = FindLibrary();
  if (root) root->AddRef();
  return root;
}

static QORISpecObject_var MakeLabelled(const QORIFeatureFactory_var& factory, const char* name, const char* otherwise,
                                       const char* type, Field::Accessor accessor) {
  QORISpecObject_var made = factory->CreateFeature(materials::Message(name, otherwise), type);
  materials::LabelByName(made, accessor);
  return made;
}

void QORMatDocument::Reset() {
  QORIFeatureFactory_var factory = Container();
  if (!factory) {
    materials::Trace("(QORMatDocument::Reset) ERROR: Factory not found in Root container!\n");
    return;
  }
  QORISpecObject_var library = Library();
  if (!library) return;
  QORISpecObject_var family =
      MakeLabelled(factory, "NewFamily", "New Family", "FamilyFeature", Keys::GetKeyFamilyLabel);
  Field families(library, Keys::GetKeyRootFamilyList);
  families.access->SetSpecObject(families.key, family);
  QORISpecObject_var material =
      MakeLabelled(factory, "NewMaterial", "New Material", "MaterialFeature", Keys::GetKeyMaterialLabel);
  PaintIcon(material);
  Field members(family, Keys::GetKeyFamilyMaterialList);
  members.access->SetSpecObject(members.key, material);
  RestoreConnections(library);
}

QORListValQORBaseUnknown_var* QORMatDocument::GiveDocRoots() {
  materials::Trace("(QORMatDocument::GiveDocRoots) returning families\n");
  auto* roots = new QORListValQORBaseUnknown_var;
  QORILibraryFeature_var library = Library();
  for (int i = 1; library && i <= library->GetFamilyCount(); ++i)
    if (QORIFamilyFeature_var family = qor::Take(library->GetFamily(i))) roots->Append(family->GetImpl());
  return roots;
}

void QORMatDocument::FeedDocRoots(QORListValQORBaseUnknown_var*) {
  materials::Trace("(QORMatDocument::FeedDocRoots) NOT IMPLEMENTED!\n");
}

// --- Undo and redo ---

static void RefreshSupportsOf(const QORBaseUnknown_var& feature) {
  if (!QORIMaterialFeature_var(feature)) return;
  for (auto& support : materials::SupportsOf(feature)) materials::Refresh(support);
}

void QORMatDocument::BeforeUndoRedoCB(const char*, void*, QORNotification* notification, void*, long) {
  for (auto& feature : qor::TouchedBy(notification)) {
    if (!feature || QORILibraryFeature_var(feature)) continue;  // it stays, and so do the views on it
    if (QORIModelEvents_var events = feature) {
      QORDelete gone(feature);
      events->Dispatch(gone);
    }
    RefreshSupportsOf(feature);
  }
}

// Views read a whole library anew, so that nobody else has to be told. What a removal disconnected may be back.
void QORMatDocument::UndoRedoCB(const char*, void*, QORNotification* notification, void*, long) {
  RestoreConnections(root);
  auto touched = qor::TouchedBy(notification);
  for (auto& feature : touched) {
    if (!feature) continue;
    if (QORILibraryFeature_var(feature)) return materials::TellModified(feature);
    RefreshSupportsOf(feature);
  }
  for (auto& feature : touched)
    if (feature) materials::TellModified(feature);
}
