#include "PartDesk/editing/QORBRepEditCom.h"

#include "PartDesk/editing/QORBRepEditDlg.h"
#include "PartDesk/services/QORMMUINotify.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/updating.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "commands/workshops/QORExtIEdit.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

// ---- edition of elements

class QORBRepEdit : public QORExtIEdit {
  QOR_CLASS(QORBRepEdit, QORExtIEdit)

  QORCommand* Activate(QORPathElement* path) override { return new QORBRepEditCom(GetImpl(), path); }
};

extern "C" int QORGeometricalSubElementEditCond(QORBaseUnknown*, const GUID*) {
  return QORMmuLevelManager::REROUTE_AVAL();
}
QOR_REGISTER(QORBRepEdit, CodeExtension, "RidadudovaZavuzazUI", "GeometricalSubElement")
QOR_ANSWERS_IF(QORBRepEdit, QORIEdit, QORGeometricalSubElementEditCond)

// ---- the command

QORBRepEditCom::QORBRepEditCom(const QORBaseUnknown_var& element, QORPathElement* path)
    : QORStateCommand("BRepEditCom"), element(element), elementPath(path), mode(ComputeRerouteMode()) {
  dialog = new QORBRepEditDlg(element);
  dialog->SetFather(this);
}

QORBRepEditCom::~QORBRepEditCom() {
  if (dialog) dialog->RequestDelayedDestruction();
}

const char* QORBRepEditCom::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level - 1) : "PartDesk";
}

const char* QORBRepEditCom::GetResourceClass(int level) {
  return level ? QORStateCommand::GetResourceClass(level - 1) : "QORBRepEditCom";
}

int QORBRepEditCom::IsOtherResourceFile(int level) {
  return level ? QORStateCommand::IsOtherResourceFile(level - 1) : 1;
}

int QORBRepEditCom::ComputeRerouteMode() const {
  int found = QORMcoCCPServices(element, nullptr).NumberOfReplacePointingElements() ? Replaces : Reroutes;
  QORIUpdateError_var errors = element;
  return errors && errors->TestExistingUpdateError() ? found | HasError : found;
}

void QORBRepEditCom::BuildGraph() {
  ok = new QORDialogAgent("OkAgent", 0, QORCommandBeside);
  cancel = new QORDialogAgent("CancelAgent", 0, QORCommandBeside);
  selection = new QORPathElementAgent("Selection", nullptr, QORDialogAgent::PickAndShow);
  ok->AcceptOnNotify(dialog, dialog->GetOKNotification());
  cancel->AcceptOnNotify(dialog, dialog->GetCancelNotification());
  cancel->AcceptOnNotify(dialog, dialog->GetWindowCloseNotification());
  selection->SetFilter(this, &QORBRepEditCom::CheckCandidate);

  QORDialogState* initial = GetInitialState("InitialState");
  for (QORDialogAgent* agent : {ok, cancel, static_cast<QORDialogAgent*>(selection)}) initial->AddDialogAgent(agent);
  AddTransition(initial, initial, IsOutputSetCondition(selection), Action(&QORBRepEditCom::SelectReplacement));
  AddTransition(initial, nullptr, AndCondition(IsOutputSetCondition(ok), Condition(&QORBRepEditCom::HasReplacement)),
                Action(&QORBRepEditCom::ApplyReroute));
  AddTransition(initial, initial, IsOutputSetCondition(ok));  // nothing was picked yet
  AddTransition(initial, GetCancelState(), IsOutputSetCondition(cancel));
}

// ---- what the part shows meanwhile

static bool IsSolidLike(const QORBaseUnknown_var& object) {
  QORIMf3DBehavior_var behavior = object;
  return behavior && behavior->IsASolid() >= 0;
}

// The element belongs to a support, or to what was there before its owner. Only solids have a state to go back to:
// another support is made visible.
void QORBRepEditCom::ShowPlace() {
  QORIMfBRep_var brep = element;
  QORISpecObject_var support = brep ? brep->GetSupport() : nullptr;
  if (support) support = QORMuiGeometryOwner(support).GetFederatingFeature();  // the shape, not its result
  if (support && !IsSolidLike(support)) {
    place.emplace(nullptr, support);
    return;
  }
  QORISpecObject_var owner = QORMuiGeometryOwner(element).GetFederatingFeature(), solid = support;
  QORIShapeFeatureBody_var shape = IsSolidLike(owner) ? owner : nullptr;
  if (!solid && shape) solid = shape->GetPreviousShape();
  if (solid) place.emplace(solid, nullptr);
}

int QORBRepEditCom::Activate(QORCommand*, QORNotification*) {
  if (std::exchange(active, true)) return 0;  // it was only suspended
  QORMMUIServices::EmptySO();
  ShowPlace();
  if (mode & HasError)
    displayer.Show(element);
  else
    editedHighlight.Highlight({element}, elementPath);
  return 0;
}

int QORBRepEditCom::Cancel(QORCommand*, QORNotification*) {
  place.reset();
  for (QORMMUIForHL* lit : {&editedHighlight, &pickedHighlight}) lit->Unlight();
  displayer.Hide();
  return 0;
}

// ---- the other element

// The user may look at another part by now, in a window without products.
bool QORBRepEditCom::IsInSamePart(const QORPathElement* candidate) const {
  QORIPrtPart_var part = QORMMUIPathAnalyse(candidate).Search(QORIPrtPart::ClassId());
  if (part && !(part == QORMMUIServices(element).Part())) return false;
  QORBaseUnknown_var own = QORMMUIPathAnalyse(elementPath).Search(QORIProduct::ClassId());
  QORBaseUnknown_var other = QORMMUIPathAnalyse(candidate).Search(QORIProduct::ClassId());
  return !own || !other || own->IsEqual(other);
}

// A picked face, edge or vertex: the element itself is led there, and all that use it follow. Those who could take
// another feature must not get the shape around it instead.
static QORIBRepAccess_var PickedCell(const QORPathElement* path) { return QORBaseUnknown_var(path->GetLeafElement()); }

// What a shape of a solid was made on stays in its body.
static bool IsInSameBody(const QORIMfBRep_var& brep, const QORIBRepAccess_var& cell) {
  auto bodyOf = [](const QORISpecObject_var& feature) {
    QORIMechanicalFeature_var shape = QORMuiGeometryOwner(feature).GetFederatingFeature();
    return shape ? shape->GetMechanicalFather() : nullptr;
  };
  QORISpecObject_var support = brep->GetSupport();
  return !support || bodyOf(support) == bodyOf(cell->GetSelectingFeature());
}

static bool IsOfShape(const QORISpecObject_var& element) { return !!QORIShapeFeatureBody_var(element->GetFather()); }

bool QORBRepEditCom::CheckCandidate(QORDialogAgent*, void*) {
  QORPathElement* path = selection->GetValue();
  if (!path || !IsInSamePart(path)) return false;
  QORIMfBRep_var brep = element;
  if (QORIBRepAccess_var cell = PickedCell(path))
    return brep && brep->IsCompatibleSelection(cell) && (!IsOfShape(element) || IsInSameBody(brep, cell));
  if (!(mode & Replaces)) return false;
  QORBaseUnknown_var found;
  QORUnicodeString message;
  QORMcoCCPServices(element, nullptr).CanBeReplacedBy(path, found, message);
  return !!found;
}

QORBaseUnknown_var QORBRepEditCom::FindReplacement() const {
  if (!pickedPath) return nullptr;
  QORBaseUnknown_var found = PickedCell(pickedPath);
  if (!found) QORMcoCCPServices(element, nullptr).CanBeReplacedBy(pickedPath, found);
  return found;
}

int QORBRepEditCom::SelectReplacement(void*) {
  pickedPath = selection->GetValue();
  selection->InitializeAcquisition();
  pickedHighlight.Highlight(pickedPath);
  dialog->SetSelection(FindReplacement());
  return 1;
}

bool QORBRepEditCom::Reroute() {
  QORIMfBRep_var brep = element;
  QORBaseUnknown_var replacement = FindReplacement();
  if (QORIBRepAccess_var cell = replacement) {
    if (!brep) return false;
    if (!IsInSameBody(brep, cell)) brep->UnsetSupport();  // it would hold it there
    if (!brep->Modify(cell)) return false;
    if (IsOfShape(element)) QORMfTakeUndivided(brep);
    return true;
  }
  return QORMcoCCPServices(element, nullptr).ReplaceBy(replacement) == S_OK;
}

// The update comes after the part is back at its current feature: it would not reach behind it.
int QORBRepEditCom::ApplyReroute(void*) {
  QORISpecObject_var owner = QORMuiGeometryOwner(element).GetFederatingFeature();
  editedHighlight.Unlight();
  bool done = false;
  QORError* error = qor::Guard([&] { done = Reroute(); });
  place.reset();
  if (error) {
    new QORMMUINotify(error);
    Flush(error);
  }
  if (!done || error) return 0;
  UpdateAfterChange(owner);
  return 1;
}
