#include "TagCore/model/MarkerContainer.h"

#include "TagCore/model/catalog.h"
#include "TagCore/model/model_events.h"
#include "features/LifeCycleObject.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIModelEvents.h"
#include "features/QORIUserId.h"
#include "features/clipboard/QORFormat.h"

const QORIContainer_var& MarkerContainer::Need(const QORBaseUnknown_var& document) {
  if (!container && !std::exchange(searched, true)) Find(document);
  return container;
}

void MarkerContainer::Find(const QORBaseUnknown_var& document) {
  QORICompoundContainer_var compound = markers::GetCompoundContainer(document);
  if (!compound) return;
  // Displays and trees show it below the first root.
  QORBaseUnknown_var root = qor::RootsOf(document).First();
  container = compound->GetContainer(identifier);
  if (container) {
    if (QORIModelEvents_var events = root) events->ConnectTo(container);
    return;
  }
  QORIFactoryOfContainers_var factory = compound;
  if (!factory) return;
  container = factory->CreateContainer(type, QORIContainer::ClassName(), "QORFeatCont");
  QORIUserId_var(container)->SetUserId(identifier);
  SpecBindNativeFormat(type, nullptr);
  if (root) QORMarkerCreateModelEvent(container, root);
  QORMarkerModifSpecEvent(container);
}

QORBaseUnknown_var MarkerContainer::Make(const QORISpecObject_var& startUp, const QORUnicodeString& name) const {
  return container && startUp ? qor::Take(startUp->Instanciate(name, container, 0)) : nullptr;
}

void markers::Remove(QORBaseUnknown* marker) {
  if (LifeCycleObject_var life = QORBaseUnknown_var(marker)) life->remove(0);
}
