#include "BondDesk/commands/QORComGenericConstraint.h"

#include "BondDesk/commands/constraint_log.h"
#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/dialog_reports.h"
#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/dimensions/providing/QORNotifySectorChangedOnDrag.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "commands/agents/QORAgentSet.h"
#include "commands/history/turn.h"
#include "features/journal/Journal.h"
#include "panels/QORDialog.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgSeparatorItem.h"
#include "system/catalogs.h"

using Command = QORComGenericConstraint;

QORComGenericConstraint::QORComGenericConstraint(const QORString& name, QORCommandMode mode)
    : QORStateCommand(name, 0, mode) {}

QORComGenericConstraint::~QORComGenericConstraint() {
  RemoveCstSector();
  CleanCtx();
}

void QORComGenericConstraint::Trace(const char* operation, const char* text) const {
  qor::TraceDialog(*this, operation, text);
}

// ---- from the start to the end

int QORComGenericConstraint::Activate(QORCommand*, QORNotification*) {
  Trace("Activate");
  if (_Deactivated) {
    _Deactivated = 0;
    return 0;
  }
  _Cst = nullptr;
  _UndoAtEnd = 0;
  _UndoWanted = 1;
  CleanCtx();
  _ImportFailed = 0;
  _ImplicitExit = 0;
  _CstIndex = 0;
  _CstList = {};
  return 0;
}

int QORComGenericConstraint::Desactivate(QORCommand*, QORNotification*) {
  Trace("Desactivate");
  _Deactivated = 1;
  return 0;
}

// What stays goes into the log.
int QORComGenericConstraint::Cancel(QORCommand*, QORNotification*) {
  Trace("Cancel", _UndoAtEnd ? "all is undone" : "what was made stays");
  if (_Cst && !_UndoAtEnd) {
    JournalCstCreation(_Cst, LogAttributes | LogValue);
    JournalCstVisuLocation(_Cst);
  }
  RemoveCstSector();
  CleanCtx();
  return 0;
}

unsigned char QORComGenericConstraint::NoUndoAtEnd(void* data) {
  Trace("NoUndoAtEnd");
  _UndoAtEnd = 0;
  _UndoWanted = 0;
  return QORStateCommand::NoUndoAtEnd(data);
}

const char* QORComGenericConstraint::GetResourceFilename(int level) {
  return level == 0 ? "BondDesk" : QORDialogAgent::GetResourceFilename(level - 1);
}

int QORComGenericConstraint::IsOtherResourceFile(int level) { return level == 0; }

// ---- the graph

void QORComGenericConstraint::ConfigureAgents() {
  constexpr unsigned long long pick = QORDialogAgent::ShowValue | QORDialogAgent::LeftPick,
                               rightPick = QORDialogAgent::ShowValue | QORDialogAgent::RightPick;
  for (QORFeatureAgent* agent : {_Element1, _Element2, _SymElem, _MidPt}) {
    agent->SetBehavior(pick);
    AddCSOClient(agent);
    if (agent != _Element1) agent->SetFilter(this, &Command::IsNotSameElement);
  }
  _ElemCtx->SetBehavior(rightPick);
  for (const char* type : {"QORICst", "QORIDimDimensionStyle"}) _CstCtx->AddElementType(type);
  _CstCtx->SetBehavior(rightPick);
  _CtxOn->AcceptOnNotify(nullptr, "QORContext");
  _CtxOff->AcceptOnNotify(nullptr, "QOREndContext");
  _CstPos->SetBehavior(QORDialogAgent::LeftPick | QORDialogAgent::FollowMouse | 0x20);
}

void QORComGenericConstraint::BuildGraph() {
  Trace("BuildGraph");
  Initialize();
  auto named = [&](const char* suffix) { return GetName() + suffix; };
  _CstPos = new QORIndicatePathElement(named("_CstPos"));
  _ElemCtx = new QORPathElementAgent(named("_ElemCtx"));
  _CstCtx = new QORPathElementAgent(named("_CstCtx"));
  _CtxOn = new QORAcquisitionAgent(named("_CtxOn"));
  _CtxOff = new QORDialogAgent(named("_CtxOff"), 0, QORCommandBeside);

  auto orPosition = [&](const char* name, QORDialogAgent* element) {
    auto* set = new QORAgentSet(name, 0x1000);
    set->AddAgent(element);
    set->AddAgent(_CstPos);
    return set;
  };
  QORAgentSet *element2OrPosition = orPosition("_El2+Pos", _Element2),
              *symmetryOrPosition = orPosition("_SymE+Pos", _SymElem),
              *middleOrPosition = orPosition("_MidP+Pos", _MidPt);

  auto state = [&](const char* name, std::initializer_list<QORDialogAgent*> agents) {
    QORDialogState* made = AddDialogState(name);
    for (QORDialogAgent* agent : agents) made->AddDialogAgent(agent);
    return made;
  };
  QORDialogState* initial = GetInitialState("");
  QORDialogState *first = state("Element1", {_Element1, _ElemCtx, _CstCtx, _CtxOn}),
                 *second = state("Element2", {_Element2, _CtxOn}),
                 *secondOrPosition = state("Element2OrPosition", {element2OrPosition, _CtxOn}),
                 *query1 = state("Qwery State 1", {}), *query2 = state("Qwery State 2", {}),
                 *querySymmetry = state("Qwery State Sym", {}), *queryMiddle = state("Qwery State MidPt", {}),
                 *query3 = state("Qwery State 3", {}), *position = state("Position", {_CstPos, _CtxOn}),
                 *positionOrSymmetry = state("PositionOrSymmetry", {symmetryOrPosition, _CtxOn}),
                 *symmetry = state("Symmetry", {_SymElem, _CtxOn}),
                 *positionOrMiddle = state("PositionOrEquidistance", {middleOrPosition, _CtxOn}),
                 *middle = state("Equidistance", {_MidPt, _CtxOn}),
                 *lastPosition = state("Position", {_CstPos, _CtxOn});
  QORDialogState* context[7] = {};
  for (int number = 1; number <= 6; ++number) context[number] = state("", {_CtxOff});

  auto valued = [](QORDialogAgent* agent) { return IsOutputSetCondition(agent); };
  auto creates = [&](unsigned char (Command::*make)(void*)) { return Action(make, &Command::Undo, &Command::Redo); };
  QORDialogCondition canBePlaced = Condition(&Command::IsAMoveableDimCst),
                     isSymmetric = Condition(&Command::IsASymmetricableSet),
                     hasMiddle = Condition(&Command::IsAMiddlePointSet),
                     wantsEnd = Condition(&Command::ExitOnImplicitValidation),
                     failed = Condition(&Command::ExitOnFailure), moved = Condition(&Command::IsCstPosChanged),
                     clicked = Condition(&Command::IsCstPosValidate);
  QORDialogAction place = Action(&Command::StartCstPos), follow = Action(&Command::NewCstPos),
                  keep = Action(&Command::NoUndoAtEnd), openMenu = Action(&Command::SetCstOption),
                  placed = SequenceAction(Action(&Command::EndCstPos), keep),
                  closeMenu = creates(&Command::RemoveOption), parameterize = creates(&Command::Parameterize),
                  constrain = creates(&Command::Constrain), makeSymmetric = creates(&Command::Symmetry),
                  makeMiddle = creates(&Command::MiddlePoint);

  // Each row: in a state, what leads where. The first row that holds counts, and no target ends the command.
  const struct {
    QORDialogState* from;
    QORDialogCondition condition;
    QORDialogAction action;
    QORDialogState* to;
  } transitions[] = {
      // What was selected before the start.
      {initial, AndCondition(valued(_SymElem), isSymmetric), makeSymmetric, query3},
      {initial, AndCondition(valued(_MidPt), hasMiddle), makeMiddle, query3},
      {initial, OrCondition(valued(_SymElem), valued(_MidPt)), Action(&Command::RefuseSelected), nullptr},
      {initial, valued(_Element2), constrain, query2},
      {initial, valued(_Element1), parameterize, query1},
      {initial, nullptr, nullptr, first},

      {first, valued(_CstCtx), openMenu, context[1]},
      {first, valued(_ElemCtx), Action(&Command::SetElemOption), context[1]},
      {first, valued(_Element1), parameterize, query1},
      {context[1], valued(_CtxOff), closeMenu, nullptr},

      {query1, AndCondition(wantsEnd, canBePlaced), place, position},
      {query1, wantsEnd, keep, nullptr},
      {query1, failed, nullptr, nullptr},
      {query1, canBePlaced, place, secondOrPosition},
      {query1, nullptr, nullptr, second},

      {second, valued(_CtxOn), openMenu, context[2]},
      {second, valued(_Element2), constrain, query2},
      {context[2], valued(_CtxOff), closeMenu, query1},
      {secondOrPosition, valued(_CtxOn), openMenu, context[2]},
      {secondOrPosition, moved, follow, secondOrPosition},
      {secondOrPosition, valued(_Element2), constrain, query2},
      {secondOrPosition, clicked, placed, nullptr},

      {query2, AndCondition(wantsEnd, canBePlaced), place, position},
      {query2, wantsEnd, keep, nullptr},
      {query2, failed, nullptr, nullptr},
      {query2, isSymmetric, nullptr, querySymmetry},
      {query2, hasMiddle, nullptr, queryMiddle},
      {query2, canBePlaced, place, position},
      {query2, Condition(&Command::IsAConstraintCreated), keep, nullptr},
      {query2, nullptr, keep, nullptr},

      {position, valued(_CtxOn), openMenu, context[3]},
      {position, moved, follow, position},
      {position, clicked, placed, nullptr},
      {context[3], valued(_CtxOff), closeMenu, query2},

      {querySymmetry, canBePlaced, place, positionOrSymmetry},
      {querySymmetry, nullptr, nullptr, symmetry},
      {symmetry, valued(_CtxOn), openMenu, context[4]},
      {symmetry, valued(_SymElem), makeSymmetric, query3},
      {context[4], valued(_CtxOff), closeMenu, query2},
      {positionOrSymmetry, moved, follow, positionOrSymmetry},
      {positionOrSymmetry, valued(_SymElem), makeSymmetric, query3},
      {positionOrSymmetry, clicked, placed, nullptr},
      {positionOrSymmetry, valued(_CtxOn), openMenu, context[4]},

      {queryMiddle, canBePlaced, place, positionOrMiddle},
      {queryMiddle, nullptr, nullptr, middle},
      {middle, valued(_CtxOn), openMenu, context[5]},
      {middle, valued(_MidPt), makeMiddle, query3},
      {context[5], valued(_CtxOff), closeMenu, query2},
      {positionOrMiddle, moved, follow, positionOrMiddle},
      {positionOrMiddle, valued(_MidPt), makeMiddle, query3},
      {positionOrMiddle, clicked, placed, nullptr},
      {positionOrMiddle, valued(_CtxOn), openMenu, context[5]},

      {query3, AndCondition(wantsEnd, canBePlaced), place, lastPosition},
      {query3, wantsEnd, keep, nullptr},
      {query3, failed, nullptr, nullptr},
      {query3, canBePlaced, place, lastPosition},
      {query3, Condition(&Command::IsAConstraintCreated), keep, nullptr},
      {query3, nullptr, nullptr, nullptr},

      {lastPosition, valued(_CtxOn), openMenu, context[6]},
      {lastPosition, moved, follow, lastPosition},
      {lastPosition, clicked, placed, nullptr},
      {context[6], valued(_CtxOff), closeMenu, query3},
  };

  for (const auto& row : transitions) AddTransition(row.from, row.to, row.condition, row.action);
  ConfigureBehavior();
}

// ---- making constraints

unsigned char QORComGenericConstraint::Make(std::initializer_list<QORFeatureAgent*> agents,
                                            unsigned char (Command::*create)()) {
  QORICst_var former = _Cst;
  unsigned char made = 0;
  int error = 0;
  for (QORFeatureAgent* agent : agents)
    if (!error) error = agent->AgentError();
  if (error)
    WhenImportFailed(error);
  else
    made = (this->*create)();
  if (made && _Cst) {
    if (agents.size() > 1 && former && former != _Cst) DeleteCst(former);
    Update(_Cst);
  } else if (!_Cst) {
    _Cst = former;
  }
  Do(_Cst);
  return made;
}

unsigned char QORComGenericConstraint::Parameterize(void*) {
  Trace("Parameterize");
  return Make({_Element1}, &Command::CreateMonoParCst);
}

unsigned char QORComGenericConstraint::Constrain(void*) {
  Trace("Constrain");
  return Make({_Element1, _Element2}, &Command::CreateBiParCst);
}

unsigned char QORComGenericConstraint::Symmetry(void*) {
  Trace("Symmetry");
  return Make({_Element1, _Element2, _SymElem}, &Command::CreateSymmetryCst);
}

unsigned char QORComGenericConstraint::MiddlePoint(void*) {
  Trace("MiddlePoint");
  return Make({_Element1, _Element2, _MidPt}, &Command::CreateMiddlePointCst);
}

void QORComGenericConstraint::DeleteCst(const QORICst_var& constraint) {
  Trace("DeleteCst");
  if (!constraint) return;
  if (_SectorPublisher && _SectorPublisher == constraint) {
    RemoveCstSector();
    _SectorPublisher = nullptr;
  }
  CstUI_FEDelete(constraint);
}

void QORComGenericConstraint::Update(const QORISpecObject_var&) { Trace("Update"); }

unsigned char QORComGenericConstraint::IsAConstraintCreated(void*) { return bool(_Cst); }

// ---- what was made so far

unsigned char QORComGenericConstraint::Do(const QORICst_var& constraint) {
  Trace("Do");
  _UndoAtEnd = _UndoWanted;
  if (_UndoAtEnd) ExecuteUndoAtEnd();
  _CstIndex = std::min(_CstIndex, _CstList.Size()) + 1;
  while (_CstList.Size() >= _CstIndex) _CstList.RemovePosition(_CstList.Size());
  _CstList.Append(constraint);
  _Cst = constraint;
  SaveEdition();
  return 1;
}

unsigned char QORComGenericConstraint::Undo(void*) {
  Trace("Undo");
  _DimGeoVisu = nullptr;
  _CstIndex = std::max(_CstIndex - 1, 0);
  if (_CstIndex >= 1) _Cst = _CstList[_CstIndex];
  return 1;
}

unsigned char QORComGenericConstraint::Redo(void*) {
  Trace("Redo");
  _DimGeoVisu = nullptr;
  _CstIndex = std::min(_CstIndex + 1, _CstList.Size());
  if (_CstIndex >= 1) _Cst = _CstList[_CstIndex];
  return 1;
}

void QORComGenericConstraint::SaveEdition() { Trace("SaveEdition"); }

// ---- the dimension

// It is drawn only when the picture is, so it may have to be built now.
static QORCstDimRep* FindDimension(const QORI3DGeoVisu_var& display) {
  return display ? QORCstDimRep::SafeCast(display->GetRep()) : nullptr;
}

unsigned char QORComGenericConstraint::IsAMoveableDimCst(void*) {
  QORIDimCst_var dimension = _Cst;
  if (!dimension) return 0;
  QORCstDimType* type = QORCstDimType::GetCstDimType(dimension);
  return !type->HasIconicLook() && type->IsManipulable(dimension) && FindDimension(_Cst);
}

// The mouse must reach what lies behind the dimension that follows it.
unsigned char QORComGenericConstraint::StartCstPos(void*) {
  Trace("StartCstPos");
  _DimGeoVisu = _Cst;
  if (!_DimGeoVisu) return 1;
  if (QORCstDimRep* dimension = FindDimension(_DimGeoVisu)) dimension->SetPickMode(1);
  RemoveCstSector();
  _SectorPublisher = _Cst->GetImpl();
  _SectorCallback = AddCallback(_SectorPublisher, QORNotifySectorChangedOnDrag::ClassName(), &Command::NewCstSector);
  return 1;
}

// The part may stand anywhere in a product: its dimensions know nothing of that.
void QORComGenericConstraint::SetPositionPlane(const QORMathPlane& plane) {
  _CstPos->SetMathPlane(QORMMUIServices::UIActivePlace() * plane);
}

QORCstDimRep* QORComGenericConstraint::FollowPosition() {
  bool isNew = !_DimGeoVisu;
  if (isNew) StartCstPos(nullptr);
  QORMathPoint position = QORMMUIServices::UIActivePlace().Inverse() * _CstPos->GetMathPoint();
  position.GetCoord(_CstPosition);
  _CstAxis.SetOrigin(position);
  QORCstDimRep* dimension = FindDimension(_DimGeoVisu);
  if (dimension)
    dimension->SetPlace(QORMMUIServices::UIActivePlace());
  else
    _DimGeoVisu = nullptr;
  return dimension;
}

// Following the mouse is no step of the user: else it would stand between him and the undo of the last pick.
unsigned char QORComGenericConstraint::NewCstPos(void*) {
  features::Journal::Pause pause;
  if (QORCstDimRep* dimension = FollowPosition()) dimension->Drag(_CstAxis);
  return 1;
}

unsigned char QORComGenericConstraint::EndCstPos(void*) {
  Trace("EndCstPos");
  if (QORCstDimRep* dimension = FollowPosition()) {
    dimension->Drag(_CstAxis);
    dimension->EndDrag(_CstAxis);
    dimension->SetPickMode(0);
  }
  RemoveCstSector();
  return 1;
}

void QORComGenericConstraint::NewCstSector(const char*, void*, QORNotification* notification, void*, long) {
  if (auto* change = dynamic_cast<QORNotifySectorChangedOnDrag*>(notification)) change->ChangeSector();
}

void QORComGenericConstraint::RemoveCstSector() {
  if (_SectorPublisher && _SectorCallback) RemoveCallback(_SectorPublisher, _SectorCallback);
  _SectorCallback = 0;
}

unsigned char QORComGenericConstraint::IsCstPosChanged(void*) {
  QORNotification* last = GetLastNotification();
  return last && _CstPos->GetValuationState() == QORDialogAgent::Followed &&
         (last->IsAKindOf(QORMove::ClassName()) || last->IsAKindOf(QORPreactivate::ClassName()) ||
          last->IsAKindOf(QOREndPreactivate::ClassName()));
}

unsigned char QORComGenericConstraint::IsCstPosValidate(void*) {
  QORNotification* last = GetLastNotification();
  return last && _CstPos->GetValuationState() == QORDialogAgent::Valued && last->IsAKindOf(QORActivate::ClassName());
}

// ---- contextual menus

void QORComGenericConstraint::AddItem(QORDialog* menu, const QORUnicodeString& name, MenuCallback callback,
                                      QORChangeCstData* data) {
  auto* slot = std::find(std::begin(_CtxData), std::end(_CtxData), nullptr);
  if (data && slot != std::end(_CtxData)) *slot = data;
  auto* item = new QORDlgPushItem(menu, name.ConvertToChar());
  TitleByType(*item);
  AddAnalyseNotificationCB(item, item->GetActivateNotification(), callback, data);
}

void QORComGenericConstraint::AddSeparator(QORDialog* menu, const char* name) { new QORDlgSeparatorItem(menu, name); }

void QORComGenericConstraint::SetTexts(QORDialog* menu) {
  menu->AddResourcePath("BondDesk", "BondDesk.ConstraintPanel.Frame");
}

// The menu opened on a constraint, or anywhere while one is being made.
QORICst_var QORComGenericConstraint::FindMenuConstraint(QORDialog*& menu) {
  if (_CstCtx->GetValue()) {
    _MenuAgent = _CstCtx;
    menu = dynamic_cast<QORDialog*>(_CstCtx->GetContextualMenu());
    QORBaseUnknown_var picked = _CstCtx->GetElementValue();
    if (QORICst_var constraint = picked) return constraint;
    QORIDimDimensionStyle_var style = picked;
    return style ? QORBaseUnknown_var(style->GetDimCst()) : nullptr;
  }
  _MenuAgent = _CtxOn;
  auto* context = dynamic_cast<QORContext*>(GetLastNotification());
  menu = context ? dynamic_cast<QORDialog*>(context->GetContextualMenu()) : nullptr;
  return _Cst;
}

void QORComGenericConstraint::AddRadiusItem(QORDialog* menu, const QORICst_var& constraint) {
  bool once = constraint->GetCstAttrValue(QORCstAttr_Dimension) == QORCstVal_Dimension_x1;
  AddSeparator(menu, "Dimension Separator Item");
  AddItem(
      menu, once ? "Radius_x2" : "Radius_x1", &Command::ApplyChangeCst,
      new QORChangeCstData(constraint, QORCstAttr_Dimension, once ? QORCstVal_Dimension_x2 : QORCstVal_Dimension_x1));
}

// While a dimension is being made, its place can be settled from the menu.
void QORComGenericConstraint::AddPositionItem(QORDialog* menu) {
  if (_MenuAgent != _CtxOn || ExitOnImplicitValidation(nullptr) || !IsAMoveableDimCst(nullptr)) return;
  AddSeparator(menu, "Validation Separator Item");
  AddItem(menu, "SetPosition", &Command::ImplicitValidation);
}

void QORComGenericConstraint::AddDeleteItem(QORDialog* menu, QORChangeCstData* data) {
  AddSeparator(menu, "Delete Separator Item");
  AddItem(menu, "Delete", &Command::ApplyFixUnfix, data);
}

unsigned char QORComGenericConstraint::RemoveOption(void*) {
  Trace("RemoveOption");
  CleanCtx();
  for (QORDialogAgent* agent : {_MenuAgent, static_cast<QORDialogAgent*>(_CtxOn), _CtxOff})
    if (agent) agent->InitializeAcquisition();
  return 1;
}

void QORComGenericConstraint::ApplyFixUnfix(QORCommand* from, QORNotification* notification, void* data) {
  Trace("ApplyFixUnfix");
  FixElement(from, notification, data);
  if (QORICst_var fixed = static_cast<QORChangeCstData*>(data)->GetCst())
    JournalCstCreation(fixed, LogAttributes | LogValue);
  Do(_Cst);
}

void QORComGenericConstraint::ApplyChangeCst(QORCommand* from, QORNotification* notification, void* data) {
  Trace("ApplyChangeCst");
  ChangeCst(from, notification, data);
  Do(_Cst);
}

// A change of the constraint that is being made ends the command, and stays or goes with it. Any other one stays.
void QORComGenericConstraint::ChangeFromMenu(void* given, const Change& change) {
  Trace("ChangeCst");
  auto* data = static_cast<QORChangeCstData*>(given);
  QORICst_var constraint = data ? data->GetCst() : nullptr;
  if (!constraint) return;
  bool current = constraint == _Cst;
  if (current) _ImplicitExit = 1;
  QORICst_var changed = change(constraint, *data);
  if (!changed) return;
  data->SetCst(changed);
  if (current) {
    _Cst = changed;
    return;
  }
  NoUndoAtEnd();
  if (!(changed == constraint)) JournalCstCreation(changed, LogAttributes | LogValue);
}

// What is being made is written down at the end.
void QORComGenericConstraint::LogChange(const QORICst_var& constraint, const QORUnicodeString& attribute,
                                        const QORUnicodeString& value) {
  if (!(constraint == _Cst)) JournalCstAttrChange(constraint, attribute, value);
}

void QORComGenericConstraint::ImplicitValidation(QORCommand*, QORNotification*, void*) {
  Trace("ImplicitValidation");
  _ImplicitExit = 1;
}

void QORComGenericConstraint::CleanCtx() {
  for (QORChangeCstData*& data : _CtxData) delete std::exchange(data, nullptr);
}

// ---- refused elements

unsigned char QORComGenericConstraint::RefuseSelected(void*) {
  WhenImportFailed(0);
  return 1;
}

// What the elements before had goes on: a length that nothing new replaces is placed.
unsigned char QORComGenericConstraint::RefuseRepetition() {
  _ImportFailed = !_Cst;
  qor::TellUser(QORMsgCatalog::BuildMessage("BondDesk", "BondDesk.ConstraintPanel.ThereAlready.Message"));
  return 0;
}

int QORComGenericConstraint::WhenImportFailed(int error) {
  static const char* const keys[] = {"NoPossibleConstraint", "NotImported", "No2DConversion", "No3DConversion",
                                     "NoFeature"};
  std::string key = keys[error >= 1 && error <= 4 ? error : 0];
  Trace("WhenImportFailed", key.c_str());
  _ImportFailed = 1;
  return qor::ShowConstraintFailure(*this, key, "2DConstraint");
}
