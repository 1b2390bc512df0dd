#include "PartDesk/menus/QORMMUIContextualSubMenu.h"

#include <memory>

#include "PartDesk/interfaces/QORIEditComponent.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORPrtPartCmdAvailability.h"
#include "PartDesk/workshop/QORPrtHeaderEditComponent.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/workshops/QORIUIActivate.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmSelector.h"

QOR_REGISTER(QORMMUIContextualSubMenu, DataExtension, "RidadudovaZavuzazUI")

QORMMUIContextualSubMenu::~QORMMUIContextualSubMenu() { RemoveOldChain(); }

int QORMMUIContextualSubMenu::IsInUIActive(QORBaseUnknown* object) {
  QORBaseUnknown_var active = qor::Take(QORMMUIServices::UIActivePath().SearchObject(QORIUIActivate::ClassName()));
  QORIPrtPart_var edited = active;
  QORIMechanicalFeature_var feature = QORBaseUnknown_var(object);
  return edited && feature && feature->GetPart() == edited;
}

// ---- the chain

QORCmdAccess* QORMMUIContextualSubMenu::GetContextualSubMenu() {
  RemoveOldChain();
  Init();
  return chain;
}

void QORMMUIContextualSubMenu::RemoveOldChain() {
  while (chain) {
    QORCmdAccess* next = chain->GetNext();
    chain->SetNext(nullptr);
    delete chain;
    chain = next;
  }
  last = nullptr;
}

QORCmdStarter* QORMMUIContextualSubMenu::AddStarter(const char* header, QORCmdAccess* previous) {
  auto* starter = new QORCmdStarter(header, 2);
  if (previous) previous->SetNext(starter);
  return starter;
}

QORCmdAccess* QORMMUIContextualSubMenu::AddSeparator(const char* name, QORCmdAccess* previous) {
  auto* separator = new QORCmdSeparator(name, 2);
  if (previous) previous->SetNext(separator);
  return separator;
}

void QORMMUIContextualSubMenu::UpdateFirstAndLast(QORCmdAccess* access, QORCmdAccess*& first, QORCmdAccess*& last) {
  if (!access) return;
  if (!first) first = access;
  last = access;
}

// ---- entries

QORCmdStarter* QORMMUIContextualSubMenu::AddActiveInactiveItem(QORCmdAccess* previous) {
  QORIMechanicalProperties_var activity = GetImpl();
  return activity ? AddStarter(activity->IsInactive() ? "PrtActive" : "PrtInactive", previous) : nullptr;
}

QORCmdStarter* QORMMUIContextualSubMenu::AddUpdateLinkItem(QORCmdAccess* previous) {
  return QORIMechanicalImport_var(GetImpl()) ? AddStarter("UpdateLink", previous) : nullptr;
}

QORCmdStarter* QORMMUIContextualSubMenu::AddEditParmItem(QORCmdAccess* previous) {
  return AddStarter("EditParmFeature", previous);
}

static QORICkeParm_var SelectedParameter() {
  QORIParmSelector_var selector = QORMMUICSOAnalyse::CSOSearch(QORIParmSelector::ClassId());
  return selector ? selector->GetParameter() : nullptr;
}

QORCmdStarter* QORMMUIContextualSubMenu::AddRenameParmItem(QORCmdAccess* previous) {
  return SelectedParameter() ? AddStarter("RenameParm", previous) : nullptr;
}

QORCmdStarter* QORMMUIContextualSubMenu::AddEditFormulaItem(QORCmdAccess* previous) {
  constexpr int formulas = 3;  // the user access from which on the user may write them
  QORICkeParm_var parameter = SelectedParameter();
  return parameter && parameter->UserAccess() >= formulas ? AddStarter("EditFormula", previous) : nullptr;
}

QORCmdStarter* QORMMUIContextualSubMenu::AddEditComponentItems(QORCmdAccess* previous) {
  QORIEditComponent_var holder = GetImpl();
  std::unique_ptr<QORListValQORBaseUnknown_var> components(holder ? holder->ListComponents() : nullptr);
  if (!components || !components->Size()) return nullptr;
  auto* header = dynamic_cast<QORPrtHeaderEditComponent*>(QORCommandHeader::GetHeaderFromList("EditComponent"));
  if (!header) return nullptr;
  header->SetFeature(GetImpl());
  return AddStarter("EditComponent", previous);
}

QORCmdStarter* QORMMUIContextualSubMenu::AddReorderItem(QORCmdAccess* previous) {
  QORISpecObject_var feature = GetImpl();
  QORIMechanicalTool_var body = feature ? feature->GetFather() : nullptr;
  return body ? AddStarter("ReorderFeature", previous) : nullptr;
}

static bool IsProtected(QORBaseUnknown* object) {
  QORICmdAvailabilityMng_var manager = QORMMUIServices(object).Part();
  auto* guard = dynamic_cast<QORPrtPartCmdAvailability*>(manager.Get());
  return guard && guard->IsProtected(object);
}

QORCmdStarter* QORMMUIContextualSubMenu::AddIsolateItem(QORCmdAccess* previous) {
  bool isolates = QORIMechanicalImport_var(GetImpl()) || (QORIIsolate_var(GetImpl()) && !IsProtected(GetImpl()));
  return isolates ? AddStarter("MMUIIsolate", previous) : nullptr;
}
