#include "BondDesk/commands/QORComChangeSketchSupport.h"

#include "BondDesk/traces.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartKernel/selection/merged_faces.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/history/turn.h"
#include "commands/selection/QORHSO.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIStructureAnalyse.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/order.h"
#include "neighbours/shapes/idle_shapes.h"
#include "neighbours/sketch/feature/projection.h"
#include "system/catalogs.h"
#include "system/errors.h"

QOR_COMMAND(QORComChangeSketchSupport)

using SupportCommand = QORComChangeSketchSupport;

static void TraceSupport(const char* text) {
  qor::DialogTrace().Put((std::string("QORComChangeSketchSupport") + text + "\n").c_str());
}

QORComChangeSketchSupport::QORComChangeSketchSupport()
    : QORMMUIStateCommand("ChangeSketchSupport", 0, QORCommandExclusive) {}

const char* QORComChangeSketchSupport::GetResourceFilename(int level) {
  return level == 0 ? "BondDesk" : QORMMUIStateCommand::GetResourceFilename(level - 1);
}

const char* QORComChangeSketchSupport::GetResourceClass(int level) {
  return level == 0 ? "QORComChangeSketchSupport" : QORMMUIStateCommand::GetResourceClass(level - 1);
}

int QORComChangeSketchSupport::IsOtherResourceFile(int level) { return level == 0; }

void QORComChangeSketchSupport::Initialize() { TraceSupport("::Initialize"); }

void QORComChangeSketchSupport::BuildGraph() {
  Initialize();
  _SketchAg = new QORPathElementAgent(GetName() + "_SketchAg");
  _SupportAg = new QORFeatureImportAgent(GetName() + "_SupportAg", nullptr, 0, MfNoFeaturization, nullptr, 0);
  QORDialogState *sketch = GetInitialState("Sketch"), *plane = AddDialogState("Plane");
  sketch->AddDialogAgent(_SketchAg);
  plane->AddDialogAgent(_SupportAg);
  plane->SetEnterAction(Action(&SupportCommand::WhenEnterSupportState));
  plane->SetLeaveAction(Action(&SupportCommand::WhenLeaveSupportState));
  AddTransition(sketch, plane, IsOutputSetCondition(_SketchAg));
  AddTransition(plane, nullptr, IsOutputSetCondition(_SupportAg), Action(&SupportCommand::ChangeSketchSupport));
  ConfigureBehavior();
}

void QORComChangeSketchSupport::ConfigureBehavior() {
  SetBehavior(0x40);
  _SketchAg->SetElementType("QORISketch");
  _SupportAg->SetElementType("QORPlane");
  _SupportAg->SetFilter(this, &SupportCommand::IsAValidSketchSupport);
  for (QORPathElementAgent* agent : {_SketchAg, static_cast<QORPathElementAgent*>(_SupportAg)}) {
    agent->SetBehavior(QORDialogAgent::ShowValue | QORDialogAgent::LeftPick);
    AddCSOClient(agent);
  }
}

int QORComChangeSketchSupport::Activate(QORCommand*, QORNotification*) {
  if (!deactivated) ExecuteUndoAtEnd();
  deactivated = 0;
  return 0;
}

int QORComChangeSketchSupport::Desactivate(QORCommand*, QORNotification*) {
  deactivated = 1;
  return 0;
}

int QORComChangeSketchSupport::Cancel(QORCommand*, QORNotification*) {
  WhenLeaveSupportState(nullptr);
  return 0;
}

unsigned char QORComChangeSketchSupport::WhenEnterSupportState(void*) {
  WhenLeaveSupportState(nullptr);
  QORISketch_var sketch = QORBaseUnknown_var(_SketchAg->GetElementValue());
  QORBaseUnknown_var support;
  QORError* error = sketch ? qor::Guard([&] { support = sketch->GetSupport(); }) : nullptr;
  Flush(error);
  if (!sketch || error) {
    TraceSupport("   Sketch support search failed!");
    return 1;
  }
  if (!support || QORI2DAxis_var(support)) {
    TraceSupport("   Sketch support does not exist.");
    return 1;
  }
  supportPath = qor::Take(GivePathElementFrom(support));
  if (supportPath && GetHSO()) GetHSO()->AddElement(supportPath);
  return 1;
}

unsigned char QORComChangeSketchSupport::WhenLeaveSupportState(void*) {
  if (supportPath && GetHSO()) GetHSO()->RemoveElement(supportPath);
  supportPath = nullptr;
  return 1;
}

// A face of a solid tells nothing of where it comes from: the feature that made it does.
static QORIStructureAnalyse_var FindOrigin(const QORBaseUnknown_var& plane) {
  if (QORIStructureAnalyse_var own = plane) return own;
  QORIBRepAccess_var face = plane;
  return face ? face->GetInitialFeature() : nullptr;
}

unsigned char QORComChangeSketchSupport::IsAValidSketchSupport(QORDialogAgent*, void*) {
  QORBaseUnknown_var plane = _SupportAg->GetElementValue(), sketch = _SketchAg->GetElementValue();
  QORIBRepAccess_var face = plane;
  const bool isTakenOver = _SupportAg->ElementToBeImported();
  QORUnicodeString reason;
  QORError* error = qor::Guard([&] {
    QORIStructureAnalyse_var origin = plane ? FindOrigin(plane) : nullptr;
    if (!origin || !sketch) {
      TraceSupport("      Accepting without analyze.");
      return;
    }
    // Planes of other parts are taken over into the one that is worked in, so it must be that of the sketch.
    QORBaseUnknown_var home = isTakenOver ? QORBaseUnknown_var(QORMMUIServices::UIActiveObject()) : origin;
    if (QORDocument::Of(home) != QORDocument::Of(sketch))
      reason = QORMsgCatalog::BuildMessage("BondDesk", "QORComChangeSketchSupport.Outside");
    else if (!isTakenOver)
      reason = neighbours::WhyNotMadeFrom(face ? WholeFace(face) : plane, sketch);
  });
  if (error) TraceSupport(": Error");
  Flush(error);
  if (reason.IsEmpty()) return 1;
  QORApplicationFrame::GetFrame()->SetMessage(reason);
  return 0;
}

unsigned char QORComChangeSketchSupport::ChangeSketchSupport(void*) {
  QORBaseUnknown_var plane = _SupportAg->GetElementValue();
  QORISketch_var sketch = QORBaseUnknown_var(_SketchAg->GetElementValue());
  if (!plane || !sketch || sketch->AttachToPlane(plane) < 0) return 0;
  NoUndoAtEnd();
  if (neighbours::LeaveSourcesBehind(sketch)) {
    const QORUnicodeString name = qor::AliasOf(sketch);
    qor::TellTogether([name] { return QORMsgCatalog::BuildMessage("ShapeCommands", "LeavesDimensions", &name, 1); });
  }
  UpdateAfterChange(sketch);
  neighbours::TellIfIdle(QORISpecObject_var(sketch)->GetFather());
  return 1;
}
