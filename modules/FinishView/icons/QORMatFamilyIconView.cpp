#include "FinishView/icons/QORMatFamilyIconView.h"

#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QORIDialogIconView.h"
#include "scene/QORIWindowIconView.h"
#include "scene/displays/QORRepPath.h"
#include "scene/displays/QORVisManager.h"

QOR_REGISTER(QORMatFamilyIconView, Implementation, "MaterialUI")

QORRep* QORMatFamilyIconView::BuildRep() {
  auto* bag = new QOR2DBagRep;
  QORIFamilyFeature_var family = GetImpl();
  for (int i = 1; i <= family->GetMaterialCount(); ++i) {
    QORIMaterialFeature_var material = qor::Take(family->GetMaterial(i));
    if (QORRep* icon = QORVisManager::GetVisManager()->GetChildRep(material, GetInterfaceId())) bag->AddChild(icon);
  }
  return bag;
}

// The family itself has no look: only icons light up.
int QORMatFamilyIconView::BuildHighlightLook(QORPathElement& path, QORRepPath& reps) {
  QORBaseUnknown* child = path.GetFollowingElement();
  auto* manager = QORVisManager::GetVisManager();
  if (!child || !manager->GetChildRep(child, GetInterfaceId())) {
    reps.Clear();
    return 0;
  }
  reps.AddRep(GiveRep());
  return manager->BuildChildHighlightLook(child, GetInterfaceId(), path, reps);
}

int QORMatFamilyIconView::DecodeGraphic(QORRepPath& picked, QORPathElement& path) {
  QORILibraryFeature_var library = qor::Take(QORIFamilyFeature_var(GetImpl())->GetLibrary());
  if (library) path.AddChildElement(library->GetImpl());
  return QORExtIVisu::DecodeGraphic(picked, path);
}

// A family can stand in a dialog and in a window at once, each time with a representation of its own.
class QORMatFamilyDialogIconView : public QORMatFamilyIconView {
  QOR_CLASS(QORMatFamilyDialogIconView, QORMatFamilyIconView)
};
QOR_REGISTER(QORMatFamilyDialogIconView, DataExtension, "MaterialUI", "FamilyFeature")
QOR_DISPLAYS(QORMatFamilyDialogIconView, QORIDialogIconView)

class QORMatFamilyWindowIconView : public QORMatFamilyIconView {
  QOR_CLASS(QORMatFamilyWindowIconView, QORMatFamilyIconView)
};
QOR_REGISTER(QORMatFamilyWindowIconView, DataExtension, "MaterialUI", "FamilyFeature")
QOR_DISPLAYS(QORMatFamilyWindowIconView, QORIWindowIconView)
