#include "PartDesk/workshop/QORMMUICmdHeaderManager.h"

#include <algorithm>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/change_notices.h"
#include "PartDesk/workshop/QORMMUIModelHeader.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORIFplCaution.h"
#include "knowledge/outside/QORISketch.h"

QOR_REGISTER(QORMMUICmdHeaderManager, DataExtension, "RidadudovaZavuzazUI", "QORFrmEditor")
QOR_ANSWERS(QORMMUICmdHeaderManager, QORIMMUICmdHeaderManager)
QOR_ANSWERS(QORMMUICmdHeaderManager, QORIWorkbenchAssociate)

QORMMUICmdHeaderManager::~QORMMUICmdHeaderManager() {
  if (auto* application = QORApplication::MainApplication(); application && idle)
    application->Unsubscribe(QORInteractiveApplication::NoInputWaits, idle.get());
  for (QORMMUIModelHeader* header : headers) header->SetManager(nullptr);
}

QORMMUICmdHeaderManager* QORMMUICmdHeaderManager::Of(QORFrmEditor* editor) {
  QORIWorkbenchAssociate_var found = QORBaseUnknown_var(editor);
  return dynamic_cast<QORMMUICmdHeaderManager*>(found.Get());
}

void QORMMUICmdHeaderManager::Follow(const QORIPrtPart_var& part) {
  QORIMMUICmdHeaderManager_var headers = QORBaseUnknown_var(QORMMUIServices::Editor());
  if (headers) headers->SetPart(part);
}

// ---- the part

int QORMMUICmdHeaderManager::SetPart(QORIPrtPart_var given) {
  if (part) RemoveSubscriberCallbacks(part->GetImpl());
  if (!given) return 0;
  part = given;
  outdated = true;
  AddCallback(part->GetImpl(), QORMuiNotifierCommandAvailabilityEvt::ClassName(), &QORMMUICmdHeaderManager::OnChange);
  return 0;
}

static int HasResult(const QORIMechanicalTool_var& body) {
  return body && body->GetCurrentResultAttribute() != nullptr;
}

QORMMUIModifyModel::State QORMMUICmdHeaderManager::LookAtPart(const QORISpecObject_var& current) const {
  QORMMUIModifyModel::State now{0, 0, 0, 0, 0, 0, 0};
  QORIFplCaution_var caution = part;
  now.foldplatePart = caution != nullptr;
  now.foldplateCaution = caution && caution->IsInCaution();

  QORIMechanicalTool_var body = QORMMUIServices(current).CurrentTool();
  if (!body) body = current->GetFather();
  if (!body) return now;
  now.currentIsBody = 1;
  now.mainBodyCurrent = body == part->GetMainTool();
  now.currentBodyHasResult = HasResult(body);
  QORListValQORISpecObject_var bodies = qor::DescendantsOf(part, QORIBasicTool::ClassName());
  bodies.Append(QORISpecObject_var(body));
  bodies.RemoveDuplicates();
  for (const auto& one : bodies) {
    now.sketchCount += qor::DescendantsOf(one, QORISketch::ClassName()).Size();
    now.anyBodyHasResult |= HasResult(one);
  }
  now.sketchCount = std::min(now.sketchCount, 2);
  return now;
}

void QORMMUICmdHeaderManager::Analyse(void*) {
  if (!registered || !outdated || !part) return;
  QORISpecObject_var current = part->GetCurrentFeature();
  if (!current) return;
  if (auto now = LookAtPart(current); !(now == state)) {
    state = now;
    QORMMUIModifyModel model(state);
    for (QORMMUIModelHeader* header : headers) header->Update(model);
  }
  outdated = false;
}

// ---- headers

int QORMMUICmdHeaderManager::Register(QORMMUIModelHeader* header) {
  headers.push_back(header);
  header->SetManager(this);
  auto* application = QORApplication::MainApplication();
  if (!std::exchange(registered, true) && application) {
    idle = std::make_unique<QORCommand>(nullptr, ClassName());
    application->Subscribe(QORInteractiveApplication::NoInputWaits, idle.get(), this,
                           &QORMMUICmdHeaderManager::Analyse);
  }
  return 0;
}

int QORMMUICmdHeaderManager::Unregister(QORMMUIModelHeader* header) {
  std::erase(headers, header);
  header->SetManager(nullptr);
  return 0;
}

// ---- workbenches

int QORMMUICmdHeaderManager::ListWorkbenches(QORListValQORString& names) {
  names.Append(associatedWorkbench);
  return 0;
}

int QORMMUICmdHeaderManager::SetPreviousWorkbench(const QORString& name) {
  previousWorkbench = name;
  if (exitHeader) name.IsNull() ? exitHeader->BecomeUnavailable() : exitHeader->BecomeAvailable();
  return 0;
}

int QORMMUICmdHeaderManager::SetAssociatedWorkbench(const QORString& name) {
  associatedWorkbench = name;
  return 0;
}

void QORMMUICmdHeaderManager::SetExitHeader(QORCommandHeader* header) {
  exitHeader = header;
  SetPreviousWorkbench(previousWorkbench);
}

int QORMMUICmdHeaderManager::SetFeatureToRestore(const QORISpecObject_var& feature) {
  featureToRestore = feature;
  return 0;
}

int QORMMUICmdHeaderManager::GetFeatureToRestore(QORISpecObject_var& feature) const {
  feature = featureToRestore;
  return 0;
}
