#include "FinishModel/shared/model.h"

#include <memory>

#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISymbolicLink.h"
#include "features/QORIUserId.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "neighbours/materials/density.h"
#include "panels/main_window.h"
#include "scene/images/QORPixelImage.h"
#include "system/catalogs.h"

namespace materials {
QORUnicodeString Message(const char* key, const char* otherwise) {
  QORUnicodeString text = QORMsgCatalog::BuildMessage("QORMatMaterial", key);
  return text.IsEmpty() ? QORUnicodeString(otherwise) : text;
}

void Tell(const char* name, const QORUnicodeString& text, const QORUnicodeString& title, unsigned long style) {
  if (qor::MainWindow()) qor::ShowBox(name, style, text, title);
}

void TellWholePart(const QORIMaterialSupport_var& support) {
  const QORUnicodeString name = qor::AliasOf(support);
  qor::TellUser(QORMsgCatalog::BuildMessage("QORMatMaterial", "WholePart", &name, 1));
}

// --- Labels ---

void DefineIdentifier(const QORBaseUnknown_var& feature, const Field& label) {
  if (label.IsValued()) QORIProperty_var(feature)->define_property("Identifier", label.Text());
}

void LabelByName(const QORISpecObject_var& feature, Field::Accessor accessor) {
  Field label(feature, accessor);
  if (label.IsDefined()) label.access->SetString(label.key, feature->GetName());
  DefineIdentifier(feature, label);
}

void WriteLabel(const QORISpecObject_var& feature, Field::Accessor accessor, const QORUnicodeString& label) {
  QORIProperty_var(feature)->define_property("Identifier", label);
  Field field(feature, accessor);
  if (!field.IsDefined() || (field.IsValued() && field.Text() == label)) return;
  field.access->SetString(field.key, label);
  TellModified(feature);
}

// --- Notices ---

void TellModified(const QORBaseUnknown_var& object) {
  QORIModelEvents_var events = object;
  if (!events) return;
  QORModify notice(object->GetImpl(), QORModify::ClassId(), 1);
  events->Dispatch(notice);
}

void Connect(const QORBaseUnknown_var& to, const QORBaseUnknown_var& from) {
  if (QORIModelEvents_var events = to; events && from) events->ConnectTo(from->GetImpl());
}

void Disconnect(const QORBaseUnknown_var& to, const QORBaseUnknown_var& from) {
  if (QORIModelEvents_var events = to; events && from) events->DeconnectFrom(from->GetImpl());
}

void ConnectAll(const Field& list) {
  for (int i = 1; i <= list.Size(); ++i) Connect(list.access, list.Feature(i));
}

void DisconnectAll(const Field& list) {
  for (int i = 1; i <= list.Size(); ++i) Disconnect(list.access, list.Feature(i));
}

// --- Who carries a material ---

QORListValQORISpecObject_var UsersOf(const QORBaseUnknown_var& material) {
  QORListValQORISpecObject_var users;
  QORILinkableObject_var linkable = material;
  QORISymbolicLink_var link = linkable ? linkable->GetSymbolicLink() : nullptr;
  if (link)
    for (auto& pointing : link->GetInverseLinks())
      if (QORIPositionedMaterial_var(pointing)) users.Append(pointing);
  return users;
}

QORListValQORBaseUnknown_var SupportsOf(const QORBaseUnknown_var& material) {
  QORListValQORBaseUnknown_var supports;
  for (auto& user : UsersOf(material))
    if (QORIMaterialSupport_var support = user->GetFather(); support && !supports.Locate(support))
      supports.Append(support);
  return supports;
}

QORListValQORBaseUnknown_var MakeWayOn(const QORIMaterialSupport_var& support) {
  QORIPositionedMaterial_var present = qor::Take(support->GetMaterial());
  if (!present) return {};
  if (auto* editor = QORFrmEditor::GetCurrentEditor()) editor->GetISO()->RemoveElement(present->GetImpl());
  QORIMaterialFeature_var material = qor::Take(present->GetMaterial());
  QORListValQORBaseUnknown_var others = material ? SupportsOf(material) : QORListValQORBaseUnknown_var();
  others.RemoveValue(support);
  return others;
}

void Redraw(const QORBaseUnknown_var& object) {
  if (QORIRedrawEvent_var node = object) node->Redraw();
}

void Refresh(const QORBaseUnknown_var& support) {
  Redraw(support);
  TellModified(support);
}

// --- Where materials are kept ---

QORIContainer_var MaterialContainer(const QORBaseUnknown_var& anyObject, bool make) {
  static const char name[] = "MaterialDataCont";
  QORDocument* document = QORDocument::Of(anyObject);
  QORICompoundContainer_var all = document ? document->GetCompoundContainer() : nullptr;
  if (!all) return nullptr;
  QORIContainer_var found = all->GetContainer(name);
  QORIFactoryOfContainers_var factory = all;
  if (found || !make || !factory) return found;
  QORIContainer_var made = factory->CreateContainer("QORMaterialCont", QORIContainer::ClassName(), "QORFeatCont");
  if (QORIUserId_var identifier = made) identifier->SetUserId(name);
  return made;
}

QORISpecObject_var MakePositioned(const QORIContainer_var& container) {
  QORIFeatureFactory_var factory = container;
  return factory ? factory->CreateFeature("PositionedMaterial", "PositionedMaterial") : nullptr;
}

bool Lay(const QORIMaterialFeature_var& material, const QORIMaterialSupport_var& support,
         const QORIContainer_var& container) {
  if (!HasIcon(material)) return false;
  QORIPositionedMaterial_var positioned = MakePositioned(container);
  if (!positioned) return false;
  positioned->SetMaterial(material);
  if (support->SetMaterial(positioned)) {
    const QORUnicodeString name = material->GetLabel();
    if (!neighbours::DensityOf(material))
      qor::TellUser(QORMsgCatalog::BuildMessage("QORMatMaterial", "WithoutDensity", &name, 1));
    return true;
  }
  positioned->SetMaterial(nullptr);  // takes a copy along
  RemoveFeature(positioned);
  return false;
}

void RemoveFeature(const QORBaseUnknown_var& feature) {
  if (LifeCycleObject_var life = feature) life->remove(0);
}

bool HasIcon(const QORIMaterialFeature_var& material) {
  return material && std::unique_ptr<QORPixelImage>(material->GetIcon());
}

bool IsInLibrary(const QORBaseUnknown_var& object) {
  return !!QORIMaterialDocument_var(QORBaseUnknown_var(QORDocument::Of(object)));
}
}  // namespace materials
