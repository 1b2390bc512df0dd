// Moves the chosen components by numbers, which are typed or taken from picked elements, until the panel is closed.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "ShiftDesk/placing/MvTransfoLeafPrdFilter.h"
#include "ShiftDesk/placing/QORMvTransfoPanel.h"
#include "ShiftDesk/placing/picked_elements.h"
#include "ShiftDesk/services/MvServices.h"
#include "commands/agents/QORPanelAcquisition.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/dialogs/QORDialogState.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORHSO.h"
#include "commands/workshops/factory.h"
#include "panels/main_window.h"
#include "products/QORAsmCout.h"

static constexpr char TransfoTrace[] = "MvCmdTransfo";

class QORMvCmdTransfo : public QORStateCommand {
  QOR_CLASS(QORMvCmdTransfo, QORStateCommand)
  explicit QORMvCmdTransfo(int showsLeafChoice = 0);
  ~QORMvCmdTransfo() override;

  void BuildGraph() override;

  int Activate(QORCommand*, QORNotification*) override { return Trace("Activate"); }

  int Cancel(QORCommand*, QORNotification*) override { return Trace("Cancel"); }

 private:
  static int Trace(const char* operation) {
    QORAsmCout trace(TransfoTrace, operation);
    return 0;
  }

  using Step = unsigned char (QORMvCmdTransfo::*)(void*);

  void MakePanelAgents();
  void MakeGeometryAgents();
  QORDialogState* AddState(const char* name, const std::vector<QORDialogAgent*>& agents);
  QORDialogCondition Pressed(QORDlgPushButton* button);
  void AddGeometryTransitions();
  void AddDefinitionTransitions();

  unsigned char IsCompSelected(void*) { return !selected.list.empty(); }

  unsigned char InitComponentAcq(void*);
  unsigned char InitializeTransfoDefinition(void*);

  unsigned char InitializeTransSelection(void*) { return InitializeSelection(panel->translation); }

  unsigned char InitializeRotSelection(void*) { return InitializeSelection(panel->rotation); }

  unsigned char InitializeSelection(const QORMvTransfoPanel::Page& page);
  unsigned char WaitForElements(const QORMvTransfoPanel::Page& page);
  unsigned char ComputeSelectedTranslation(void*);
  unsigned char UndoTransSelection(void*);
  unsigned char ComputeSelectedRotation(void*);

  unsigned char UndoRotSelection(void*) { return WaitForElements(panel->rotation); }

  unsigned char EnableDistanceEditor(void*);
  unsigned char DisableDistanceEditor(void*);
  unsigned char ApplyKeyedTranslation(void*);
  unsigned char ApplyKeyedRotation(void*);

  unsigned char InvertTranslation(void*) { return Invert(panel->GetOppositeTranslation()); }

  unsigned char InvertRotation(void*) { return Invert(panel->GetOppositeRotation()); }

  unsigned char ResetComponentSelection(void*);
  unsigned char ApplyRestAndExit(void*);
  unsigned char ExitCmd(void*);

  unsigned char Invert(const QORMathTransformation& opposite);
  void SetFilterMode();
  void InitGeometryAcq();
  void ShowMovables(bool shown);
  void ResetHighlightOnGeometry();
  void ShowInvertible();

  // Who moved, and how, as the panel told it. Invert takes that back and moves the same ones as far the other way,
  // whatever was chosen or typed since.
  struct Move {
    MovedComponents moved;
    QORMathTransformation motion;
    bool ofLeaves = false;
    const QORMvTransfoPanel::Page* page = nullptr;  // null: there is nothing to invert
  };

  void ApplyMove(const Move& move);
  void ApplyKeyed(const QORMathTransformation& motion, const QORMvTransfoPanel::Page& page);
  static void MoveOne(const ComponentDrag& drag, const QORMathTransformation& motion, bool isLeaf);

  QORPathElementAgent* component = nullptr;
  MovedComponents selected;
  Move last;
  std::unique_ptr<MvTransfoLeafPrdFilter> filter;
  QORMathTransformation active, inverse;
  bool showsLeafChoice;
  QORHSO_var highlighted;
  QORMvTransfoPanel* panel = nullptr;
  QORPanelAcquisition *panelAgent = nullptr, *leafAgent = nullptr, *tabAgent = nullptr, *distanceAgent = nullptr;
  std::vector<QORPanelAcquisition*> buttonAgents;
  std::vector<QORSelectPathAgent*> firstAgents, secondAgents;  // for a point, a line and a plane
  QORSelectPathAgent* axisAgent = nullptr;
  QORDialogState *start = nullptr, *choose = nullptr, *define = nullptr, *firstElement = nullptr, *axis = nullptr;
};
QOR_REGISTER(QORMvCmdTransfo, Implementation, "MoveUI")
QOR_COMMAND(QORMvCmdTransfo, int)

QORMvCmdTransfo::QORMvCmdTransfo(int showsLeafChoice)
    : QORStateCommand("MvCmdTransfo", 0, QORCommandExclusive), showsLeafChoice(showsLeafChoice != 0) {}

QORMvCmdTransfo::~QORMvCmdTransfo() {
  if (highlighted) ShowMovables(false);
  if (panel) panel->RequestDelayedDestruction();
}

// ---- agents

void QORMvCmdTransfo::MakePanelAgents() {
  panelAgent = new QORPanelAcquisition("ACQ_panel", panel);
  for (QORNotification* end :
       {panel->GetCancelNotification(), panel->GetOKNotification(), panel->GetWindowCloseNotification()})
    panelAgent->AcceptOnNotify(end);
  auto follow = [](const char* name, QORCommand* widget, QORNotification* notification) {
    auto* agent = new QORPanelAcquisition(name);
    agent->AcceptOnNotify(widget, notification);
    return agent;
  };
  leafAgent = follow("ACQ_UICompOrLeafChoice", panel->leafChoice, panel->leafChoice->GetModifyNotification());
  tabAgent = follow("ACQ_TabSelect", panel->pages, panel->pages->GetTabSelectNotification());
  distanceAgent = follow("ACQ_TransDistB", panel->distance, panel->distance->GetModifyNotification());
  const std::pair<const char*, QORDlgPushButton*> buttons[] = {
      {"ACQ_TransApplyB", panel->translation.apply},   {"ACQ_TransSelB", panel->translation.select},
      {"ACQ_TransInvertB", panel->translation.invert}, {"ACQ_RotApplyB", panel->rotation.apply},
      {"ACQ_RotSelB", panel->rotation.select},         {"ACQ_RotInvertB", panel->rotation.invert}};
  for (auto& [name, button] : buttons) buttonAgents.push_back(follow(name, button, button->GetActivateNotification()));
}

void QORMvCmdTransfo::MakeGeometryAgents() {
  constexpr unsigned long long pickAndShow = LeftPick | ShowValue;
  static constexpr const char *firstNames[] = {"Point1Agent", "Line1Agent", "plane1Agent"},
                              *secondNames[] = {"Point2Agent", "Line2Agent", "plane2Agent"};
  const char* types[] = {QORPoint::ClassName(), QORLine::ClassName(), QORPlane::ClassName()};
  for (int i = 0; i < 3; ++i) {
    firstAgents.push_back(new QORSelectPathAgent(firstNames[i], types[i], pickAndShow));
    secondAgents.push_back(new QORSelectPathAgent(secondNames[i], types[i], pickAndShow));
  }
  axisAgent = new QORSelectPathAgent("AxisAgent", QORLine::ClassName(), pickAndShow);
}

// ---- the graph

static std::vector<QORDialogAgent*> AsAgents(const std::vector<QORSelectPathAgent*>& agents) {
  return {agents.begin(), agents.end()};
}

// In every state but the first the panel can end the command, and another way of choosing begins anew.
QORDialogState* QORMvCmdTransfo::AddState(const char* name, const std::vector<QORDialogAgent*>& agents) {
  QORDialogState* state = AddDialogState(name);
  for (QORDialogAgent* agent : {static_cast<QORDialogAgent*>(panelAgent), static_cast<QORDialogAgent*>(tabAgent),
                                static_cast<QORDialogAgent*>(distanceAgent), static_cast<QORDialogAgent*>(leafAgent)})
    state->AddDialogAgent(agent);
  for (QORPanelAcquisition* agent : buttonAgents) state->AddDialogAgent(agent);
  for (QORDialogAgent* agent : agents) state->AddDialogAgent(agent);
  AddTransition(state, nullptr, IsLastModifiedAgentCondition(panelAgent, panel->GetOKNotification()),
                Action(&QORMvCmdTransfo::ApplyRestAndExit));
  for (QORNotification* end : {panel->GetCancelNotification(), panel->GetWindowCloseNotification()})
    AddTransition(state, GetCancelState(), IsLastModifiedAgentCondition(panelAgent, end),
                  Action(&QORMvCmdTransfo::ExitCmd));
  AddTransition(state, nullptr, IsLastModifiedAgentCondition(leafAgent),
                Action(&QORMvCmdTransfo::ResetComponentSelection));
  return state;
}

QORDialogCondition QORMvCmdTransfo::Pressed(QORDlgPushButton* button) {
  const QORDlgPushButton* buttons[] = {panel->translation.apply, panel->translation.select, panel->translation.invert,
                                       panel->rotation.apply,    panel->rotation.select,    panel->rotation.invert};
  std::size_t at = std::size_t(std::ranges::find(buttons, button) - std::begin(buttons));
  return IsLastModifiedAgentCondition(buttonAgents[at], button->GetActivateNotification());
}

// Two elements give a translation, or a line or plane and a distance.
void QORMvCmdTransfo::AddGeometryTransitions() {
  auto withoutDistance = AddState("SelectSecondGeoElem", AsAgents(secondAgents)),
       orDistance = AddState("SelectSecondGeoElemOrEnterDist", AsAgents(secondAgents));
  constexpr Step enableDistance = &QORMvCmdTransfo::EnableDistanceEditor,
                 disableDistance = &QORMvCmdTransfo::DisableDistanceEditor,
                 initialize = &QORMvCmdTransfo::InitializeTransfoDefinition;
  QORDialogAction enable = Action(enableDistance, disableDistance, enableDistance),
                  disable = Action(disableDistance, disableDistance, disableDistance),
                  compute = Action(&QORMvCmdTransfo::ComputeSelectedTranslation, &QORMvCmdTransfo::UndoTransSelection,
                                   initialize),
                  redefine = Action(initialize);
  for (QORDialogState* state : {firstElement, withoutDistance, orDistance, axis})
    AddTransition(state, start, IsLastModifiedAgentCondition(tabAgent, panel->pages->GetTabSelectNotification()),
                  redefine);
  AddTransition(firstElement, withoutDistance, IsOutputSetCondition(firstAgents[0]), disable);
  AddTransition(firstElement, orDistance, IsOutputSetCondition(firstAgents[1]), enable);
  AddTransition(firstElement, orDistance, IsOutputSetCondition(firstAgents[2]), enable);
  AddTransition(orDistance, start,
                IsLastModifiedAgentCondition(distanceAgent, panel->distance->GetModifyNotification()), compute);
  for (QORDialogState* state : {withoutDistance, orDistance})
    for (QORSelectPathAgent* agent : secondAgents) AddTransition(state, start, IsOutputSetCondition(agent), compute);
  AddTransition(axis, start, IsOutputSetCondition(axisAgent),
                Action(&QORMvCmdTransfo::ComputeSelectedRotation, &QORMvCmdTransfo::UndoRotSelection, initialize));
}

void QORMvCmdTransfo::AddDefinitionTransitions() {
  constexpr Step initialize = &QORMvCmdTransfo::InitializeTransfoDefinition,
                 selectElements = &QORMvCmdTransfo::InitializeTransSelection,
                 selectAxis = &QORMvCmdTransfo::InitializeRotSelection;
  const std::pair<QORDlgPushButton*, Step> moves[] = {
      {panel->translation.apply, &QORMvCmdTransfo::ApplyKeyedTranslation},
      {panel->translation.invert, &QORMvCmdTransfo::InvertTranslation},
      {panel->rotation.apply, &QORMvCmdTransfo::ApplyKeyedRotation},
      {panel->rotation.invert, &QORMvCmdTransfo::InvertRotation}};
  // Undo may lead back to "SelPart", while the components stay chosen: so they can be moved from there too.
  for (QORDialogState* state : {choose, define}) {
    AddTransition(state, firstElement, Pressed(panel->translation.select),
                  Action(selectElements, initialize, selectElements));
    AddTransition(state, axis, Pressed(panel->rotation.select), Action(selectAxis, initialize, selectAxis));
    AddTransition(state, start, IsOutputSetCondition(component));
    for (auto& [button, move] : moves) AddTransition(state, nullptr, Pressed(button), Action(move));
  }
}

void QORMvCmdTransfo::BuildGraph() {
  QORAsmCout trace(TransfoTrace, "BuildGraph");
  constexpr unsigned long long many = LeftPick | ManyValues | 0x1000;
  component = new QORPathElementAgent("UICompAgent", QORIProduct::ClassName(), many);
  filter = std::make_unique<MvTransfoLeafPrdFilter>(selected);
  component->SetFilter(filter.get());
  AddCSOClient(component);
  panel = new QORMvTransfoPanel(qor::MainWindow(), "TransfoPanel", 0x1040100, showsLeafChoice);
  panel->SetFather(this);
  MakePanelAgents();
  MakeGeometryAgents();
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) highlighted = editor->GetHSO();
  SetFilterMode();

  start = GetInitialState("FirstState");
  choose = AddState("SelPart", {component});
  define = AddState("DefineTransfo", {component});
  firstElement = AddState("SelectFirstGeoElem", AsAgents(firstAgents));
  axis = AddState("SelectAxis", {axisAgent});
  QORDialogAction begin = Action(&QORMvCmdTransfo::InitComponentAcq);
  AddTransition(start, define, Condition(&QORMvCmdTransfo::IsCompSelected), begin);
  AddTransition(start, choose, nullptr, begin);
  AddDefinitionTransitions();
  AddGeometryTransitions();
  SetRepeatMode(1);
  SetBehavior(0x1000);
  GetRelativePosition(active, inverse);
}

// The distance along a picked line that was typed may be the one that the panel showed already: that is no new input.
unsigned char QORMvCmdTransfo::ApplyRestAndExit(void*) {
  if (panel->HasNewDistance()) ComputeSelectedTranslation(nullptr);
  if (panel->HasNewTranslation()) ApplyKeyedTranslation(nullptr);
  if (panel->HasNewRotation()) ApplyKeyedRotation(nullptr);
  return ExitCmd(nullptr);
}

unsigned char QORMvCmdTransfo::ExitCmd(void*) {
  SetRepeatMode(0);
  return 1;
}

// ---- what is chosen

void QORMvCmdTransfo::SetFilterMode() {
  filter->SetMode(panel->GetMoveLeafProductChoice() ? MvTransfoLeafPrdFilter::Leaves
                                                    : MvTransfoLeafPrdFilter::Components);
}

unsigned char QORMvCmdTransfo::InitComponentAcq(void*) {
  if (component->GetValue()) component->InitializeAcquisition();
  return InitializeTransfoDefinition(nullptr);
}

void QORMvCmdTransfo::ShowMovables(bool shown) {
  if (!highlighted) return;
  for (const auto& one : selected.list)
    shown ? highlighted->AddElement(one.path, 0) : highlighted->RemoveElement(one.path, 0);
  highlighted->DispatchChange();
}

unsigned char QORMvCmdTransfo::InitializeTransfoDefinition(void*) {
  if (highlighted) highlighted->Empty();
  ShowMovables(true);
  int canApply = selected.list.empty() ? QORDialog::Insensitive : QORDialog::Sensitive;
  for (const QORMvTransfoPanel::Page* page : {&panel->translation, &panel->rotation}) {
    page->apply->SetSensitivity(canApply);
    page->select->SetSensitivity(QORDialog::Sensitive);
  }
  ShowInvertible();
  panel->EnableEditors();
  return DisableDistanceEditor(nullptr);
}

unsigned char QORMvCmdTransfo::ResetComponentSelection(void*) {
  ShowMovables(false);
  selected.list.clear();
  SetFilterMode();
  return InitComponentAcq(nullptr);
}

// ---- what is picked

unsigned char QORMvCmdTransfo::InitializeSelection(const QORMvTransfoPanel::Page& page) {
  InitGeometryAcq();
  return WaitForElements(page);
}

unsigned char QORMvCmdTransfo::WaitForElements(const QORMvTransfoPanel::Page& page) {
  for (QORDlgPushButton* button : {page.apply, page.select, page.invert})
    button->SetSensitivity(QORDialog::Insensitive);
  panel->DisableEditors();
  ShowMovables(false);
  return 1;
}

void QORMvCmdTransfo::InitGeometryAcq() {
  for (auto& agents : {firstAgents, secondAgents, {axisAgent}})
    for (QORSelectPathAgent* agent : agents)
      if (agent->GetValue()) agent->InitializeAcquisition();
}

void QORMvCmdTransfo::ResetHighlightOnGeometry() {
  for (auto& agents : {firstAgents, secondAgents, {axisAgent}})
    for (QORSelectPathAgent* agent : agents)
      if (agent->GetValue()) agent->RemoveFromHSO();
}

unsigned char QORMvCmdTransfo::EnableDistanceEditor(void*) {
  panel->distance->SetSensitivity(QORDialog::Sensitive);
  return 1;
}

unsigned char QORMvCmdTransfo::DisableDistanceEditor(void*) {
  panel->distance->SetSensitivity(QORDialog::Insensitive);
  return 1;
}

static PickedElement PickedBy(const std::vector<QORSelectPathAgent*>& agents) {
  for (QORSelectPathAgent* agent : agents)
    if (agent->GetValue()) return PickedElement(agent->DecodeValue());
  return {};
}

unsigned char QORMvCmdTransfo::ComputeSelectedTranslation(void*) {
  QORAsmCout trace(TransfoTrace, "ComputeSelectedTranslation");
  PickedElement first = PickedBy(firstAgents), second = PickedBy(secondAgents);
  bool isPicked = std::ranges::any_of(secondAgents, [](auto* agent) { return agent->GetValue(); });
  QORMathVector vector(0, 0, 0);
  if (isPicked)
    vector = TranslationOnto(first, second);
  else if (first.line)
    vector = panel->GetDistance() * QORMathVector(first.line->GetDirection());
  else if (first.plane)
    vector = panel->GetDistance() * QORMathVector(first.plane->GetMathPlane().GetNormal());
  if (const char* target = isPicked ? second.Kind() : "distance"; target && first.Kind())
    trace << std::string("Define ") + first.Kind() + "-" + target + " translation";
  panel->SetTranslation(active * vector);
  ResetHighlightOnGeometry();
  return 1;
}

unsigned char QORMvCmdTransfo::UndoTransSelection(void*) {
  WaitForElements(panel->translation);
  if (!firstAgents[0]->GetValue()) EnableDistanceEditor(nullptr);
  for (QORSelectPathAgent* agent : firstAgents)
    if (agent->GetValue()) agent->PutIntoHSO();
  return 1;
}

unsigned char QORMvCmdTransfo::ComputeSelectedRotation(void*) {
  QORLine_var line = axisAgent->GetValue() ? axisAgent->DecodeValue() : nullptr;
  if (!line) return 1;
  panel->SetRotation(QORMathLine(active * line->GetOrigin(), active * QORMathVector(line->GetDirection())));
  panel->UncheckRotationAxis();
  return 1;
}

// ---- the move

unsigned char QORMvCmdTransfo::ApplyKeyedTranslation(void*) {
  ApplyKeyed(panel->GetTranslation(), panel->translation);
  return 1;
}

unsigned char QORMvCmdTransfo::ApplyKeyedRotation(void*) {
  ApplyKeyed(panel->GetRotation(), panel->rotation);
  return 1;
}

void QORMvCmdTransfo::ApplyKeyed(const QORMathTransformation& motion, const QORMvTransfoPanel::Page& page) {
  if (motion.IsIdentity() || selected.list.empty()) return;
  last = {selected, motion, panel->GetMoveLeafProductChoice(), &page};
  ApplyMove(last);
  ShowInvertible();
}

unsigned char QORMvCmdTransfo::Invert(const QORMathTransformation& opposite) {
  Move back = std::exchange(last, {});
  back.motion = opposite;
  ApplyMove(back);
  ShowInvertible();
  return 1;
}

void QORMvCmdTransfo::ShowInvertible() {
  for (const QORMvTransfoPanel::Page* page : {&panel->translation, &panel->rotation})
    page->invert->SetSensitivity(page == last.page ? QORDialog::Sensitive : QORDialog::Insensitive);
}

// A leaf moves as the active product sees it, whatever stands between them.
void QORMvCmdTransfo::MoveOne(const ComponentDrag& drag, const QORMathTransformation& motion, bool isLeaf) {
  QORIMovable_var seenFrom = QORAsmGetUIActivePrd();
  if (!isLeaf || !seenFrom) return drag.Move(motion);
  QORIMovable_var father = drag.Father();
  if (!father) return;
  int status = 0;
  QORMathTransformation place = father->PlaceIn(seenFrom, status, 1), own = place.Inverse() * motion * place;
  QORAsmCout(TransfoTrace, "ApplyMove") << "---- father position In active:\n"
                                        << place << "---- transfo for Apply on leaf Product:\n"
                                        << own;
  drag.Move(own);
}

void QORMvCmdTransfo::ApplyMove(const Move& move) {
  QORAsmCout trace(TransfoTrace, "ApplyMove");
  panel->SetBusyCursor(1);
  QORMathTransformation own = inverse * move.motion * active;
  trace << "---- transfo :\n" << move.motion << "---- transfo for Apply :\n" << own;
  const ComponentDrag& first = move.moved.list.front().drag;
  first.Begin();
  for (const auto& [path, drag] : move.moved.list) {
    trace << "movable = " << QORIProduct_var(drag.Movable())->GetInstanceName();
    MoveOne(drag, own, move.ofLeaves);
  }
  first.End();
  panel->SetBusyCursor(0);
}
