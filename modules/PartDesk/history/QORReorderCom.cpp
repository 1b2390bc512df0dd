#include "PartDesk/history/QORReorderCom.h"

#include <algorithm>

#include "PartDesk/history/QORPrtMergFeat.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/structure/shape_order.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORIStructureAnalyse.h"
#include "knowledge/outside/QORISketch.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORFrmNotify.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QOR_COMMAND(QORReorderCom)

using Features = QORListValQORISpecObject_var;

// --- The order of the part ---

// The operation that takes the body into another one; empty for a body that stands by itself.
static QORISpecObject_var ConsumerOf(const QORISpecObject_var& object) {
  QORIMechanicalTool_var body = object;
  return body ? body->GetBooleanOperation() : nullptr;
}

// A body that an operation takes in counts as standing where the operation stands.
static QORISpecObject_var LogicalFatherOf(const QORISpecObject_var& object) {
  QORISpecObject_var operation = ConsumerOf(object);
  QORIMechanicalFeature_var member = operation ? operation : object;
  return member ? QORISpecObject_var(member->GetMechanicalFather()) : nullptr;
}

static void GetAllMyChildren(const QORISpecObject_var& object, Features& order);

static void AddBody(const QORISpecObject_var& body, Features& order) {
  order.Append(body);
  GetAllMyChildren(body, order);
}

// All that stands below the object, in the order of building. A body that an operation takes in comes behind it.
static void GetAllMyChildren(const QORISpecObject_var& object, Features& order) {
  for (auto& child : qor::ChildrenOf(object, QORIMechanicalFeature::ClassName())) {
    if (QORIPrtBooleanOperation_var operation = child) {
      order.Append(child);
      if (QORIMechanicalTool_var body = operation->GetSecondOperand()) AddBody(body, order);
    } else if (QORIMechanicalTool_var(child)) {
      if (!ConsumerOf(child)) AddBody(child, order);
    } else if (QORIShapeFeatureBody_var(child)) {
      order.Append(child);
      order.Append(qor::ChildrenOf(child, QORISketch::ClassName()));
    } else if (QORISketch_var(child)) {
      order.Append(child);
    }
  }
}

static QORISpecObject_var BodyAround(const QORISpecObject_var& object) {
  return QORMMUIServices(object).Father(QORIMechanicalTool::ClassId());
}

// --- The command ---

QORReorderCom::QORReorderCom()
    : QORStateCommand("QORReorderCom"),
      forbiddenMarks(QORMMUIForHL::TreeNodes),
      panel(new QORPrtMergFeat(" ")),
      warning(new QORFrmNotify(qor::MainWindow(), "WarningPanel", 0x100200)) {
  panel->SetFather(this);
  warning->SetFather(this);
}

const char* QORReorderCom::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level - 1) : "QORReorderCom";
}

void QORReorderCom::BuildGraph() {
  auto listen = [](const char* name, QORCommand* sender, std::initializer_list<QORNotification*> notifications) {
    auto* agent = new QORDialogAgent(name);
    for (auto* notification : notifications) agent->AcceptOnNotify(sender, notification);
    return agent;
  };
  okAgent = listen("panAgentOK", panel, {panel->GetOKNotification()});
  cancelAgent = listen("panAgentCancel", panel, {panel->GetCancelNotification(), panel->GetWindowCloseNotification()});
  warningAgent = listen("warningAgent", warning, {warning->GetOKNotification()});
  shapeAgent = new QORPathElementAgent("ReoShapeAgent", QORIShapeFeatureBody::ClassName(), QORDialogAgent::PickAndShow);
  shapeAgent->SetPrompt("Sel Feature to Reorder");
  AddCSOClient(shapeAgent);
  locationAgent =
      new QORPathElementAgent("Feature", QORIShapeFeatureBody::ClassName(), QORDialogAgent::PickAndShow | 32);
  locationAgent->AddElementType(QORIMechanicalTool::ClassName());
  locationAgent->SetPrompt("Sel Feature for Reorder location");
  // The check button is there once the panel is filled.
  if (QORMmuLevelManager::REORDER_CHILDREN() == 1) childrenAgent = new QORDialogAgent("CheckChildrenAgent");

  QORDialogState *initial = GetInitialState("InitialState"), *place = AddDialogState("StateLoc"),
                 *end = AddDialogState("EndState");
  initial->AddDialogAgent(shapeAgent);
  for (QORDialogAgent* agent : {static_cast<QORDialogAgent*>(locationAgent), cancelAgent, warningAgent}) {
    place->AddDialogAgent(agent);
    end->AddDialogAgent(agent);
  }
  end->AddDialogAgent(okAgent);
  if (childrenAgent) end->AddDialogAgent(childrenAgent);

  AddTransition(initial, place, IsOutputSetCondition(shapeAgent), Action(&QORReorderCom::Init));
  AddTransition(place, GetCancelState(), IsOutputSetCondition(cancelAgent));
  AddTransition(place, end, IsOutputSetCondition(locationAgent), Action(&QORReorderCom::ActLocFeat));
  AddTransition(end, place, IsOutputSetCondition(warningAgent), Action(&QORReorderCom::WarningHide));
  AddTransition(end, end, IsOutputSetCondition(locationAgent), Action(&QORReorderCom::ActLocFeat));
  if (childrenAgent)
    AddTransition(end, end, IsOutputSetCondition(childrenAgent), Action(&QORReorderCom::CheckChildren));
  AddTransition(end, nullptr, IsOutputSetCondition(okAgent), Action(&QORReorderCom::Reorder));
  AddTransition(end, GetCancelState(), IsOutputSetCondition(cancelAgent));
}

int QORReorderCom::Activate(QORCommand*, QORNotification*) {
  uiTrace("QORReorderCom::Activate");
  if (part) return 0;  // it was only suspended
  part = qor::Take(QORMMUIServices::UIActivePath().Search(QORIPrtPart::ClassId()));
  return 0;
}

int QORReorderCom::Cancel(QORCommand*, QORNotification*) {
  uiTrace("QORReorderCom::Cancel");
  tried.reset();
  return 0;
}

// --- The feature, and where it cannot go ---

static void TellWhyNot(const char* key, const QORISpecObject_var& feature) {
  QORUnicodeString name = qor::AliasOf(feature);
  qor::TellUser(QORMsgCatalog::BuildMessage("QORReorderCom", key, &name, 1));
}

// A solid without shapes of its own, such as a linked one, is what its body begins with.
const char* QORReorderCom::ReasonToStay() const {
  if (part && !(part == qor::PartOf(feature))) return "OtherPart";
  return feature->GetType() == "Solid" ? "AlwaysFirst" : nullptr;
}

bool QORReorderCom::Init(void*) {
  uiTrace("QORReorderCom::Init");
  feature = QORBaseUnknown_var(shapeAgent->GetElementValue());
  QORISpecObject_var father = feature->GetFather();
  const char* reason = ReasonToStay();
  if (reason) TellWhyNot(reason, feature);
  if (reason || !part || (father && !QORIMechanicalTool_var(father))) {
    cancelAgent->SetValuation();
    return true;
  }
  panel->InitPanel(qor::AliasOf(feature), 0);
  panel->GetOKButton()->SetSensitivity(QORDialog::Insensitive);
  if (QORDlgCheckButton* button = panel->GetCheckChildren())
    childrenAgent->AcceptOnNotify(button, button->GetModifyNotification());

  Features parents;
  if (QORIPrtProceduralView_var view = feature) view->GetLimitPositionsForReorder(parents);
  ConstructionDeLocList(parents);
  ConstructionDeLocListPol(parents.Size() != 0);
  ForbidOtherTurns();
  MarkForbidden();
  return true;
}

// All that stands before the last of the parents. What holds that parent is no place before it: operations around it
// are allowed, since the body that they take in is built first.
void QORReorderCom::ConstructionDeLocList(const Features& parents) {
  uiTrace("QORReorderCom::ConstructionDeLocList");
  if (!parents.Size()) return;
  GetAllMyChildren(part, LocList);
  int last = 0;
  for (auto& parent : parents) last = std::max(last, LocList.Locate(parent));
  if (!last) return;
  QORISpecObject_var around = LocList[last];
  while (LocList.Size() >= last) LocList.RemovePosition(LocList.Size());
  while (around) {
    QORISpecObject_var operation = ConsumerOf(around);
    if (operation) LocList.RemoveValue(operation);
    QORIMechanicalFeature_var member = around;
    around = operation || !member ? operation : QORISpecObject_var(member->GetMechanicalFather());
  }
}

void QORReorderCom::ConstructionDeLocListPol(bool isLimited) {
  uiTrace("QORReorderCom::ConstructionDeLocListPol");
  if (QORIShapeFeatureProperties_var kind = feature) {
    if (kind->IsAContextualFeature() == 1) {
      if (isLimited) ForbidOtherBodies();
      LocList.Append(qor::ChildrenOf(part, QORIMechanicalTool::ClassName()));
    }
    if (kind->GetPolarity() != "PrtAdd") LocList.Append(part->GetMainTool());
  }
  if (QORIPrtBooleanOperation_var operation = feature)
    if (QORIMechanicalTool_var body = operation->GetSecondOperand()) AddBody(body, LocList);
}

// A feature that changes what is there belongs in its own body, among those that it hangs on.
void QORReorderCom::ForbidOtherBodies() {
  Features around;
  for (QORISpecObject_var up = LogicalFatherOf(feature); up && up != part; up = LogicalFatherOf(up))
    if (QORIMechanicalTool_var(up)) around.Append(up);
  QORISpecObject_var own = QORIMechanicalFeature_var(feature)->GetMechanicalFather();
  for (auto& body : qor::ChildrenOf(part, QORIMechanicalTool::ClassName())) {
    if (ConsumerOf(body) || body == own) continue;
    if (!around.Locate(body)) {
      AddBody(body, LocList);
      continue;
    }
    for (auto& member : qor::ChildrenOf(body, QORIMechanicalFeature::ClassName())) {
      bool isShape = !!QORIShapeFeatureBody_var(member);
      if (isShape || QORISketch_var(member)) LocList.Append(member);
      if (isShape) LocList.Append(qor::ChildrenOf(member, QORISketch::ClassName()));
    }
  }
}

// Where it would come before what it needs, or behind what needs it: also in a body that an operation takes in.
void QORReorderCom::ForbidOtherTurns() {
  ShapeOrder order(feature);
  for (const char* kind : {QORIMechanicalTool::ClassName(), QORIShapeFeatureBody::ClassName()})
    for (auto& place : qor::DescendantsOf(part, kind))
      if (!order.Allows(place)) LocList.Append(place);
}

void QORReorderCom::MarkForbidden() {
  QORListValQORBaseUnknown_var places;
  for (auto& place : LocList) places.Append(place);
  forbiddenMarks.Highlight(places, nullptr);
}

// --- The place ---

// Behind the first shape of a body must follow one that can begin it.
bool QORReorderCom::BreaksFirstShape() const {
  QORIMechanicalTool_var body = location->GetFather();
  if (!body || body->GetFirstShapeFeature() != feature) return false;
  QORIShapeFeatureBody_var shape = feature;
  QORIShapeFeatureProperties_var next = shape ? shape->GetNextShape() : nullptr;
  if (!next) return false;
  return part->GetMainTool() == body ? next->GetPolarity() != "PrtAdd" : next->IsAContextualFeature() != 0;
}

bool QORReorderCom::ActLocFeat(void*) {
  uiTrace("QORReorderCom::ActLocFeat");
  location = QORBaseUnknown_var(locationAgent->GetElementValue());
  bool isElsewhere = !(part == qor::PartOf(location));
  bool isRefused = isElsewhere || BreaksFirstShape() || LocList.Locate(location) || location == feature;
  if (isRefused) BuildWarning(qor::AliasOf(feature), qor::AliasOf(location), "ImposibleAfter");
  locationAgent->InitializeAcquisition();
  panel->GetOKButton()->SetSensitivity(isRefused ? QORDialog::Insensitive : QORDialog::Sensitive);
  if (isRefused) return true;
  panel->SetLoc(qor::AliasOf(location));
  tried.emplace(location, nullptr);
  MarkForbidden();  // again: the tree shows some nodes anew
  OfferChildren();
  return true;
}

void QORReorderCom::BuildWarning(const QORUnicodeString& first, const QORUnicodeString& second, const char* key) {
  uiTrace("QORReorderCom::BuildWarning");
  QORMsgCatalog texts;
  if (!texts.LoadMsgCatalog("QORReorderCom")) return;
  warning->SetTitle(texts.BuildMessage("WarningTitle"));
  warning->SetText(first + texts.BuildMessage(key) + second);
  warning->SetVisibility(QORDialog::Shown);
}

bool QORReorderCom::WarningHide(void*) {
  uiTrace("QORReorderCom::WarningHide");
  warning->SetVisibility(QORDialog::Hidden);
  warningAgent->InitializeAcquisition();
  return true;
}

// --- What moves along ---

static QORISpecObject_var BodyOfPlace(const QORISpecObject_var& place) {
  return QORIMechanicalTool_var(place) ? place : BodyAround(place);
}

// Within a body the children stay behind the feature anyway.
void QORReorderCom::OfferChildren() {
  QORDlgCheckButton* button = panel->GetCheckChildren();
  if (!button) return;
  button->SetState(QORDlgStateButton::Off, 1);
  bool isSameBody = BodyAround(feature) == BodyOfPlace(location);
  button->SetSensitivity(isSameBody ? QORDialog::Insensitive : QORDialog::Sensitive);
}

bool QORReorderCom::CheckChildren(void*) {
  uiTrace("QORReorderCom::CheckChildren");
  childrenAgent->InitializeAcquisition();
  children.RemoveAll();
  if (panel->GetCheckChildren()->IsOn() && location && BodyAround(feature) != BodyOfPlace(location))
    children = ListChildrenToMove();
  QORListValQORBaseUnknown_var lit;
  for (auto& child : children) lit.Append(child);
  childrenHighlight.Highlight(lit, nullptr);
  return true;
}

// Those that change the feature and hang on no other shape, in the order of the body.
QORReorderCom::Features QORReorderCom::ListChildrenToMove() const {
  QORListValQORBaseUnknown_var builtOnIt;
  QORIStructureAnalyse_var(feature)->AnalyseDirectChildren(QORISpecObject::ClassName(), builtOnIt);
  Features moving;
  for (auto& shape : qor::ChildrenOf(BodyAround(feature), QORIShapeFeatureBody::ClassName())) {
    QORIShapeFeatureProperties_var kind = shape;
    if (!builtOnIt.Locate(shape) || !kind || !kind->IsAContextualFeature()) continue;
    QORListValQORBaseUnknown_var parents;
    QORIStructureAnalyse_var(shape)->AnalyseDirectParents(QORIShapeFeatureBody::ClassName(), parents);
    if (parents.Size() == 1 && parents[1] == feature) moving.Append(shape);
  }
  return moving;
}

// --- The move ---

bool QORReorderCom::Reorder(void*) {
  uiTrace("QORReorderCom::Reorder");
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  editor->GetPSO()->Empty();
  editor->GetHSO()->Empty();

  inWork = tried->GetFormer();  // not before: people may have gone on elsewhere in another window
  // Work at the end of a body goes on at its end.
  QORIMechanicalFeature_var worked = inWork, body = worked ? worked->GetMechanicalFather() : nullptr;
  QORIShapeFeatureBody_var shape = inWork;
  bool wasLast = shape && body && body->GetMechanicalFather() == part && !shape->GetNextShape();

  childrenHighlight.Unlight();
  QORISpecObject_var behind = location;
  Features moving{feature};
  moving.Append(children);
  for (auto& one : moving) {
    QORIPrtProceduralView_var(one)->Reorder(behind);
    behind = one;
  }
  if (wasLast) KeepLastInWork();
  if (inWork) QORIPrtManagement_var(part)->SetCurrentFeature(inWork);
  tried.reset();  // after that, or a sketch around this would go back to what was in work before
  UpdateAfterChange(feature);
  return true;
}

void QORReorderCom::KeepLastInWork() {
  QORISpecObject_var top = inWork;
  while (top && LogicalFatherOf(top) != part) top = LogicalFatherOf(top);
  Features shapes = qor::ChildrenOf(top, QORIShapeFeatureBody::ClassName());
  inWork = shapes.Size() ? shapes[shapes.Size()] : QORISpecObject_var();
}
