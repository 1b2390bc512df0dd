// Keeps the trees and bodies of a part in step with the settings.
#include "PartDesk/interfaces/QORIMmuInit.h"
#include "PartDesk/navigation/QORPartEditorSettings.h"
#include "PartDesk/services/change_notices.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartPrefs/settings/QORMMSelectSettings.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORSpecRoot.h"
#include "tree/QORINavigNodeCtrl.h"
#include "tree/QORNavigController.h"

class QORMechPartMmuInit : public qor::Answers<QOREventSubscriber, QORIMmuInit> {
  QOR_CLASS(QORMechPartMmuInit, QOREventSubscriber)
  int Init() override;

 private:
  void RedrawNode(const char*, void*, QORNotification*, void*, long);
  void PassSynchroMode(const char*, void*, QORNotification*, void*, long);
  void RedrawBodies(const char*, void*, QORNotification*, void*, long);
  void FoldShapes(const char*, void*, QORNotification*, void*, long);

  int subscribed = 0;
};
QOR_REGISTER(QORMechPartMmuInit, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartMmuInit, QORIMmuInit)

int QORMechPartMmuInit::Init() {
  if (std::exchange(subscribed, 1) || !QORIPrtPart_var(GetImpl())) return 0;
  auto* tree = QORMMTreeViewSettings::GetTreeViewSettings();
  for (auto* event : {tree->VisuTool(), tree->VisuConstraint(), tree->VisuRef(), tree->VisuParameter(),
                      tree->VisuRelation(), tree->VisuExternal()})
    AddCallback(tree, event, &QORMechPartMmuInit::RedrawNode);
  AddCallback(tree, tree->VisuLocalTool(), &QORMechPartMmuInit::RedrawBodies);
  AddCallback(tree, tree->CollapseSketch(), &QORMechPartMmuInit::FoldShapes);
  auto* selection = QORMMSelectSettings::GetSelectSettings();
  AddCallback(selection, selection->SynchroUpdate(), &QORMechPartMmuInit::PassSynchroMode);
  for (const char* event : {QORSpecRoot::UpdateEvent, QORSpecRoot::UpdateStampEvent})
    AddCallback(GetImpl(), event, &QORMechPartMmuInit::RedrawNode);
  return 0;
}

void QORMechPartMmuInit::RedrawNode(const char*, void*, QORNotification*, void*, long) {
  if (QORIRedrawEvent_var trees = GetImpl()) trees->Redraw();
}

void QORMechPartMmuInit::PassSynchroMode(const char*, void*, QORNotification*, void*, long) {
  int mode = QORMMSelectSettings::GetSelectSettings()->GetSynchroUpdateMode();
  if (QORIMfContextualPart_var part = GetImpl()) part->PropagateSynchroMode(&mode);
}

void QORMechPartMmuInit::RedrawBodies(const char*, void*, QORNotification*, void*, long) {
  for (const auto& body : qor::DescendantsOf(GetImpl(), QORIMechanicalTool::ClassName())) {
    QORIMechanicalVisu_var display = body;
    QORIModelEvents_var events = body;
    QORMuiModifySolid change(body);
    if (display && display->GetVisuOnOff() && events) events->Dispatch(change);
  }
}

// New nodes ask for the setting themselves. In the order of building, the shape before it hangs below each shape, in
// place of its sketch.
void QORMechPartMmuInit::FoldShapes(const char*, void*, QORNotification*, void*, long) {
  if (QORPartEditorSettings::ReadMode() == QORPartEditorSettings::Historical) return;
  int closed = QORMMTreeViewSettings::GetTreeViewSettings()->GetCollapseSketch();
  for (const auto& shape : qor::DescendantsOf(GetImpl(), QORIShapeFeatureBody::ClassName()))
    for (QORNavigController* tree : QORNavigController::ControllerList())
      if (tree->GetBox() && !QORIPrtBooleanOperation_var(shape))
        for (const QORINavigNodeCtrl_var node : tree->GetAssociatedElements(shape)) node->SetClosed(closed);
}
