#include "features/documents/QORElementAdhesion.h"

#include <algorithm>
#include <ranges>

#include "features/QORICompoundContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORIPersistStorage.h"
#include "features/QORISpecObject.h"
#include "features/QORIStoredProjectFlag.h"
#include "features/QORIUserId.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecContStream.h"
#include "features/documents/links.h"
#include "system/dictionary.h"
#include "system/events.h"

QOR_REGISTER(QORElementAdhesion, DataExtension, "QORObjectModelerBase")

using features::Container;
using features::Feature;
using features::Ref;

Container& QORElementAdhesion::Record() const { return dynamic_cast<Container&>(*GetImpl()); }

// Asking a member for something, or removing it, may bring or take others: they are walked as they stand now.
static std::vector<Ref<Feature>> FeaturesOf(const Container& container) {
  std::vector<Ref<Feature>> features;
  features.reserve(container.features.size());
  for (auto& [number, feature] : container.features) features.push_back(feature);
  return features;
}

QORListValQORBaseUnknown_var QORElementAdhesion::ListMembers(const char* interfaceName) {
  QORListValQORBaseUnknown_var members;
  const GUID* interfaceId = qor::FindInterface(interfaceName);  // once, not for each member
  if (!interfaceId) return members;
  auto add = [&](auto* member) {
    void* face = nullptr;
    if (member->IsNull() || member->QueryInterface(*interfaceId, &face) != S_OK) return;
    members.Append(qor::Take(static_cast<QORBaseUnknown*>(face)));
  };
  for (auto& feature : FeaturesOf(Record())) add(&*feature);
  for (auto& container : std::vector(Record().containers)) add(&*container);
  return members;
}

HRESULT QORElementAdhesion::ListMembersHere(const char* interfaceName, QORListValQORBaseUnknown_var& members) {
  members = ListMembers(interfaceName);
  return S_OK;
}

QORBaseUnknown_var QORElementAdhesion::CreateContainer(const QORUnicodeString& type, const char* interfaceName,
                                                       const QORUnicodeString& supertype) {
  auto* document = static_cast<QORDocument*>(Record().document);
  if (!document) return {};
  return qor::Take(document->AddContainer(Record(), type, supertype).QueryInterface(interfaceName));
}

// Members go through their own removal, the last first; components go with their fathers.
void QORElementAdhesion::remove(int closing) {
  Ref<Container> self(&Record());
  if (self->closed) return;
  GetDefaultCallbackManager(self)->DispatchCallbacks(QORSpecContStream::EvtRemoveContainer());
  for (auto& member : std::vector(self->containers) | std::views::reverse)
    if (LifeCycleObject_var life = &*member) life->remove(closing);
  for (auto& feature : FeaturesOf(*self) | std::views::reverse)
    if (LifeCycleObject_var life = &*feature; life && !feature->father) life->remove(closing);
  if (self->parent) std::erase(self->parent->containers, self);
  if (self->document) self->document->SetChanged();
  self->Close();
}

// What containers answer whose own types say nothing else.
class QORDefaultContainer : public qor::Answers<QORElementAdhesion, QORICompoundContainer, QORIUserId,
                                                QORIStoredProjectFlag, QORIPersistStorage, QORINamingContext> {
  QOR_CLASS(QORDefaultContainer, QORElementAdhesion)

  QORIContainer_var GetContainer(const QORUnicodeString& name) override {
    auto& members = Record().containers;
    auto found = std::ranges::find_if(members, [&](auto& member) { return member->userId == name; });
    if (found == members.end() || name.IsEmpty())
      found = std::ranges::find_if(members, [&](auto& member) { return name == member->type->name.c_str(); });
    return found == members.end() ? QORIContainer_var() : QORIContainer_var(&**found);
  }

  void SetUserId(const QORUnicodeString& identifier) override { Record().userId = identifier; }

  QORUnicodeString GetUserId() override { return Record().userId; }

  QORListValQORUnicodeString GetStoredFlags() override {
    QORListValQORUnicodeString flags;
    for (auto& flag : Record().projectFlags) flags.Append(flag);
    return flags;
  }

  int IsLoadingOrClosing() override {
    auto* document = Record().document;
    return document && (document->loading || document->closing);
  }

  int GetContextKind() override { return 0; }

  QORBaseUnknown* ResolveConnector(const _SEQUENCE_octet& identifier, int, const char* interfaceName) override {
    Feature* feature = features::FindByIdentifier(Record(), identifier);
    return feature ? feature->QueryInterface(interfaceName) : nullptr;
  }

  QORListValQORBaseUnknown_var ListConnectors() override { return ListMembers("QORISpecObject"); }

  int CountConnectors() override { return int(Record().features.size()); }

  _SEQUENCE_octet GetContextName() override { return {}; }

  bool IsComplete() override { return true; }

  bool IsReadable() override { return true; }
};
QOR_REGISTER(QORDefaultContainer, CodeExtension, "QORObjectModelerBase", "QORContainer")
QOR_ANSWERS(QORDefaultContainer, QORIContainer)
QOR_ANSWERS(QORDefaultContainer, QORIFactoryOfContainers)
QOR_ANSWERS(QORDefaultContainer, LifeCycleObject)
QOR_ANSWERS(QORDefaultContainer, QORICompoundContainer)
QOR_ANSWERS(QORDefaultContainer, QORIUserId)
QOR_ANSWERS(QORDefaultContainer, QORIStoredProjectFlag)
QOR_ANSWERS(QORDefaultContainer, QORIPersistStorage)
QOR_ANSWERS(QORDefaultContainer, QORINamingContext)
