#include "SceneModel/navigator/view_model.h"

#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/journal/Journal.h"
#include "features/notices/notices.h"
#include "features/startups.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QOR3DBagRep.h"
#include "scene/QORI2dVMKGeoVisu.h"
#include "scene/QORIVMKGeoVisu.h"
#include "scene/QORIVMKViewModel.h"
#include "scene/displays/QORExtIVisu.h"

// Documents store instances, so these names are a file format.
static const char Container[] = "VMKViewModelCont", Catalog[] = "QORVMKViewModel.feat", Type[] = "VMKViewModel",
                  Objects[] = "Objects";
static const qor::CatalogBuilder builder(Catalog, [](const QORIContainer_var& catalog) {
  CreateStartUp(Type, Type, QORISpecObject::ClassName(), catalog, "", nullptr)
      ->AddAttribute(Objects, tk_list, tk_specobject, sp_NEUTRAL);
});

static QORIContainer_var FindContainer(const QORDocument_var& document) {
  QORICompoundContainer_var compound = document ? document->GetCompoundContainer() : nullptr;
  return compound ? compound->GetContainer(Container) : nullptr;
}

QORBaseUnknown_var navigator::FindViewModel(const QORDocument_var& document) {
  QORIContainer_var container = FindContainer(document);
  if (!container) return nullptr;
  for (const auto& found : container->ListMembers(QORIVMKViewModel::ClassName())) return found->GetImpl();
  return nullptr;
}

// No step of the user: undo would leave windows without it.
QORBaseUnknown_var navigator::MakeViewModel(const QORDocument_var& document) {
  features::Journal::Pause pause;
  QORIContainer_var container = FindContainer(document);
  QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
  if (!container) container = factory->CreateContainer(Container, QORIContainer::ClassName(), "QORFeatCont");
  QORICatalogManager_var(container)->OpenCatalog(Catalog, QORIContainer::ClassName());
  QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), Type, Type, container);
  return qor::Take(startUp->Instanciate("View", container, 0));
}

void navigator::Redraw(const QORBaseUnknown_var& viewModel) {
  QORIModelEvents_var events = viewModel;
  if (!events) return;
  QORModify change(viewModel, QORModify::ClassId());
  events->Dispatch(change);
}

class QORVMKViewModel : public qor::Answers<qor::Object, QORIVMKViewModel> {
  QOR_CLASS(QORVMKViewModel, QORBaseUnknown)

  void AddObject(QORBaseUnknown_var object) override {
    QORISpecAttrAccess_var access(GetImpl());
    if (!object || !access) return;
    access->Append(access->GetKey(Objects), object);
    navigator::Redraw(GetImpl());
  }
};
QOR_REGISTER(QORVMKViewModel, DataExtension, "Navigator", "VMKViewModel")
QOR_ANSWERS(QORVMKViewModel, QORIVMKViewModel)

// ---- displays: all objects, in space and over a view

namespace {
template <class Bag>
class ViewDisplay : public QORExtIVisu {
 public:
  QORRep* BuildRep() override {
    auto* bag = new Bag(GetImpl());
    QORISpecAttrAccess_var access(GetImpl());
    QORISpecAttrKey_var key = access->GetKey(Objects);
    for (int i = 1; i <= access->Size(key); ++i)
      if (QORIVisu* display = GetDisplayOf(access->GetSpecObject(key, i)))
        if (QORRep* shown = display->GetRep()) bag->AddChild(shown);
    return bag;
  }

  // A text in space has no picture over the view, which holds it, too.
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override { return BuildLookWithin(path, reps); }
};
}  // namespace

class QORVMKViewModelVisu : public ViewDisplay<QOR3DBagRep> {
  QOR_CLASS(QORVMKViewModelVisu, QORExtIVisu)
};
QOR_REGISTER(QORVMKViewModelVisu, DataExtension, "Navigator", "VMKViewModel")
QOR_DISPLAYS(QORVMKViewModelVisu, QORIVMKGeoVisu)

class QORVMKViewModel2DVisu : public ViewDisplay<QOR2DBagRep> {
  QOR_CLASS(QORVMKViewModel2DVisu, QORExtIVisu)
};
QOR_REGISTER(QORVMKViewModel2DVisu, DataExtension, "Navigator", "VMKViewModel")
QOR_DISPLAYS(QORVMKViewModel2DVisu, QORI2dVMKGeoVisu)
