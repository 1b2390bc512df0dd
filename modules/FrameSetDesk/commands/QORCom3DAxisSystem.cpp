#include "FrameSetDesk/commands/QORCom3DAxisSystem.h"

#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "FrameSetDesk/commands/axis_system_log.h"
#include "FrameSetDesk/panels/QORAxisSystemPanelCoord.h"
#include "FrameSetDesk/panels/QORPanel3DAxisSystem.h"
#include "FrameSetDesk/trace.h"
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfLine.h"
#include "PartKernel/interfaces/QORIMfPlane.h"
#include "PartKernel/interfaces/QORIMfPoint.h"
#include "PartKernel/selection/element_comparison.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "panels/main_window.h"
#include "scene/QORI3DCompass.h"
#include "scene/manipulators/QORManipulator.h"
#include "system/errors.h"

QOR_COMMAND(QORCom3DAxisSystem)

QORCom3DAxisSystem::QORCom3DAxisSystem()
    : QORStateCommand("AxisSystemCreation"),
      _Editor(QORFrmEditor::GetCurrentEditor()),
      _TemplateAxisSystem(QORMMUICSOAnalyse::CSOSearch(QORIMf3DAxisSystem::ClassId())) {
  frames::TracedOperation traced;
}

QORCom3DAxisSystem::QORCom3DAxisSystem(const QORIMf3DAxisSystem_var& edited, QORCommandMode mode)
    : QORStateCommand("AxisSystemDefinition", 0, mode),
      _Editor(QORFrmEditor::GetCurrentEditor()),
      _EditedAxisSystem(edited) {
  frames::TracedOperation traced;
}

const char* QORCom3DAxisSystem::GetResourceFilename(int level) {
  return level == 0 ? "FrameSetDesk" : QORStateCommand::GetResourceFilename(level - 1);
}

const char* QORCom3DAxisSystem::GetResourceClass(int level) {
  return level == 0 ? "QORCom3DAxisSystem" : QORStateCommand::GetResourceClass(level - 1);
}

int QORCom3DAxisSystem::IsOtherResourceFile(int level) { return level == 0; }

// ---- the graph

void QORCom3DAxisSystem::BuildGraph() {
  frames::TracedOperation traced;
  auto picks = [&](const char* suffix) {
    return new QORFeatureImportAgent(GetName() + suffix, nullptr, 0, MfNoFeaturization, nullptr, 0);
  };
  auto listens = [&](const char* suffix) { return new QORDialogAgent(GetName() + suffix, 0, QORCommandBeside); };
  _Point = picks("_Point");
  _Axis = picks("_Axis");
  _CurrentElem = listens("_currentElem");
  _OK = listens("_OK");
  _Cancel = listens("_CANCEL");
  for (const char* type : {QORIMfPoint::ClassName(), QORPoint::ClassName()}) _Point->AddElementType(type);
  for (const char* type :
       {QORIMfLine::ClassName(), QORLine::ClassName(), QORIMfPlane::ClassName(), QORPlane::ClassName()})
    _Axis->AddElementType(type);
  _Panel = new QORPanel3DAxisSystem(qor::MainWindow(), this, GetName() + "Panel");

  QORDialogState *point = GetInitialState("GetPoint"), *direction = AddDialogState("GetDirectionOrPoint");
  for (QORCommand* agent : std::initializer_list<QORCommand*>{_Point, _CurrentElem, _OK, _Cancel, _Panel})
    point->AddDialogAgent(agent);
  for (QORCommand* agent : std::initializer_list<QORCommand*>{_Axis, _Point, _CurrentElem, _OK, _Cancel, _Panel})
    direction->AddDialogAgent(agent);

  auto store = [this](QORFeatureImportAgent* agent) {
    return QORDialogAction([this, agent] { StoreDirectionOrPoint(agent); });
  };
  auto leadsTo = [this](int type) {
    return AndCondition(IsOutputSetCondition(_CurrentElem),
                        QORDialogCondition([this, type] { return IsTargetStateOkWithType(type); }));
  };
  AddTransition(direction, direction, IsOutputSetCondition(_Axis), store(_Axis));
  AddTransition(direction, direction, IsOutputSetCondition(_Point), store(_Point));
  AddTransition(point, point, IsOutputSetCondition(_Point), store(_Point));
  AddTransition(direction, point, leadsTo(0));
  AddTransition(point, direction, leadsTo(1));
  for (QORDialogState* state : {direction, point}) {
    AddTransition(
        state, nullptr,
        AndCondition(IsOutputSetCondition(_OK), QORDialogCondition([this] { return IsAxisSystemOrthogonal(); })),
        QORDialogAction([this] { CreateOrModifyAxisSystem(); }));
    AddTransition(state, nullptr, IsOutputSetCondition(_Cancel));
  }
  ConfigureBehavior();
}

void QORCom3DAxisSystem::ConfigureBehavior() {
  frames::TracedOperation traced;
  SetBehavior(0x40);
  for (QORFeatureImportAgent* agent : {_Point, _Axis}) {
    agent->SetBehavior(QORDialogAgent::ShowValue | QORDialogAgent::LeftPick);
    agent->SetAgentBehavior(MfFunctionalFeaturization | MfPermanentBody, nullptr, 0);
    agent->SetFilter(this, &QORCom3DAxisSystem::IsAValidDirectionOrPoint);
  }
  // The origin is asked for first. What was selected before and is no point would wait unseen, and become an axis
  // later.
  AddCSOClient(_Point);
}

void QORCom3DAxisSystem::SetPanelAcceptOnNotify() {
  frames::TracedOperation traced;
  for (int element = Origin; element < Elements; ++element) {
    QORDlgSelectorList* line = _Panel->GetDirectionSelector(element);
    _CurrentElem->AcceptOnNotify(line, line->GetSelectNotification());
  }
  _OK->AcceptOnNotify(_Panel, _Panel->GetOKNotification());
  _Cancel->AcceptOnNotify(_Panel, _Panel->GetCancelNotification());
  _Cancel->AcceptOnNotify(_Panel, _Panel->GetWindowCloseNotification());
}

// ---- from the start to the end

// Products have a container too, but nobody would see an axis system there.
static QORIContainer_var GetUIActiveFeatContainer() {
  QORPathElement path = QORMMUIServices::UIActivePath();
  QORISpecObject_var active = qor::Take(path.Search(QORISpecObject::ClassId()));
  return qor::PartOf(active) ? active->GetFeatContainer() : nullptr;
}

QORIMf3DAxisSystemManager_var QORCom3DAxisSystem::GetManager() const { return GetUIActiveFeatContainer(); }

int QORCom3DAxisSystem::Activate(QORCommand*, QORNotification*) {
  frames::TracedOperation traced;
  if (!std::exchange(_Deactivated, false)) {
    _UndoAtEnd = true;
    ExecuteUndoAtEnd();
    if (_Editor) _SavedLocalAxis = _Editor->GetCurrentLocalAxisSystem();
    if (!_EditedAxisSystem) CreateAxisSystem();
    if (!_EditedAxisSystem) {  // there is no part to make it in
      RequestDelayedDestruction();
      return 0;
    }
    _EditedAxisSystem->GetParm(_Coord);
    if (!QORISpecObject_var(_EditedAxisSystem)->IsUpToDate(nullptr)) UpdateSequence();  // else it would be a change
    SubscribeToLiteralsChangeValue();
    _Panel->Build();
    ValuateCoordWithCompassPosition();
    SubscribeToCompassMove();
    ShowElements();
    SetPanelDirectLabel();
    SetPanelAcceptOnNotify();
  }
  _Panel->SetVisibility(QORDialog::Shown);
  return 0;
}

void QORCom3DAxisSystem::CreateAxisSystem() {
  frames::TracedOperation traced;
  QORIMf3DAxisSystemFactory_var factory = GetUIActiveFeatContainer();
  if (!factory) return;
  QORMathAxis axis = _SavedLocalAxis;
  if (QORIMf3DAxisSystem_var model = _TemplateAxisSystem) {
    factory->CreateAxisSystem(model, _EditedAxisSystem);
    if (_EditedAxisSystem) _EditedAxisSystem->GetMathAxis(axis);
  } else {
    factory->CreateAxisSystem(axis, _EditedAxisSystem);
    for (int element = Origin; _EditedAxisSystem && element < Elements; ++element)
      SetElemType(element, QORAxisSystemElementDirection);
  }
  if (!_EditedAxisSystem) return;
  frames::JournallingCreation(_EditedAxisSystem);
  if (QORIMf3DAxisSystemManager_var manager = GetManager()) manager->SetCurrentAxisSystem(_EditedAxisSystem);
  if (_Editor) _Editor->SetCurrentLocalAxisSystem(axis);
}

// Each name makes the element after it the current one, so people go on there.
void QORCom3DAxisSystem::ShowElements() {
  frames::TracedOperation traced;
  for (int element = Origin; element < Elements; ++element)
    if (GetElemType(element) == QORAxisSystemCoordinatesDirection)
      _Panel->SetDirectionSelectorLineToCoordinates(element);
    else
      _Panel->SetDirectionName(element, GetDirectionOrPoint(element));
  for (int axis = XAxis; axis <= ZAxis; ++axis)
    if (GetElemType(axis) == QORAxisSystemOppositeDirection) _Panel->SetCurrentCheckButtonCheck(axis - 1);
  bool current = false;
  _EditedAxisSystem->IsCurrent(current);
  if (current) _Panel->SetCurrentCheckButtonCheck();
}

int QORCom3DAxisSystem::Desactivate(QORCommand*, QORNotification*) {
  frames::TracedOperation traced;
  _Deactivated = true;
  if (_Panel) _Panel->SetVisibility(QORDialog::Hidden);
  if (_CoordPanel) _CoordPanel->SetVisibility(QORDialog::Hidden);
  return 0;
}

int QORCom3DAxisSystem::Cancel(QORCommand*, QORNotification*) {
  frames::TracedOperation traced;
  RemoveSubscribeToCompassMove();
  StopTyping();
  if (_UndoAtEnd && _Editor) _Editor->SetCurrentLocalAxisSystem(_SavedLocalAxis);
  for (QORCommand* served :
       std::initializer_list<QORCommand*>{_CoordPanel, _Panel, _Point, _Axis, _CurrentElem, _OK, _Cancel})
    if (served) served->RequestDelayedDestruction();
  _CoordPanel = nullptr;
  _Panel = nullptr;
  _Point = nullptr;
  _Axis = nullptr;
  _CurrentElem = nullptr;
  _OK = nullptr;
  _Cancel = nullptr;
  _Editor = nullptr;
  return 0;
}

unsigned char QORCom3DAxisSystem::NoUndoAtEnd(void*) {
  frames::TracedOperation traced;
  _UndoAtEnd = false;
  return QORStateCommand::NoUndoAtEnd();
}

// ---- what defines the axis system

int QORCom3DAxisSystem::GetElemType(int element) const {
  frames::TracedOperation traced;
  int type = QORAxisSystemElementPoint;
  if (element == Origin) {
    _EditedAxisSystem->GetOriginType(type);
    return type;
  }
  QORAxisSystemDirectionType direction{};
  _EditedAxisSystem->GetAxisType(element, direction);
  return direction;
}

void QORCom3DAxisSystem::SetElemType(int element, int type) {
  frames::TracedOperation traced;
  if (element != Origin && type == QORAxisSystemCoordinatesDirection) _EditedAxisSystem->HoldTypedAxes(true);
  if (element == Origin)
    _EditedAxisSystem->SetOriginType(type);
  else
    _EditedAxisSystem->SetAxisType(element, QORAxisSystemDirectionType(type));
}

QORBaseUnknown_var QORCom3DAxisSystem::GetDirectionOrPoint(int element) const {
  frames::TracedOperation traced;
  QORBaseUnknown_var value;
  element == Origin ? _EditedAxisSystem->GetOriginPoint(value) : _EditedAxisSystem->GetAxisDirection(element, value);
  return value;
}

HRESULT QORCom3DAxisSystem::SetDirectionOrPoint(int element, const QORBaseUnknown_var& value) {
  frames::TracedOperation traced;
  return element == Origin ? _EditedAxisSystem->SetOriginPoint(value)
                           : _EditedAxisSystem->SetAxisDirection(element, value);
}

void QORCom3DAxisSystem::UnsetDirection(int element) {
  frames::TracedOperation traced;
  SetDirectionOrPoint(element, nullptr);
  UpdateSequence();
}

// That the axes are not orthogonal is an error of the update. The panel tells it, and OK refuses it.
void QORCom3DAxisSystem::UpdateSequence() {
  frames::TracedOperation traced;
  QORISpecObject_var feature = _EditedAxisSystem;
  bool writesAlready = std::exchange(writesParameters, true);
  QORError* error = qor::Guard([&] {
    feature->SetUpToDate(0);
    feature->Update(nullptr);
  });
  writesParameters = writesAlready;
  if (error) frames::Trace(error->GetNLSMessage());
  Flush(error);
  SetPanelDirectLabel();
}

void QORCom3DAxisSystem::SetPanelDirectLabel() {
  frames::TracedOperation traced;
  int direct = QORAxisSystemNotOrthogonal;
  if (_Panel && _EditedAxisSystem->IsDirect(direct) >= 0) _Panel->SetDirectLabel(direct);
}

// ---- picks

bool QORCom3DAxisSystem::IsTargetStateOkWithType(int type) const {
  frames::TracedOperation traced;
  return type == (_Panel && _Panel->GetCurrentElem() != Origin);
}

// An axis takes nothing that another element has, nor what belongs to the axis system itself.
unsigned char QORCom3DAxisSystem::IsAValidDirectionOrPoint(QORDialogAgent* agent, void*) {
  frames::TracedOperation traced;
  if (!_EditedAxisSystem || !_Panel) return 1;
  QORBaseUnknown_var candidate = static_cast<QORFeatureImportAgent*>(agent)->GetElementValue();
  int element = _Panel->GetCurrentElem();
  for (int other = Origin; element != Origin && other < Elements; ++other)
    if (other != element && candidate && AreElementsEqual(candidate, GetDirectionOrPoint(other))) {
      frames::Trace("Already Selected");
      return 0;
    }
  if (!QORIBRepAccess_var(candidate)) return 1;
  QORIBRepAccess_var own[2];
  if (element == Origin) {
    _EditedAxisSystem->GetOriginPointBRepAccess(own[0]);
  } else {
    _EditedAxisSystem->GetAxisBRepAccess(element, own[0]);
    _EditedAxisSystem->GetPlaneBRepAccess(element, own[1]);
  }
  for (const QORIBRepAccess_var& part : own)
    if (part && AreElementsEqual(candidate, part)) return 0;
  return 1;
}

// What is picked a second time is taken away. An element that the axis system refuses leaves it as it was.
void QORCom3DAxisSystem::StoreDirectionOrPoint(QORFeatureImportAgent* agent) {
  frames::TracedOperation traced;
  int element = _Panel->GetCurrentElem();
  QORBaseUnknown_var picked = agent->GetElementValue(), former = GetDirectionOrPoint(element);
  if (AreElementsEqual(picked, former)) {
    UnsetDirection(element);
  } else {
    SetDirectionOrPoint(element, picked);
    UpdateSequence();
  }
  QORBaseUnknown_var present = GetDirectionOrPoint(element);
  bool isLeftOver = agent->FeaturizedElement() && !(picked == present);
  _Panel->SetDirectionName(element, present);
  agent->InitializeAcquisition();
  if (LifeCycleObject_var selection = isLeftOver ? picked : nullptr) selection->remove(0);
}

void QORCom3DAxisSystem::CurrentElemAgentInitializeAcquisition() {
  frames::TracedOperation traced;
  if (_CurrentElem) _CurrentElem->InitializeAcquisition();
}

// ---- the end

bool QORCom3DAxisSystem::IsAxisSystemOrthogonal() {
  frames::TracedOperation traced;
  int direct = QORAxisSystemNotOrthogonal;
  bool isKnown = _EditedAxisSystem->IsDirect(direct) >= 0;
  if (isKnown && direct != QORAxisSystemNotOrthogonal) return true;

  static const struct {
    const char *titleKey, *title, *messageKey, *message;
  } notOrthogonal = {"NotOrthogonal.Title", "Not orthogonal direct coordinate system", "NotOrthogonal.Message",
                     "The coordinate system is not orthogonal. Check the coordinates of the axes."},
    unexpected = {"Unexpected.Title", "Unexpected error", "Unexpected.Message", "An unexpected error occured"};

  const auto& texts = isKnown ? notOrthogonal : unexpected;
  new QORMMUINotify(_Panel->GetResourceValueFromKey(texts.messageKey, texts.message),
                    _Panel->GetResourceValueFromKey(texts.titleKey, texts.title), QORDlgNotify::Information);
  _OK->InitializeAcquisition();
  return false;
}

// What nobody defined stays where it is now.
void QORCom3DAxisSystem::CreateOrModifyAxisSystem() {
  frames::TracedOperation traced;
  Dump();
  for (int element = Origin; element < Elements; ++element)
    if (!GetDirectionOrPoint(element)) SetElemType(element, QORAxisSystemCoordinatesDirection);
  frames::JournallingModification(_EditedAxisSystem);
  StopTyping();
  NoUndoAtEnd();
  UpdateAfterChange(_EditedAxisSystem);
}

void QORCom3DAxisSystem::Dump() const {
  frames::TracedOperation traced;
  if (!frames::UITrace().IsActive()) return;
  static const char* const names[] = {"Origin", "X Axis", "Y Axis", "Z Axis"};
  for (int element = Origin; element < Elements; ++element) {
    QORIAlias_var value = GetDirectionOrPoint(element);
    std::string text = std::string(names[element]) + ": " + (value ? value->GetAlias().ToUtf8() : "NONE");
    for (const QORICkeParm_var& coordinate : _Coord[element])
      text += " " + std::to_string(QORIParmAsStored_var(coordinate)->Get());
    frames::Trace(text.c_str());
  }
}

// ---- buttons of the panel

void QORCom3DAxisSystem::OnCurrentCheckButtonSelection(bool checked) {
  frames::TracedOperation traced;
  QORIMf3DAxisSystemManager_var manager = GetManager();
  if (!manager) return;
  QORMathAxis axis;
  if (checked) _EditedAxisSystem->GetMathAxis(axis);
  manager->SetCurrentAxisSystem(checked ? _EditedAxisSystem : QORIMf3DAxisSystem_var());
  if (_Editor) _Editor->SetCurrentLocalAxisSystem(axis);
}

void QORCom3DAxisSystem::OnReverseCheckButtonSelection(int axis, bool checked) {
  frames::TracedOperation traced;
  int element = axis + 1, type = GetElemType(element);
  if (type == QORAxisSystemElementDirection && checked)
    SetElemType(element, QORAxisSystemOppositeDirection);
  else if (type == QORAxisSystemOppositeDirection && !checked)
    SetElemType(element, QORAxisSystemElementDirection);
  else if (type != QORAxisSystemCoordinatesDirection)
    return;
  writesParameters = true;
  for (const QORICkeParm_var& coordinate : _Coord[element]) {
    QORIParmAsStored_var number = coordinate;
    number->Set(0 - number->Get());  // never -0
  }
  writesParameters = false;
  UpdateSequence();
}

void QORCom3DAxisSystem::CreateAndDisplayCoordPanel(int element) {
  frames::TracedOperation traced;
  static const char* const names[] = {"OriginCoordPanel", "XAxisCoordPanel", "YAxisCoordPanel", "ZAxisCoordPanel"};
  _CoordPanel = new QORAxisSystemPanelCoord(_Panel, names[element]);
  _CoordPanel->BuildPanel(_Coord[element][0], _Coord[element][1], _Coord[element][2]);
  _CoordPanel->SetVisibility(QORDialog::Shown);
}

// ---- coordinates that people type

void QORCom3DAxisSystem::SubscribeToLiteralsChangeValue() {
  frames::TracedOperation traced;
  for (auto& row : _Coord)
    for (const QORICkeParm_var& coordinate : row)
      AddCallback(coordinate, QORIParmEvents_var(coordinate)->GetValueEventName(),
                  &QORCom3DAxisSystem::WhenLiteralsChangeValue, row);
}

void QORCom3DAxisSystem::StopTyping() {
  frames::TracedOperation traced;
  if (_EditedAxisSystem) _EditedAxisSystem->HoldTypedAxes(false);
  for (auto& row : _Coord)
    for (const QORICkeParm_var& coordinate : row)
      if (coordinate) RemoveSubscriberCallbacks(coordinate);
}

void QORCom3DAxisSystem::WhenLiteralsChangeValue(const char*, void*, QORNotification*, void* row, long) {
  frames::TracedOperation traced;
  if (writesParameters) return;
  if (row != _Coord[Origin]) _EditedAxisSystem->HoldTypedAxes(true);
  UpdateSequence();
}

// ---- the compass

static QORI3DCompass* CompassOf(QORFrmEditor* editor) { return editor ? editor->GetCompass() : nullptr; }

// Where it stands, all four elements are given by its coordinates.
void QORCom3DAxisSystem::ValuateCoordWithCompassPosition() {
  frames::TracedOperation traced;
  QORI3DCompass* compass = CompassOf(_Editor);
  if (!compass || compass->IsInDefaultState()) return;
  writesParameters = true;
  _EditedAxisSystem->SetMathAxis(QORMMUIServices::UIActivePlace().Inverse() * compass->GetPosition());
  writesParameters = false;
  UpdateSequence();
  for (int element = Origin; element < Elements; ++element) _Panel->SetDirectionSelectorLineToCoordinates(element);
}

void QORCom3DAxisSystem::SubscribeToCompassMove() {
  frames::TracedOperation traced;
  QORI3DCompass* compass = CompassOf(_Editor);
  if (!compass) return;
  for (const char* event : {QORManipulate::ClassName(), QOREndManipulate::ClassName()})
    AddAnalyseNotificationCB(compass->GetGlider(), event, &QORCom3DAxisSystem::ModifyWithCompass);
}

void QORCom3DAxisSystem::RemoveSubscribeToCompassMove() {
  frames::TracedOperation traced;
  if (QORI3DCompass* compass = CompassOf(_Editor)) RemoveAnalyseNotificationCB(compass->GetGlider());
}

void QORCom3DAxisSystem::ModifyWithCompass(QORCommand*, QORNotification*, void*) {
  frames::TracedOperation traced;
  if (_Panel) ValuateCoordWithCompassPosition();
}
