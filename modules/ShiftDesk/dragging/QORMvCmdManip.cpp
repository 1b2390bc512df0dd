// Drags a component along an axis, in a plane or about an axis, over and over until the panel is closed.
#include <optional>

#include "ShiftDesk/dragging/QORMvManipPanel.h"
#include "ShiftDesk/services/ComponentDrag.h"
#include "ShiftDesk/services/MvServices.h"
#include "ShiftDesk/services/QORMvWarningFixTPanel.h"
#include "commands/agents/QORPanelAcquisition.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/dialogs/QORDialogState.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORHSO.h"
#include "commands/workshops/factory.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/notices.h"
#include "panels/main_window.h"
#include "products/QORAsmCout.h"
#include "products/QORIUIComponent.h"
#include "scene/QORGraphicElementIntersection.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORTransformationNotification.h"
#include "scene/manipulators/QOR3DManipulator.h"

static constexpr char ManipTrace[] = "MvCmdManip";

class QORMvCmdManip : public QORStateCommand {
  QOR_CLASS(QORMvCmdManip, QORStateCommand)
  QORMvCmdManip();
  ~QORMvCmdManip() override;

  void BuildGraph() override;
  int Activate(QORCommand* from, QORNotification*) override;
  int Desactivate(QORCommand* from, QORNotification*) override;
  int Cancel(QORCommand* from, QORNotification*) override;

 private:
  // What drives one type of drag, and the agent that waits for its end.
  struct Driver {
    QOR3DManipulator* manipulator;
    QORDialogAgent* stop;
  };

  Driver MakeDriver(const char* name, const char* stopName, QOR3DManipulator::Kind kind);
  void AddTransitionOnPanelAgent(QORDialogState* state, QORDialogState* initial);
  void AddPick(QORDialogState* initial, const char* name, QORSelectPathAgent* agent,
               unsigned char (QORMvCmdManip::*isWanted)(void*), QORDialogState* next);

  unsigned char IsAxisTransBChecked(void*) { return panel->GetTransAxisButton()->IsOn(); }

  unsigned char IsPlaneTransBChecked(void*) { return panel->GetTransPlaneButton()->IsOn(); }

  unsigned char IsAxisRotBChecked(void*) { return panel->GetRotAxisButton()->IsOn(); }

  unsigned char KeepPick(void* agent);
  unsigned char SetSelectedManip(void*);
  unsigned char InitAxisPlaneAcq(void*);
  unsigned char InitComponentAcq(void*);
  unsigned char InitFixTCompAcq(void*);
  unsigned char InitAcquisition(void*);
  unsigned char InitializeManip(void*);
  unsigned char EndManipulate(void*);
  unsigned char ExitCmd(void*);
  unsigned char IsAFixTComp(void*);

  void SetManipulator();
  void FollowChoice();
  std::optional<QORMathPoint> Goal() const;
  void MoveWithConstraints(const QORMathTransformation& motion);
  template <class Notice>
  void TellManipulator();
  void BeginManipulateCB(QORCommand* from, QORNotification*, void*);
  void ManipulateCB(QORCommand* from, QORNotification*, void*);
  void ForgetWarned();

  QORPathElementAgent* component = nullptr;
  QORSelectPathAgent *line = nullptr, *plane = nullptr;
  bool needsDecoding = true;
  QORMathTransformation active, inverse;
  QORMvManipPanel* panel = nullptr;
  QORPanelAcquisition *panelAgent = nullptr, *warningAgent = nullptr;
  Driver drivers[3] = {};  // by the panel's type
  QORDialogState* manipulate = nullptr;
  QOR3DManipulator* manipulator = nullptr;
  QORMvWarningFixTPanel* warning = nullptr;
  QORIProduct_var warned, product;
  QORPathElement_var warnedPath;
  ComponentDrag drag;
  QORMathTransformation asked;         // by the mouse, since the component was picked
  std::optional<QORMathPoint> picked;  // where the mouse took hold of it
  bool isConstrained = false, isManipulated = false;
};
QOR_REGISTER(QORMvCmdManip, Implementation, "MoveUI")
QOR_COMMAND(QORMvCmdManip)

QORMvCmdManip::QORMvCmdManip() : QORStateCommand("MvCmdManip", 0, QORCommandExclusive) {
  QORAsmCout trace(ManipTrace, "Constructor");
}

QORMvCmdManip::~QORMvCmdManip() {
  EndManipulate(nullptr);
  ForgetWarned();
  for (QORCommand* window : {static_cast<QORCommand*>(panel), static_cast<QORCommand*>(warning)})
    if (window) window->RequestDelayedDestruction();
}

// ---- the graph

static constexpr unsigned long long PickAndShow = QORDialogAgent::LeftPick | QORDialogAgent::ShowValue;

QORMvCmdManip::Driver QORMvCmdManip::MakeDriver(const char* name, const char* stopName, QOR3DManipulator::Kind kind) {
  Driver driver{new QOR3DManipulator(this, name, kind), new QORDialogAgent(stopName)};
  AddAnalyseNotificationCB(driver.manipulator, QORManipulator::GetQORBeginManipulate(),
                           &QORMvCmdManip::BeginManipulateCB);
  AddAnalyseNotificationCB(driver.manipulator, QORManipulator::GetQORManipulate(), &QORMvCmdManip::ManipulateCB);
  driver.stop->AcceptOnNotify(driver.manipulator, QORManipulator::GetQOREndManipulate());
  return driver;
}

void QORMvCmdManip::AddTransitionOnPanelAgent(QORDialogState* state, QORDialogState* initial) {
  QORDialogState* cancelled = GetCancelState();
  for (auto [pressed, end] : {std::pair(panel->GetOKNotification(), static_cast<QORDialogState*>(nullptr)),
                              {panel->GetCancelNotification(), cancelled},
                              {panel->GetWindowCloseNotification(), cancelled}})
    AddTransition(state, end, IsLastModifiedAgentCondition(panelAgent, pressed), Action(&QORMvCmdManip::ExitCmd));
  AddTransition(state, initial, IsLastModifiedAgentCondition(panelAgent, panel->GetApplyNotification()),
                Action(&QORMvCmdManip::InitAcquisition));
}

// Some ways ask for a line or plane first.
void QORMvCmdManip::AddPick(QORDialogState* initial, const char* name, QORSelectPathAgent* agent,
                            unsigned char (QORMvCmdManip::*isWanted)(void*), QORDialogState* next) {
  QORDialogState* pick = AddDialogState(name);
  pick->AddDialogAgent(panelAgent);
  pick->AddDialogAgent(agent);
  AddTransition(initial, pick, Condition(isWanted), Action(&QORMvCmdManip::KeepPick, nullptr, nullptr, agent));
  AddTransitionOnPanelAgent(pick, initial);
  AddTransition(pick, next, IsOutputSetCondition(agent),
                Action(&QORMvCmdManip::SetSelectedManip, &QORMvCmdManip::InitAxisPlaneAcq));
}

void QORMvCmdManip::BuildGraph() {
  QORAsmCout trace(ManipTrace, "BuildGraph");
  component = new QORPathElementAgent("UICompAgent", QORIUIComponent::ClassName(), PickAndShow);
  AddCSOClient(component);
  line = new QORSelectPathAgent("LineAgent", QORLine::ClassName(), PickAndShow);
  plane = new QORSelectPathAgent("PlaneAgent", QORPlane::ClassName(), PickAndShow);
  panel = new QORMvManipPanel(qor::MainWindow(), "QORMvManipPanel", 0x1040000);
  panel->SetFather(this);
  panelAgent = new QORPanelAcquisition("ACQ_panel", panel);
  for (QORNotification* told : {panel->GetCancelNotification(), panel->GetWindowCloseNotification(),
                                panel->GetOKNotification(), panel->GetApplyNotification()})
    panelAgent->AcceptOnNotify(told);
  drivers[QORMvManipPanel::AlongAxis] =
      MakeDriver("AxisTranslateManip", "StopAxisTranslateAcq", QOR3DManipulator::Translation);
  drivers[QORMvManipPanel::InPlane] =
      MakeDriver("PlaneTranslateManip", "StopPlaneTranslateAcq", QOR3DManipulator::PlaneTranslation);
  drivers[QORMvManipPanel::AboutAxis] = MakeDriver("AxisRotateManip", "StopAxisRotateAcq", QOR3DManipulator::Rotation);
  warning = new QORMvWarningFixTPanel("WarningFixTPanel", QORMvWarningFixTPanel::SelectedAgain);
  warning->SetFather(this);
  warning->SetVisibility(QORDialog::Hidden);
  warningAgent = new QORPanelAcquisition("WarningFixT_panel", warning);
  warningAgent->AcceptOnNotify(warning->GetOKNotification());

  QORDialogState *initial = GetInitialState("SelPart"), *select = AddDialogState("SelPart"),
                 *warn = AddDialogState("WarningFixT");
  manipulate = AddDialogState("Manip");
  select->AddDialogAgent(panelAgent);
  select->AddDialogAgent(component);
  AddPick(initial, "SelectTranslationDirection", line, &QORMvCmdManip::IsAxisTransBChecked, select);
  AddPick(initial, "SelectTranslationPlane", plane, &QORMvCmdManip::IsPlaneTransBChecked, select);
  AddPick(initial, "SelectRotationLine", line, &QORMvCmdManip::IsAxisRotBChecked, select);
  AddTransition(initial, select, nullptr, Action(&QORMvCmdManip::InitAcquisition));

  AddTransitionOnPanelAgent(select, initial);
  AddTransition(select, warn, AndCondition(IsOutputSetCondition(component), Condition(&QORMvCmdManip::IsAFixTComp)),
                Action(&QORMvCmdManip::InitFixTCompAcq));
  warn->AddDialogAgent(panelAgent);
  warn->AddDialogAgent(warningAgent);
  AddTransitionOnPanelAgent(warn, initial);
  AddTransition(warn, select, IsLastModifiedAgentCondition(warningAgent, warning->GetOKNotification()));
  AddTransition(select, manipulate, IsOutputSetCondition(component), Action(&QORMvCmdManip::InitializeManip));

  manipulate->AddDialogAgent(panelAgent);
  // However the state is left, the drag is over.
  manipulate->SetLeaveAction(Action(&QORMvCmdManip::EndManipulate));
  AddTransitionOnPanelAgent(manipulate, initial);
  for (const Driver& driver : drivers) {
    manipulate->AddDialogAgent(driver.stop);
    AddTransition(manipulate, nullptr, IsOutputSetCondition(driver.stop), Action(&QORMvCmdManip::EndManipulate));
  }
  SetRepeatMode(1);
  SetBehavior(0x1000);
  GetRelativePosition(active, inverse);
}

unsigned char QORMvCmdManip::ExitCmd(void*) {
  QORAsmCout trace(ManipTrace, "ExitCmd");
  SetRepeatMode(0);
  return 1;
}

// A command that came between has ended the drag: the component gets its manipulator back.
int QORMvCmdManip::Activate(QORCommand* from, QORNotification* notification) {
  if (manipulate && GetCurrentState() == manipulate) InitializeManip(nullptr);
  return QORStateCommand::Activate(from, notification);
}

int QORMvCmdManip::Desactivate(QORCommand* from, QORNotification* notification) {
  EndManipulate(nullptr);
  return QORStateCommand::Desactivate(from, notification);
}

int QORMvCmdManip::Cancel(QORCommand* from, QORNotification* notification) {
  EndManipulate(nullptr);
  return QORStateCommand::Cancel(from, notification);
}

// ---- what is picked

// A line or plane of the last cycle will do again.
unsigned char QORMvCmdManip::KeepPick(void* data) {
  QORAsmCout trace(ManipTrace, "KeepPick");
  auto* agent = static_cast<QORSelectPathAgent*>(data);
  needsDecoding = !agent->GetValue();
  if (needsDecoding) return 1;
  agent->SetValuation();
  agent->PutIntoHSO();
  return 1;
}

unsigned char QORMvCmdManip::SetSelectedManip(void*) {
  QORAsmCout trace(ManipTrace, "SetSelectedManip");
  QORMvManipPanel::Type type = panel->GetManipType();
  QORLine_var along = needsDecoding && type != QORMvManipPanel::InPlane ? line->DecodeValue() : nullptr;
  QORPlane_var inside = needsDecoding && type == QORMvManipPanel::InPlane ? plane->DecodeValue() : nullptr;
  if (needsDecoding && !along && !inside)
    trace << (type == QORMvManipPanel::InPlane ? "******** DecodeValue plane FAILED *********"
                                               : "******** DecodeValue line FAILED *********");
  if (along && type == QORMvManipPanel::AlongAxis)
    panel->SetTranslationDirection(QORMathDirection(active * QORMathVector(along->GetDirection())));
  if (along && type == QORMvManipPanel::AboutAxis)
    panel->SetRotationLine(QORMathLine(active * along->GetOrigin(), active * QORMathVector(along->GetDirection())));
  if (inside) panel->SetTranslationPlane(active * inside->GetMathPlane());
  if (along || inside) needsDecoding = false;
  InitComponentAcq(nullptr);
  return !needsDecoding;
}

unsigned char QORMvCmdManip::InitAxisPlaneAcq(void*) {
  QORAsmCout trace(ManipTrace, "InitAxisPlaneAcq");
  for (QORSelectPathAgent* agent : {line, plane}) {
    agent->RemoveFromHSO();
    agent->InitializeAcquisition();
  }
  needsDecoding = true;
  return 1;
}

unsigned char QORMvCmdManip::InitComponentAcq(void*) {
  QORAsmCout trace(ManipTrace, "InitComponentAcq");
  component->RemoveFromHSO();
  component->InitializeAcquisition();
  return 1;
}

unsigned char QORMvCmdManip::InitFixTCompAcq(void*) {
  QORAsmCout trace(ManipTrace, "InitFixTCompAcq");
  component->InitializeAcquisition();
  return 1;
}

unsigned char QORMvCmdManip::InitAcquisition(void*) {
  QORAsmCout trace(ManipTrace, "InitAcquisition");
  InitComponentAcq(nullptr);
  return InitAxisPlaneAcq(nullptr);
}

// ---- fixed components

void QORMvCmdManip::ForgetWarned() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (warnedPath && editor) editor->GetHSO()->RemoveElement(warnedPath);
  warned = nullptr;
  warnedPath = nullptr;
}

// People are warned of a component once in a row.
unsigned char QORMvCmdManip::IsAFixTComp(void*) {
  QORAsmCout trace(ManipTrace, "IsAFixTComp");
  isConstrained = panel->IsMoveWithRespectToCsts();
  if (isConstrained) return 0;
  QORIProduct_var picked = QORBaseUnknown_var(component->GetElementValue());
  if (!picked || picked == warned) return 0;
  ForgetWarned();
  if (!QORMvCheckFixT(picked)) return 0;
  warned = picked;
  warnedPath = component->GetValue();
  return 1;
}

// ---- the drag

// Nothing for what was picked in the tree.
static std::optional<QORMathPoint> PlaceOf(const QORPathElement_var& path) {
  QORGraphicElementIntersection_var place =
      path ? qor::Take(path->Search(QORGraphicElementIntersection::ClassId())) : nullptr;
  return place ? std::optional(place->GetIntersection()) : std::nullopt;
}

unsigned char QORMvCmdManip::InitializeManip(void*) {
  QORAsmCout trace(ManipTrace, "InitializeManip");
  isConstrained = panel->IsMoveWithRespectToCsts();
  product = QORBaseUnknown_var(component->GetElementValue());
  drag = ComponentDrag(product, ManipTrace);
  drag.Begin();
  if (isConstrained) drag.BeginWithConstraints();
  asked = {};
  picked = PlaceOf(component->GetValue());
  SetManipulator();
  TellManipulator<QORAddManipulator>();
  isManipulated = true;
  for (const Driver& driver : drivers) driver.stop->InitializeAcquisition();
  return 1;
}

void QORMvCmdManip::SetManipulator() {
  manipulator = drivers[panel->GetManipType()].manipulator;
  if (const QORMathDirection* direction = panel->GetTranslationDirection())
    manipulator->SetTranslationDirection(*direction);
  if (const QORMathPlane* inside = panel->GetTranslationPlane()) manipulator->SetTranslationPlane(*inside);
  if (const QORMathLine* about = panel->GetRotationLine()) manipulator->SetRotationLine(*about);
  manipulator->SetPosition(QORMathAxis());
}

template <class Notice>
void QORMvCmdManip::TellManipulator() {
  QORIModelEvents_var events = product;
  if (!events || !manipulator) return;
  Notice notice(product, manipulator, QORI3DGeoVisu::ClassId());
  events->Dispatch(notice);
}

// Where the spot that people hold should be. While a component turns, only the angle counts, unless constraints hold it
// to another axis than the chosen one: the mouse may go far about that, and hardly about the other.
std::optional<QORMathPoint> QORMvCmdManip::Goal() const {
  if (!picked) return std::nullopt;
  if (!panel->GetRotationLine()) return asked * *picked;
  return drag.TurnsElsewhere() ? manipulator->GetDrawnTo() : std::nullopt;
}

// The mouse may go where the component cannot follow. That counts until it is made up for: the component waits for the
// mouse to come back. While it is drawn by a spot, constraints may turn it about that.
void QORMvCmdManip::MoveWithConstraints(const QORMathTransformation& motion) {
  asked = motion * asked;
  if (panel->GetRotationLine() && !Goal()) drag.Turn(inverse * asked * active);
  if (auto goal = Goal()) {
    const QORMathPoint spot = drag.Done() * (inverse * *picked);
    drag.Solve(QORMathTransformation(inverse * *goal - spot), spot);
  } else if (!panel->GetRotationLine()) {
    drag.Solve(inverse * motion * active, std::nullopt);
  }
}

// People may say only before they drag whether its constraints hold a component that they have picked.
void QORMvCmdManip::FollowChoice() {
  const bool isWanted = panel->IsMoveWithRespectToCsts();
  if (!isManipulated || isWanted == isConstrained) return;
  if (isConstrained) drag.EndWithConstraints();
  if (isWanted) drag.BeginWithConstraints();
  isConstrained = isWanted;
  asked = {};
}

void QORMvCmdManip::BeginManipulateCB(QORCommand* from, QORNotification* notification, void*) {
  FollowChoice();
  QORBaseUnknown_var under = qor::Take(from->SendCommandSpecificObject(QORPathElement::ClassName(), notification));
  if (auto place = PlaceOf(under)) picked = place;
}

void QORMvCmdManip::ManipulateCB(QORCommand* from, QORNotification* notification, void*) {
  if (from != manipulator || !isManipulated || !drag.Movable()) return;
  QORAsmCout trace(ManipTrace, "ManipulateCB");
  QORBaseUnknown_var told =
      qor::Take(manipulator->SendCommandSpecificObject(QORTransformationNotification::ClassName(), notification));
  auto* moved = told ? dynamic_cast<QORTransformationNotification*>(told->GetImpl()) : nullptr;
  if (!moved) return;
  QORMathTransformation motion = moved->GetTransformation(), step = inverse * motion * active;
  trace << "----abs position before transfo :\n"
        << drag.Movable()->WorldPlace() << "---manip transfo :\n"
        << motion << "---transfo For Apply :\n"
        << step;
  if (isConstrained)
    MoveWithConstraints(motion);
  else
    drag.Move(step);
  trace << "----abs position after transfo :\n" << drag.Movable()->WorldPlace();
}

unsigned char QORMvCmdManip::EndManipulate(void*) {
  if (!isManipulated) return 1;
  isManipulated = false;
  QORAsmCout trace(ManipTrace, "EndManipulate");
  if (isConstrained) drag.EndWithConstraints();
  TellManipulator<QORRemoveManipulator>();
  drag.End();
  return 1;
}
