#include "PartDesk/display/QORMechToolVisu.h"

#include <algorithm>

#include "PartDesk/display/BodyMembers.h"
#include "PartDesk/display/QORCstShapeVisu.h"
#include "PartDesk/display/QORCstSketchShapeVisu.h"
#include "PartDesk/display/QORMechGeomVisu.h"
#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIResultAccess.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/change_notices.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "features/QORIDescendants.h"
#include "features/QORIEdgeGraphicProperties.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORSpecRoot.h"
#include "features/journal/Journal.h"
#include "features/notices/graphic_properties.h"
#include "geometry/QORBody.h"
#include "scene/displays/QORRepPath.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(QORMechToolVisu, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_DISPLAYS(QORMechToolVisu, QORI3DGeoVisu)
QOR_ANSWERS(QORMechToolVisu, QORI3DToolVisu)
QOR_ANSWERS(QORMechToolVisu, QORI3DVisuAttribute)
QOR_ANSWERS(QORMechToolVisu, QORIMMUIRestore)

using Feature = QORISpecObject_var;

// --- Life ---

QORMechToolVisu::QORMechToolVisu() {
  visuTrace("QORMechToolVisu::QORMechToolVisu ", Feature(GetImpl()));
  Watch(WatchesDeletion);
  SetDefaultColors();
}

QORMechToolVisu::~QORMechToolVisu() = default;

void QORMechToolVisu::SelfDeathHappening() {
  currentSolid = nullptr;
  Dispatch(QORDelete(GetImpl()));
  QORMMVisu::SelfDeathHappening();
}

int QORMechToolVisu::Restore() {
  state &= ~unsigned(Dead);
  Watch(WatchesDeletion);
  // An undo may have changed its colour, which the faces have that it brings into other bodies.
  Dispatch(QORMuiModifySolid(GetImpl()));
  return 0;
}

// --- What is drawn ---

QORRep* QORMechToolVisu::BuildRep() {
  QORMMUITimer timer("QORMechToolVisu::BuildRep", Feature(GetImpl())->GetName());
  auto* bag = new QOR3DBagRep;
  ChangeRep(bag);
  return bag;
}

QORRep* QORMechToolVisu::GetRep() {
  if (GiveRep() && !repValid) {
    ChangeRep(GiveRep());
    SetGraphicAttribut();
  }
  return QORMMVisu::GetRep();
}

// The display of the feature that it is about, without any detour.
void QORMechToolVisu::Tell(const QORMuiModify& notice) {
  if (QORIVisu* display = GetDisplayOf(notice.GetObject())) display->ModifyRep(notice);
}

int QORMechToolVisu::ChangeRep(QORRep* drawn) {
  if (!drawn) return 0;
  QORMMUIRepBag bag = BagOf(drawn);
  bag.RemoveAll();
  visuTrace("QORMechToolVisu::ChangeRep ", Feature(GetImpl()));
  {
    BodyDrawing drawing;
    if (!QORMMUIServices(GetImpl()).CurrentFeature()) return 0;
    BodyMembers members(GetImpl(), currentChange);
    for (auto& [operation, isBehind] : members.operations) Tell(QORMuiCurrentChange(operation, isBehind));
    for (const Feature& feature : members.beside) bag.AddObjectRep(feature);
    if (members.inWork) {
      Tell(QORMuiModifyGeom(members.inWork));
      bag.AddObjectRep(members.inWork);
    }
    FindSolid(members.candidates, bag);
    for (auto& [operation, isBehind] : members.operations)
      if (!(currentSolid == operation)) bag.AddObjectRep(operation);
  }
  ShowConstraints(drawn, editedFeature, false);
  repValid = 1;
  return 1;
}

// The last one that has a geometry of its own.
void QORMechToolVisu::FindSolid(const QORListValQORISpecObject_var& candidates, QORMMUIRepBag& bag) {
  if (currentSolid) RemoveSubscriberCallbacks(qor::Unknown(this), currentSolid);
  currentSolid = nullptr;
  for (int i = candidates.Size(); i >= 1 && !currentSolid; --i) {
    QORBaseUnknown* shape = candidates[i]->GetImpl();
    Tell(QORMuiForceGeom(shape));
    bag.AddObjectRep(shape);
    if (QORMechGeomVisu* display = QORMechGeomVisu::Of(shape); display && display->HasDrawnOwn()) currentSolid = shape;
  }
  if (!currentSolid) return;
  for (const char* event : {QORSpecRoot::UpdateEvent, QORSpecRoot::UpdateStampEvent})
    AddCallback(this, currentSolid, event, &QORMechToolVisu::OnSolidUpdate);
}

void QORMechToolVisu::OnSolidUpdate(const char*, void*, QORNotification*, void*, long) {
  Dispatch(QORMuiModifyAttribute(GetImpl()));
}

// --- Notices ---

int QORMechToolVisu::ModifyRep(const QORNotification& notice) {
  if (auto* append = dynamic_cast<const QORAppendConstraint*>(&notice)) {
    if (!append->GetObject()->IsEqual(GetImpl())) return QORMMVisu::ModifyRep(notice);
    QORBaseUnknown_var feature = append->GetAbout();
    editedFeature = append->GetRemoval() ? nullptr : feature;
    ShowConstraints(GiveRep(), feature, append->GetRemoval());
  } else if (dynamic_cast<const QORMuiModifySolid*>(&notice)) {
    ChangeRep(GiveRep());
    ApplyAttributes(SolidAlone);
  } else if (dynamic_cast<const QORMuiModifyAttribute*>(&notice)) {
    ApplyAttributes(SolidAlone);
  } else if (auto* change = dynamic_cast<const QORModifyAttribut*>(&notice);
             change && change->GetObject()->IsEqual(GetImpl())) {
    QORMMVisu::ModifyRep(notice);
    ApplyAttributes(Everything);  // what has no colour of its own follows, what has one keeps it
  } else if (auto* change = dynamic_cast<const QORMuiCurrentChange*>(&notice)) {
    repValid = 0;
    currentChange = change->GetFlag();
  } else {
    return QORMMVisu::ModifyRep(notice);
  }
  return 1;
}

void QORMechToolVisu::ShowConstraints(QORRep* drawn, const QORBaseUnknown_var& feature, bool removes) {
  if (!drawn || !feature) return;
  QORMMUIRepBag bag = BagOf(drawn);
  auto change = [&](QORBaseUnknown* shown) { removes ? bag.RemoveObjectRep(shown) : bag.AddObjectRep(shown); };
  QORI3DCstVisuAppender_var appender = QORI3DGeometricalElement_var(feature) ? feature : nullptr;
  if (appender) change(appender->GetCstVisu());
  if (!sketchCstVisu) sketchCstVisu = qor::Take(new QORCstSketchShapeVisu);
  if (!removes) sketchCstVisu->Show(feature);
  for (const Feature& sketch : sketchCstVisu->Sketches()) change(sketch);
  change(sketchCstVisu);
  if (removes) sketchCstVisu->Show(nullptr);
  Dispatch(QORModify(sketchCstVisu, QORModify::ClassId()));
}

// --- Attributes ---

// They are no action of the user: no undo takes them back.
void QORMechToolVisu::SetDefaultColors() {
  QORBaseUnknown_var body(GetImpl());
  features::Journal::Pause pause;
  if (!IsEdgePropertyDefined(body)) QORIEdgeGraphicProperties_var(body)->SetColor(0, 0, 0);
  QORIMechanicalTool_var members = body;
  if (IsMeshPropertyDefined(body) || (members && members->GetBooleanOperation())) return;
  QORIMeshGraphicProperties_var faces = body;
  members ? faces->SetColor(210, 210, 255) : faces->SetColor(243, 254, 177);
  faces->SetOpacity(255);
}

// Who draws the body around this one colours both afterwards, but may be about its solid alone: whether this one is
// shown, nobody else would tell.
void QORMechToolVisu::SetGraphicAttribut() {
  ApplyShowAttribute();
  if (BodyDrawing::IsOn()) return;
  QORMMUITimer timer("QORMechToolVisu::SetGraphicAttribut", Feature(GetImpl())->GetName());
  ApplyAttributes(Everything);
}

bool QORMechToolVisu::ColorSolid() {
  Feature solid = currentSolid, result = solid ? QORMMUIResultAccess::GetResult(solid) : nullptr;
  QORListValQORBaseUnknown_var bodies = qor::ResultsOf(result, QORBody::ClassName());
  QORIVisu* display = bodies.Size() ? GetDisplayOf(bodies[1]) : nullptr;
  if (!display || !GiveRep()) return true;
  QORBaseUnknown_var source(GetImpl());
  bool isCurrent = solid->IsUpToDate(nullptr) || QORMMUIEditMode::Get()->GetMode() == QORMMUIEditMode::Defining;
  if (!isCurrent) {
    visuTrace("QORMechToolVisu: the solid is not up to date: ", solid);
    source = GetOutOfDateColor();
  }
  display->ModifyRep(QORModifyAttribut(GetImpl(), source, QORIMeshGraphicProperties::ClassId()));
  display->ModifyRep(QORModifyAttribut(GetImpl(), GetImpl(), QORIEdgeGraphicProperties::ClassId()));
  return isCurrent;
}

void QORMechToolVisu::ApplyAttributes(Extent extent) {
  bool solidIsCurrent = ColorSolid();
  for (const Feature& feature : qor::DescendantsOf(GetImpl(), QORI3DGeoVisu::ClassName())) {
    bool isSolid = QORMuiGeometryOwner(feature).IsSolid();
    if (isSolid ? !solidIsCurrent : extent != Everything) continue;
    QORI3DVisuAttribute_var display = feature;
    if (!display) continue;
    visuTrace("QORMechToolVisu::SetGraphicAttribut on ", feature);
    display->SetGraphicAttribut();
  }
}

// --- Paths ---

// The solid stands for all shapes of the body: what a path means below one of them is looked for there.
QORBaseUnknown_var QORMechToolVisu::FindInSolid(QORPathElement& path) const {
  QORBaseUnknown_var shape = path.GetFollowingElement();
  Feature toCurrent = QORMMUIServices(GetImpl()).SonAndParentOfCurrent();
  bool leadsDown = toCurrent && toCurrent == shape && !(QORMMUIServices(GetImpl()).CurrentFeature() == shape);
  if (!currentSolid || !QORMuiGeometryOwner(shape).IsSolid() || leadsDown) return nullptr;
  QORPathElement rest(path);
  rest.InitToLeafElement();
  for (int i = 0; i < 2; ++i)
    if (QORIBRepAccess_var selection = rest.NextFatherElement()) return selection;
  rest.FindElement(shape);
  // A body that an operation took in stands for that, and its shapes for themselves.
  while (QORBaseUnknown_var next = rest.NextChildElement()) {
    if (QORIMfBRep_var(next)) return next;
    QORIMechanicalTool_var operand = next;
    if (QORMuiGeometryOwner(next).IsSolid())
      shape = next;
    else if (!operand || !operand->GetBooleanOperation())
      return nullptr;
  }
  return shape;
}

bool QORMechToolVisu::AddSolid(QORPathElement& path, QORRepPath& reps, Action action) {
  reps.AddRep(GiveRep());
  QORBaseUnknown_var meant = FindInSolid(path);
  if (!meant) return false;
  QORPathElement alone(meant);
  alone.InitToTopElement();
  (GetDisplayOf(currentSolid)->*action)(alone, reps);
  return true;
}

int QORMechToolVisu::BuildRepPath(QORPathElement& path, QORRepPath& reps) {
  if (!AddSolid(path, reps, &QORIVisu::BuildRepPath)) QORExtIVisu::BuildRepPath(path, reps);
  return S_OK;
}

// A shape without a solid would light up all that the body shows beside. Its sketch stands for it, if that is seen.
bool QORMechToolVisu::AddSketchOf(const QORBaseUnknown_var& shape, QORRepPath& reps) const {
  QORIShapeFeatureProperties_var drawn = QORMuiGeometryOwner(shape).IsSolid() ? shape : nullptr;
  if (!drawn) return false;
  for (const Feature& sketch : drawn->GiveMeYourFavoriteSketches())
    if (QORIVisu* display = GetDisplayOf(sketch); display && display->GiveRep()) {
      QORPathElement alone(sketch);
      alone.InitToTopElement();
      display->BuildHighlightLook(alone, reps);
      return true;
    }
  return false;
}

int QORMechToolVisu::BuildHighlightLook(QORPathElement& path, QORRepPath& reps) {
  if (AddSolid(path, reps, &QORIVisu::BuildHighlightLook)) return S_OK;
  const QORBaseUnknown_var shape = path.GetFollowingElement();
  const bool isMeant = shape && shape == QORBaseUnknown_var(path.GetLeafElement());
  if (!isMeant || !AddSketchOf(shape, reps)) QORExtIVisu::BuildHighlightLook(path, reps);
  return S_OK;
}
