#include "PartDesk/workshop/QORMmuWorkshopServices.h"

#include "PartDesk/interfaces/QORIWorkbenchAssociate.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMmuFeatureAction.h"
#include "PartDesk/workshop/QORMMUICmdHeaderManager.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIDescendants.h"

QORMMUICmdHeaderManager* QORMmuWorkshopServices::Manager() const { return QORMMUICmdHeaderManager::Of(editor); }

// ---- what editors remember

int QORMmuWorkshopServices::StoreAssociatedWorkbench(const QORString& name) {
  workshopTrace("StoreAssociatedWorkbench ", name.CastToCharPtr());
  return Manager() ? Manager()->SetAssociatedWorkbench(name) : 0;
}

int QORMmuWorkshopServices::GetAssociatedWorkbench(QORString& name) {
  QORIWorkbenchAssociate_var associate = QORBaseUnknown_var(editor);
  if (!associate) return 0;
  QORListValQORString names;
  int result = associate->ListWorkbenches(names);
  if (names.Size()) name = names[1];
  return result;
}

int QORMmuWorkshopServices::StorePreviousWorkbench(const QORString& name) {
  workshopTrace("StorePreviousWorkbench ", name.CastToCharPtr());
  return Manager() ? Manager()->SetPreviousWorkbench(name) : 0;
}

int QORMmuWorkshopServices::GetPreviousWorkbench(QORString& name) {
  if (Manager()) name = Manager()->GetPreviousWorkbench();
  return 0;
}

HRESULT QORMmuWorkshopServices::ReturnToPreviousWorkbench() {
  QORString previous;
  GetPreviousWorkbench(previous);
  return SetCurrentWorkbench(previous);
}

HRESULT QORMmuWorkshopServices::StoreFeatureToRestore(const QORISpecObject_var& feature) {
  return Manager() ? Manager()->SetFeatureToRestore(feature) : E_FAIL;
}

HRESULT QORMmuWorkshopServices::GetFeatureToRestore(QORISpecObject_var& feature) {
  return Manager() ? Manager()->GetFeatureToRestore(feature) : E_FAIL;
}

HRESULT QORMmuWorkshopServices::RestoreFeature() {
  QORISpecObject_var feature;
  GetFeatureToRestore(feature);
  StoreFeatureToRestore(nullptr);
  if (!feature) return E_FAIL;
  return QORMmuFeatureAction(feature).DefineInWorkObject(QORMmuFeatureAction::Perform | QORMmuFeatureAction::Record);
}

// ---- switching

static QORCmdWorkshop* CurrentWorkshop() {
  auto* frame = QORApplicationFrame::GetFrame();
  return frame ? frame->GetWorkshop(frame->GetCurrentWorkshopName()) : nullptr;
}

static QORString NameOfWorkbench(const QORCmdWorkshop* workshop) {
  return workshop && workshop->GetCurrentWorkbench() ? workshop->GetCurrentWorkbench()->GetName() : QORString();
}

int QORMmuWorkshopServices::GetCurrentWorkbench(QORString& name) {
  name = NameOfWorkbench(CurrentWorkshop());
  return 0;
}

HRESULT QORMmuWorkshopServices::SetCurrentWorkbench(const QORString& name) {
  if (!QORMmuLevelManager::OPENFEATURE_JWR3()) return E_FAIL;
  QORCmdWorkshop* workshop = CurrentWorkshop();
  QORCmdWorkbench* workbench = workshop ? workshop->GetWorkbench(name) : nullptr;
  workshopTrace("SetCurrentWorkbench ", name.CastToCharPtr(), workbench ? "" : ": no such workbench");
  if (!workbench) return E_FAIL;
  QORString former = NameOfWorkbench(workshop);
  workshop->SetCurrentWorkbench(workbench);
  if (former == name) return S_OK;
  QORMmuWorkshopServices services(QORFrmEditor::GetCurrentEditor());
  services.StorePreviousWorkbench(former);
  services.StoreAssociatedWorkbench(name);
  services.StoreFeatureToRestore(nullptr);
  return S_OK;
}

HRESULT QORMmuWorkshopServices::SetWorkbenchFromObject(const QORBaseUnknown_var& object) {
  if (!QORMmuLevelManager::OPENFEATURE_JWR3()) return E_FAIL;
  QORIWorkbenchAssociate_var associate = object;
  QORListValQORString names;
  if (!associate || associate->ListWorkbenches(names) != 0) return E_FAIL;
  for (const QORString& name : names)
    if (SetCurrentWorkbench(name) == S_OK) return S_OK;
  return E_FAIL;
}

HRESULT QORMmuWorkshopServices::SetWorkbenchFromFeature(const QORISpecObject_var& feature) {
  if (!QORMmuLevelManager::OPENFEATURE_JWR3() || !feature) return E_FAIL;
  QORISpecObject_var father = feature->GetFather();
  if (QORIPrtPart_var(father)) return SetWorkbenchFromObject(feature);
  QORIDescendants_var brothers = father;
  for (int i = brothers ? brothers->GetPosition(feature) : 0; i > 0; --i) {
    QORISpecObject_var brother = brothers->GetChild(i);
    if (!QORIBasicTool_var(brother) && SetWorkbenchFromObject(brother) == S_OK) return S_OK;
  }
  SetWorkbenchFromObject(father);
  return E_FAIL;
}
