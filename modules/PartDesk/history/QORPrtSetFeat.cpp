// Chooses the feature behind which work goes on in the part: the user picks one, or walks from feature to feature with
// the buttons of a small toolbar.
#include <memory>

#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMmuFeatureAction.h"
#include "PartDesk/updates/QORMuiModelScaner.h"
#include "PartDesk/workshop/QORMmuWorkshopServices.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/workshops/factory.h"
#include "features/QORIGraphicProperties.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgToolBar.h"

class QORPrtSetFeat : public QORStateCommand {
 public:
  // "Quick": goes on behind the selected feature and ends.
  explicit QORPrtSetFeat(QORString* argument);

  void BuildGraph() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

  const char* GetResourceFilename(int level) override {
    return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORPrtSetFeat";
  }

 private:
  bool Accept(QORDialogAgent*, void*);
  void SetCurrentFeature(const QORISpecObject_var& target, const QORISpecObject_var& before);

  const bool isQuick;
  std::unique_ptr<QORMuiModelScaner> scanner;
  QORISpecObject_var start, picked;
  QORPathElementAgent* featureAgent = nullptr;
  QORDialogAgent* finishAgent = nullptr;
};
QOR_COMMAND(QORPrtSetFeat, QORString*)

static QORISpecObject_var FindStart() {
  if (QORBaseUnknown_var selected = QORMMUICSOAnalyse::CSOSearch(QORISpecObject::ClassId()))
    if (QORIPrtPart_var part = QORMMUIServices(selected).Part()) return part->GetCurrentFeature();
  QORIPrtPart_var part = qor::Take(QORMMUIServices::UIActivePath().Search(QORIPrtPart::ClassId()));
  return part ? part->GetCurrentFeature() : nullptr;
}

QORPrtSetFeat::QORPrtSetFeat(QORString* argument)
    : QORStateCommand("QORPrtSetFeat"), isQuick(argument && *argument == "Quick"), start(FindStart()) {
  if (start)
    scanner = std::make_unique<QORMuiModelScaner>(start);
  else
    RequestDelayedDestruction();
}

static constexpr struct {
  const char *button, *agent;
  QORISpecObject_var (QORMuiModelScaner::*step)();  // none: the command ends
} scanSteps[] = {
    {"ScanBackward", "ScanBacAgent", &QORMuiModelScaner::Previous},
    {"ScanForward", "ScanForAgent", &QORMuiModelScaner::Next},
    {"ScanPrevious", "ScanPreAgent", &QORMuiModelScaner::BackToStart},
    {"ScanLast", "ScanLasAgent", &QORMuiModelScaner::Last},
    {"ScanFinish", "ScanFinAgent", nullptr},
};

void QORPrtSetFeat::BuildGraph() {
  featureAgent = new QORPathElementAgent("QORPrtSetFeat", QORISpecObject::ClassName(), QORDialogAgent::PickAndShow);
  featureAgent->SetFilter(this, &QORPrtSetFeat::Accept);
  AddCSOClient(featureAgent);
  auto* toolBar = new QORDlgToolBar(QORApplicationFrame::GetFrame()->GetDocumentWindow(), "ScanPanel", 0x200000);
  toolBar->AddResourcePath("QORPrtSetFeat", "");
  toolBar->SetFather(this);

  QORDialogState* select = GetInitialState("SelectState");
  select->AddDialogAgent(toolBar);
  select->AddDialogAgent(featureAgent);
  AddTransition(select, select, IsOutputSetCondition(featureAgent), QORDialogAction([this] {
                  QORISpecObject_var before = scanner->GetCurrent();
                  scanner->SetCurrent(picked);
                  featureAgent->InitializeAcquisition();
                  SetCurrentFeature(picked, before);
                }));
  for (const auto& [name, agentName, step] : scanSteps) {
    auto* button = new QORDlgPushButton(toolBar, name);
    auto* agent = new QORDialogAgent(agentName, 0, QORCommandBeside);
    agent->AcceptOnNotify(button, button->GetActivateNotification());
    select->AddDialogAgent(agent);
    if (step) {
      AddTransition(select, select, IsOutputSetCondition(agent), QORDialogAction([this, agent, step] {
                      QORISpecObject_var before = scanner->GetCurrent();
                      agent->InitializeAcquisition();
                      SetCurrentFeature((scanner.get()->*step)(), before);
                    }));
      continue;
    }
    agent->AcceptOnNotify(toolBar, toolBar->GetWindowCloseNotification());
    AddTransition(select, nullptr, IsOutputSetCondition(agent));
    finishAgent = agent;
  }
}

int QORPrtSetFeat::Activate(QORCommand*, QORNotification*) {
  if (!scanner) return 0;
  QORMMUIServices::EmptySO();
  QORMMUIServices::PutIntoCSO(scanner->GetCurrent());
  if (isQuick) finishAgent->SetValuation();
  return 0;
}

// A picked face or edge stands for the feature above it, or for the whole body when the body does not tell its members
// apart. Work stays in one part. Whoever goes on there by its menu does so at the end of its main body; a click on it,
// as to leave a sketch, changes nothing.
bool QORPrtSetFeat::Accept(QORDialogAgent*, void*) {
  QORPathElement* path = featureAgent->GetValue();
  if (!path) return false;
  path->InitToLeafElement();
  QORISpecObject_var candidate = path->NextFatherElement();
  if (!candidate) {
    candidate = path->FindElement(QORISpecObject::ClassId());
    QORIBasicTool_var tool = candidate ? path->NextFatherElement() : nullptr;
    if (!tool) return false;
    QORIMmuShowManage_var members = tool;
    if (!members)
      candidate = tool;
    else if (!members->IsChildShown(candidate))
      return false;
  }
  if (QORIPrtPart_var part = candidate) candidate = isQuick ? QORISpecObject_var(part->GetMainTool()) : nullptr;
  if (!candidate) return false;
  QORISpecObject_var current = scanner->GetCurrent();
  if (current && !(QORMMUIServices(candidate).Part() == QORMMUIServices(current).Part())) return false;
  picked = candidate;
  return true;
}

void QORPrtSetFeat::SetCurrentFeature(const QORISpecObject_var& target, const QORISpecObject_var& before) {
  uiTrace("QORPrtSetFeat::SetCurrentFeature ", target);
  if (!target) return;
  if (QORIHSXTool_var(target)) {
    if (QORIGraphicProperties_var look = target) look->SetShowAttribut(1);
    if (QORIMMNotifier_var notifier = target) notifier->NotifyShow(nullptr);
  }
  if (target == before) return;
  QORMmuFeatureAction(target).DefineInWorkObject(QORMmuFeatureAction::Perform | QORMmuFeatureAction::Record);
  QORMMUIServices::EmptySO();
  QORMMUIServices::PutIntoCSO(target);
}

int QORPrtSetFeat::Cancel(QORCommand*, QORNotification*) {
  QORISpecObject_var end = scanner ? scanner->GetCurrent() : nullptr;
  if (!end || end == start) return 0;
  QORMmuWorkshopServices::SetWorkbenchFromFeature(end);
  return 0;
}
