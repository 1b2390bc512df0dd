#include "scene/tests/Nodes.h"

#include "features/QORICatalogManager.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "scene/QOR3DBagRep.h"

static const qor::CatalogBuilder catalog("SceneTest.feat", [](const QORIContainer_var& container) {
  CreateStartUp("SceneNode", "SceneNode", "QORISpecObject", container, "", nullptr)
      ->AddAttribute("Children", tk_list, tk_component, sp_NEUTRAL);
});
QOR_REGISTER(NodeVisu, DataExtension, "Test", "SceneNode")
QOR_DISPLAYS(NodeVisu, QORI3DGeoVisu)

QORRep* NodeVisu::BuildRep() {
  ++built;
  if (whileBuilt) whileBuilt();
  if (!shown) return nullptr;
  auto* bag = new QOR3DBagRep;
  if (body) bag->AddChild(GetDisplayOf(body)->GetRep());
  for (const auto& child : QORISpecObject_var(GetImpl())->ListComponents())
    if (QORIVisu* display = GetDisplayOf(child)) bag->AddChild(display->GetRep());
  return bag;
}

int NodeVisu::ModifyRep(const QORNotification& notice) {
  ++modified;
  if (whileModified) whileModified();
  return QORExtIVisu::ModifyRep(notice);
}

QORISpecObject_var MakeNode(const QORIContainer_var& container, const QORISpecObject_var& father) {
  QORICatalogManager_var(container)->OpenCatalog("SceneTest.feat", "QORIContainer");
  QORISpecObject_var startUp = FindStartUp("QORISpecObject", "SceneNode", "SceneNode", container);
  QORISpecObject_var made = qor::Take(startUp->Instanciate("", container, 0));
  QORISpecAttrAccess_var attributes(father);
  if (father) attributes->Append(attributes->GetKey("Children"), made);
  return made;
}

NodeVisu& Visu(const QORISpecObject_var& node) {
  auto* face = dynamic_cast<qor::DisplayFace<QORI3DGeoVisu>*>(QORI3DGeoVisu_var(node).Get());
  return static_cast<NodeVisu&>(face->Self());
}
