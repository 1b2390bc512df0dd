#include "PartDesk/states/QORPrtPanelStateCmd.h"

#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/change_notices.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "system/processes.h"

template <class Notice>
void QORPrtPanelStateCmd::Announce() {
  QORISpecObject_var edited = GiveMyFeature();
  QORIModelEvents_var events = edited;
  if (!events) return;
  Notice notice(edited);
  events->Dispatch(notice);
}

void QORPrtPanelStateCmd::InitOnce() {
  if (!std::exchange(initialised, 1)) InitAction(nullptr);
}

void QORPrtPanelStateCmd::BuildGraph() {
  uiTrace("QORMMUIStateCommand::BuildGraph");
  InitOnce();
  QORMMUIPanelStateCmd::BuildGraph();
}

unsigned char QORPrtPanelStateCmd::EnterFirstStateAction(void* data) {
  uiTrace("QORMMUIStateCommand::EnterFirstStateAction");
  InitOnce();
  return QORMMUIPanelStateCmd::EnterFirstStateAction(data);
}

// What a contextual feature is built on: its edges are picked there.
static QORISpecObject_var ShapeBefore(const QORISpecObject_var& feature) {
  QORIShapeFeatureBody_var shape = feature;
  QORISpecObject_var previous = shape ? QORISpecObject_var(shape->GetPreviousShape()) : QORISpecObject_var();
  if (previous) return previous;
  QORISpecAttrAccess_var access = feature;
  QORISpecAttrKey_var key = QORKeySetMechMod::GetKeyMechanicalShapeFeatureResultIN(access);
  return key ? access->GetSpecObject(key) : QORISpecObject_var();
}

unsigned char QORPrtPanelStateCmd::InitAction(void*) {
  uiTrace("InitAction");
  QORTimer timer;
  timer.Start();
  previousCurrent = GetCurrentFeature();
  savedPath = QORMMUIServices::UIActivePath();
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Defining);
  QORISpecObject_var edited = GiveMyFeature();
  if (QORIShapeFeatureProperties_var properties = edited) {
    bool isContextual = properties->IsAContextualFeature();
    uiTrace(isContextual ? "   Objet precedent en objet courant" : "   Objet de travail en objet courant");
    if (QORISpecObject_var current = isContextual ? ShapeBefore(edited) : edited) SetCurrentFeature(current);
  }
  SetActiveObject(edited);
  Announce<QORMuiAppendConstraint>();
  uiTrace(" TOTAL InitAction TIME : ", int(timer.GetElapsedTime()), " ms");
  return 1;
}

void QORPrtPanelStateCmd::SetActiveObject(QORBaseUnknown* object) {
  savedPath = QORMMUIServices::UIActivePath();
  QORMMUIStateCommand::SetActiveObject(object);
}

// The command updates while it is built.
void QORPrtPanelStateCmd::UpdateModel() {
  new QORPrtUpdateCom(GiveMyFeature(), 1, GetMode(), 0, QORPrtUpdateCom::RunsAtOnce);
}

unsigned char QORPrtPanelStateCmd::OkAction(void* data) {
  uiTrace("OKAction");
  QORTimer timer;
  timer.Start();
  UpdateModel();
  uiTrace(" MODEL UPDATE TIME: ", int(timer.GetElapsedTime()), " ms");
  uiTrace(" TOTAL OK PART1 TIME : ", int(timer.GetElapsedTime()), " ms");
  return QORMMUIPanelStateCmd::OkAction(data);
}

unsigned char QORPrtPanelStateCmd::ApplyAction(void* data) {
  uiTrace("ApplyAction");
  UpdateModel();
  return QORMMUIPanelStateCmd::ApplyAction(data);
}

void QORPrtPanelStateCmd::GiveBack() {
  if (previousCurrent) SetCurrentFeature(previousCurrent);
  if (GetEditor()) GetEditor()->SetActivePath(savedPath);
}

unsigned char QORPrtPanelStateCmd::CancelAction(void* data) {
  uiTrace("CancelAction");
  GiveBack();
  EmptySO();
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Normal);
  Announce<QORMuiRemoveConstraint>();
  return QORMMUIPanelStateCmd::CancelAction(data);
}

unsigned char QORPrtPanelStateCmd::UpdateOKAction(void* data) {
  uiTrace("UpdateOKAction -> start");
  UpdateIcons();
  GiveBack();
  Announce<QORMuiRemoveConstraint>();
  QORMMUIEditMode::Get()->SetMode(QORMMUIEditMode::Normal);
  if (QORISpecObject_var edited = GiveMyFeature()) qor::Take(AddInCSO(edited));
  return QORMMUIPanelStateCmd::UpdateOKAction(data);
}

unsigned char QORPrtPanelStateCmd::UpdateKOAction(void* data) {
  uiTrace("UpdateKOAction");
  return QORMMUIPanelStateCmd::UpdateKOAction(data);
}
