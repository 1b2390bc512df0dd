#include "PartDesk/display/QORMechGeomVisu.h"

#include <memory>

#include "PartDesk/display/QORCstShapeVisu.h"
#include "PartDesk/interfaces/QORIVisuRepresentative.h"
#include "PartDesk/services/QORMMUIResultAccess.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/change_notices.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "features/QORIDescendants.h"
#include "features/QORIMeshGraphicProperties.h"
#include "features/QORISurfacicGraphicProperties.h"
#include "features/QORSpecRoot.h"
#include "geometry/QORBody.h"
#include "scene/render/giving_way.h"

QOR_REGISTER(QORMechGeomVisu, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_DISPLAYS(QORMechGeomVisu, QORI3DGeoVisu)
QOR_ANSWERS(QORMechGeomVisu, QORI3DVisuAttribute)
QOR_ANSWERS(QORMechGeomVisu, QORIMMUIRestore)
QOR_ANSWERS(QORMechGeomVisu, QORI3DCstVisuAppender)
QOR_ANSWERS(QORMechGeomVisu, QORIVisuFlag)

using GeometryValues = std::unique_ptr<QORListValQORBaseUnknown_var>;

QORMechGeomVisu::QORMechGeomVisu() { Subscribe(); }

QORMechGeomVisu::~QORMechGeomVisu() = default;

QORMechGeomVisu* QORMechGeomVisu::Of(QORBaseUnknown* element) {
  QORIVisuFlag_var flag(element);
  return dynamic_cast<QORMechGeomVisu*>(flag.Get());
}

void QORMechGeomVisu::GetRepresentative(QORISpecObject_var& feature, QORBody_var& body) {
  QORIVisuRepresentative_var representative = GetImpl();
  QORISpecObject_var shape;
  QORBaseUnknown_var drawn;
  if (representative) representative->GetRepresentative(shape, drawn);
  if (!shape || !drawn) return;
  feature = shape;
  body = drawn;
}

QORCstShapeVisu* QORMechGeomVisu::GetCstVisu() {
  if (!cstVisu) cstVisu = qor::Take(new QORCstShapeVisu(GetImpl()));
  return cstVisu;
}

// --- The life of the element ---

void QORMechGeomVisu::TakeVisuFather() {
  QORISpecObject_var father = GetVisuFather(GetImpl());
  visuFather = father ? father->GetImpl() : nullptr;
}

void QORMechGeomVisu::Subscribe() {
  if (visuFather) return;
  TakeVisuFather();
  for (State what : {WatchesDeletion, WatchesContainer, WatchesRemovals}) Watch(what);
}

// The colour of what is no part of a solid depends on whether it is up to date.
void QORMechGeomVisu::WatchUpdate() {
  const char* const events[] = {QORSpecRoot::UpdateEvent, QORSpecRoot::UpdateStampEvent};
  updateWatched = QORIMeshGraphicProperties_var(GetImpl()) && !QORMuiGeometryOwner(GetImpl()).IsSolid();
  for (const char* event : events)
    if (updateWatched && !IsSubscribed(qor::Unknown(this), GetImpl(), event))
      AddCallback(this, GetImpl(), event, &QORMechGeomVisu::OnUpdate);
}

void QORMechGeomVisu::OnUpdate(const char*, void*, QORNotification*, void*, long) {
  if (updateWatched) Dispatch(QORMuiModifyAttribute(GetImpl()));
}

int QORMechGeomVisu::ReleaseSubscriptions() {
  for (State what : {WatchesRemovals, WatchesContainer, WatchesDeletion}) Unwatch(what);
  updateWatched = 0;
  visuFather = nullptr;
  return 0;
}

void QORMechGeomVisu::SelfDeathHappening() {
  if (GiveRep()) Dispatch(QORDelete(GetImpl()));
  ReleaseSubscriptions();
  QORMMVisu::SelfDeathHappening();
}

void QORMechGeomVisu::ContainerRemoved() {
  ReleaseSubscriptions();
  QORMMVisu::ContainerRemoved();
}

void QORMechGeomVisu::FeatureRemoved(QORBaseUnknown* removed) {
  if (visuFather && visuFather == removed) SelfDeathHappening();
}

int QORMechGeomVisu::Restore() {
  state &= ~unsigned(Dead);
  Subscribe();
  Dispatch(QORModify(GetImpl(), QORModify::ClassId()));  // the undo may have given it another form
  return 0;
}

// --- What is drawn ---

static bool IsReferencePlane(QORBaseUnknown* element) {
  QORIPrtPart_var part = QORMMUIServices(element).Part();
  return part && part->GetReferencePlanes().Locate(element);
}

QORRep* QORMechGeomVisu::BuildRep() {
  if (state & Dead) return nullptr;
  QORMMUITimer timer("QORMechGeomVisu::BuildRep", QORISpecObject_var(GetImpl())->GetName());
  auto* bag = new QOR3DBagRep;
  if (IsReferencePlane(GetImpl())) bag->GetGraphicAttributeSet().SetType(qor::Surroundings);
  ChangeRep(bag);
  return bag;
}

QORRep* QORMechGeomVisu::GetRep() {
  if (GiveRep() && rebuildFlag) {
    ChangeRep(GiveRep());
    SetGraphicAttribut();
  }
  return QORMMVisu::GetRep();
}

void QORMechGeomVisu::ChangeRep(QORRep* drawn) {
  QORMMUIRepBag bag = BagOf(drawn);
  bag.RemoveAll();
  QORIPrtBooleanOperation_var operation = GetImpl();
  bool drawsOwn = operation && drawOwn;
  if (operation)
    bag.AddObjectRep(operation->GetSecondOperand());
  else
    drawsOwn = !bag.AddObjectRep(QORMMUIServices(GetImpl()).SonAndParentOfCurrent());
  drawOwn = drawsOwn ? DrawOwnGeometry(bag) : 0;
  if (drawOwn) {
    WatchUpdate();
    for (const QORISpecObject_var& constraint : qor::DescendantsOf(GetImpl(), QORICst::ClassName()))
      if (!IsInSketch(constraint)) bag.AddObjectRep(constraint);
  }
  rebuildFlag = 0;
}

int QORMechGeomVisu::DrawOwnGeometry(QORMMUIRepBag& bag) {
  QORISpecObject_var self = GetImpl(), result = QORMMUIResultAccess::GetResult(self);
  if (qor::IsInactive(self) || !result) return 0;
  int drawn = 0;
  QORISurfacicGraphicProperties_var surface = self;
  GeometryValues geometries(result->GetImplementationValue(QORGeometry::ClassName()));
  if (geometries)
    for (const QORBaseUnknown_var& geometry : *geometries) {
      if (QORISurfacicGraphicProperties_var drawnSurface = geometry; drawnSurface && surface)
        drawnSurface->SetValue(surface);
      drawn += bag.AddObjectRep(geometry);
    }
  if (drawn || self->IsSubTypeOf("Solid") || self->IsSubTypeOf("HSXTranslate")) return drawn;
  for (const QORISpecObject_var& child : ListVisuChildren(self)) {
    int added = bag.AddObjectRep(child);
    QORMechGeomVisu* display = Of(child);
    if (added && display && display->HasDrawnOwn()) ++drawn;
  }
  return drawn;
}

// --- Notices ---

void QORMechGeomVisu::TellOperand(int flag) {
  QORIPrtBooleanOperation_var operation = GetImpl();
  QORBaseUnknown_var operand = operation ? operation->GetSecondOperand() : nullptr;
  if (QORIVisu* display = operand ? GetDisplayOf(operand) : nullptr)
    display->ModifyRep(QORMuiCurrentChange(operand, flag));
}

int QORMechGeomVisu::ModifyRep(const QORNotification& notice) {
  if (dynamic_cast<const QORMuiModifyGeom*>(&notice)) {
    if (GiveRep()) ChangeRep(GiveRep());
    SetGraphicAttribut();
  } else if (auto* change = dynamic_cast<const QORMuiCurrentChange*>(&notice)) {
    drawOwn = 0;
    TellOperand(change->GetFlag());
    rebuildFlag = 1;
  } else if (dynamic_cast<const QORMuiForceGeom*>(&notice)) {
    if (QORIPrtBooleanOperation_var(GetImpl())) {
      drawOwn = 1;
      TellOperand(0);
    }
    rebuildFlag = 1;
  } else if (dynamic_cast<const QORMuiModifyAttribute*>(&notice)) {
    SetGraphicAttribut();
  } else {
    return QORExtIVisu::ModifyRep(notice);
  }
  return 1;
}
