#include "PartDesk/display/QORMechFeatModelEvent.h"

#include <algorithm>

#include "PartDesk/display/QORCstShapeVisu.h"
#include "PartDesk/interfaces/QORI3DCstVisuAppender.h"
#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/interfaces/QORIVisuFlag.h"
#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/navigation/QORMechPartSite.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIInstanceCounter.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/change_notices.h"
#include "PartDesk/services/hierarchies.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIVisuHierarchy.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIDocRoots.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "system/component/direct_answers.h"

QOR_REGISTER(QORMechFeatModelEvent, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement", "Constraint",
             "MFparameter", "MFiconsPlug")
QOR_ANSWERS_DIRECTLY(QORMechFeatModelEvent, QORIModelEvents)
QOR_REGISTER(QORMechGeomModelEvent, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS_DIRECTLY(QORMechGeomModelEvent, QORIModelEvents)
QOR_REGISTER(QORMechToolModelEvent, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS_DIRECTLY(QORMechToolModelEvent, QORIModelEvents)

using Feature = QORISpecObject_var;

static QORMMUIInstanceCounter eventCounter("QORMechFeatModelEvent");

static const QORModelEntityNotification* AboutObject(const QORNotification& notice) {
  return dynamic_cast<const QORModelEntityNotification*>(&notice);
}

// --- All features ---

QORMechFeatModelEvent::QORMechFeatModelEvent() {
  Feature feature = GetImpl();
  tellsFather = !feature || !(feature->GetType() == "View");
  eventCounter.Add(qor::Unknown(this));
}

QORMechFeatModelEvent::~QORMechFeatModelEvent() { eventCounter.Remove(qor::Unknown(this)); }

// Who receives the notices about an object when nobody subscribed to them.
static QORBaseUnknown_var ExpectedFather(QORBaseUnknown* object) {
  Feature feature = object;
  if (!feature) return nullptr;
  if (Feature father = QORIVisuHierarchy_var(feature) ? GetVisuFather(feature) : feature->GetFather()) return father;
  if (QORIMechanicalFeature_var mechanical = feature)
    if (Feature part = mechanical->GetPart()) return part;
  if (Feature part = qor::PartOf(feature)) return part;
  QORILinkableObject_var linkable = feature;
  QORIDocRoots_var document = linkable ? linkable->GetDocument() : nullptr;
  if (!document) return nullptr;
  return qor::RootsOf(document).First();
}

QORNotificationDispatcher* QORMechFeatModelEvent::GetDispatcher() {
  if (!dispatcher) {
    eventTrace("QORMechFeatModelEvent::GetDispatcher: a new one for ", Feature(GetImpl()));
    dispatcher = std::make_unique<QORNotificationDispatcher>();
  }
  return dispatcher.get();
}

int QORMechFeatModelEvent::Dispatch(QORNotification& notice) {
  if (eventTrace.IsActive()) {
    auto* about = AboutObject(notice);
    eventTrace("QORMechFeatModelEvent::Dispatch on ", Feature(GetImpl()), ": ", notice.IsA(), " about ",
               about ? about->GetObject()->GetImpl()->IsA() : "nothing");
  }
  if (dispatcher && dispatcher->GetCallbackManager()->HasClients(QORNotificationDispatcher::GetConnexion()))
    dispatcher->Dispatch(notice);
  if (!tellsFather) return S_OK;
  if (QORIModelEvents_var father = ExpectedFather(GetImpl()))
    father->Receive(notice);
  else
    eventTrace("implicit father dispatch failed: ", Feature(GetImpl()), " has no father");
  return S_OK;
}

void QORMechFeatModelEvent::Receive(QORNotification& notice) {
  eventTrace("QORMechFeatModelEvent::Receive on ", Feature(GetImpl()), ": ", notice.IsA());
  Dispatch(notice);
}

void QORMechFeatModelEvent::ConnectTo(QORBaseUnknown* object) {
  eventTrace("QORMechFeatModelEvent::ConnectTo: ", Feature(GetImpl()), " to ", Feature(object));
  QORIModelEvents_var theirs(object);
  if (!theirs) return eventTrace("can't connect");
  auto* mechanical = dynamic_cast<QORMechFeatModelEvent*>(theirs.Get());
  bool isExpected = ExpectedFather(object) == GetImpl(), isPlain = dynamic_cast<QORExtIModelEvents*>(theirs.Get());
  if (mechanical) mechanical->tellsFather = isExpected;
  if (isExpected && !isPlain) return;  // all but the plain ones tell their father by themselves
  const char* connexion = QORNotificationDispatcher::GetConnexion();
  if (!IsSubscribed(qor::Unknown(this), theirs->GetDispatcher(), connexion))
    AddCallback(this, theirs->GetDispatcher(), connexion, &QORMechFeatModelEvent::OnNotice);
}

void QORMechFeatModelEvent::DeconnectFrom(QORBaseUnknown* object) {
  eventTrace("QORMechFeatModelEvent::DeconnectFrom: ", Feature(GetImpl()), " from ", Feature(object));
  if (QORIModelEvents_var theirs(object); theirs && theirs->GetDispatcher())
    RemoveSubscriberCallbacks(qor::Unknown(this), theirs->GetDispatcher());
}

void QORMechFeatModelEvent::OnNotice(const char*, void*, QORNotification* notice, void*, long) {
  if (notice && !GetImpl()->IsNull()) Receive(*notice);
}

// --- Elements in space ---

static void DemandRebuild(QORBaseUnknown* shown) {
  int rebuild = 1;
  if (QORIVisuFlag_var flag = shown) flag->SetFlag(&rebuild);
}

// A new constraint joins the others of this element.
static bool IsOwnConstraint(const QORNotification& notice, QORBaseUnknown* element) {
  auto* creation = dynamic_cast<const QORCreateConstraint*>(&notice);
  return creation && creation->GetObject()->IsEqual(element) && QORI3DCstVisuAppender_var(element);
}

static bool IsAboutEditing(const QORNotification& notice) {
  auto* change = dynamic_cast<const QORModify*>(&notice);
  return change && change->GetInterfaceIID() == QORIUIActivate::ClassId();
}

// What happens to a sketch that nobody sees only matters once it is shown, but people may enter it, and leave it.
static bool IsAboutHiddenSketch(const QORNotification& notice) {
  auto* about = AboutObject(notice);
  if (!about || !about->GetObject()->GetImpl()->IsAKindOf("Sketch") || IsAboutEditing(notice)) return false;
  QORIMmuShowManage_var sketch = about->GetObject();
  return sketch && !sketch->IsShownByFather();
}

void QORMechGeomModelEvent::Receive(QORNotification& notice) {
  if (IsOwnConstraint(notice, GetImpl())) {
    // A part that people work in shows the dimensions of all its shapes, whichever is drawn.
    QORIPrtPart_var part = QORMMUIServices(GetImpl()).Part();
    if (part && part->IsEqual(QORMMUIServices::UIActiveObject())) {
      QORCreateConstraint told(part->GetImpl(), dynamic_cast<QORCreateConstraint&>(notice).GetChild());
      QORIModelEvents_var(part)->Dispatch(told);
      return;
    }
    QORBaseUnknown_var constraints(QORI3DCstVisuAppender_var(GetImpl())->GetCstVisu());
    QORCreate creation(constraints, GetVisuFather(GetImpl()));
    Dispatch(creation);
    QORModify change(constraints, QORModify::ClassId());
    Dispatch(change);
  } else if (IsAboutHiddenSketch(notice)) {
    DemandRebuild(AboutObject(notice)->GetObject());
  } else {
    QORMechFeatModelEvent::Receive(notice);
  }
}

// --- Bodies ---

static bool IsSolid(QORBaseUnknown* object) { return QORMuiGeometryOwner(object).IsSolid(); }

void QORMechToolModelEvent::Receive(QORNotification& notice) {
  if (FollowConstraints(notice) || FollowAttributes(notice) || FollowEditing(notice) || FollowGeometry(notice)) return;
  Dispatch(notice);
}

bool QORMechToolModelEvent::FollowConstraints(const QORNotification& notice) {
  bool removes = dynamic_cast<const QORMuiRemoveConstraint*>(&notice);
  if (!removes && !dynamic_cast<const QORMuiAppendConstraint*>(&notice)) return false;
  QORAppendConstraint told(GetImpl(), AboutObject(notice)->GetObject(), removes);
  Dispatch(told);
  return true;
}

// The faces of a shape are those of the body. The path may go on to one of them; without a path the shape is meant.
bool QORMechToolModelEvent::FollowAttributes(const QORNotification& notice) {
  auto* change = dynamic_cast<const QORModifyAttribut*>(&notice);
  if (!change || change->GetObject()->IsEqual(GetImpl())) return false;
  QORPathElement path(change->GetPathElement());
  if (!path.Size()) path.AddChildElement(change->GetObject());
  path.InitToLeafElement();
  QORBaseUnknown* changed = path.NextFatherElement();
  if (QORIBRepAccess_var(changed) && path.Size() > 1) changed = path.NextFatherElement();
  QORIMechanicalTool_var body(changed);
  if (!IsSolid(changed) && !(body && body->GetBooleanOperation())) return false;
  QORModifyAttribut told(GetImpl(), change->GetAttributeSource(), change->GetInterfaceIID(), change->GetAttributeKind(),
                         path);
  Dispatch(told);
  return true;
}

bool QORMechToolModelEvent::FollowEditing(QORNotification& notice) {
  if (!IsAboutEditing(notice)) return false;
  Feature sketch = AboutObject(notice)->GetObject();
  if (QORI3DGeometricalElement_var(sketch)) return false;
  bool isFollowed = notice.IsAKindOf("QORSketchUIActivate")      ? BeginEditing(sketch)
                    : notice.IsAKindOf("QORSketchUIDesactivate") ? EndEditing(sketch)
                                                                 : false;
  if (!isFollowed) return false;
  if (QORIModelEvents_var part = QORMMUIServices(GetImpl()).Part()) part->Dispatch(notice);
  return true;
}

// People can be in one sketch in each window.
bool QORMechToolModelEvent::BeginEditing(const Feature& sketch) {
  std::erase_if(edited, [](auto& place) { return place->IsOver(); });
  if (std::ranges::any_of(edited, [](auto& place) { return place->IsHere(); })) return false;
  edited.push_back(std::make_unique<CurrentForNow>(sketch, sketch));
  return true;
}

bool QORMechToolModelEvent::EndEditing(const Feature& sketch) {
  auto find = [&](bool (CurrentForNow::*isMeant)() const) {
    return std::ranges::find_if(
        edited, [&](auto& place) { return place->GetFeature() == sketch && (place.get()->*isMeant)(); });
  };
  auto left = find(&CurrentForNow::IsLeft);  // its window may close behind another one, in which people are there, too
  if (left == edited.end()) left = find(&CurrentForNow::IsHere);  // they go to the same sketch in another component
  if (left == edited.end()) return false;
  edited.erase(left);
  FollowSketch(sketch);
  return true;
}

// Whoever came from the part and returns there is awaited. Others came right into the sketch, or go on to an assembly:
// the part follows what they drew all the same, once they have arrived.
void QORMechToolModelEvent::FollowSketch(const QORISketch_var& sketch) {
  QORIPrtPart_var part = QORMMUIServices(GetImpl()).Part();
  QORInPlaceSite_var face = part;
  auto* site = dynamic_cast<QORMechPartSite*>(face.Get());
  bool isAwaited = site && site->GetSketch() && part->IsEqual(QORMMUIServices::UIActiveObject());
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (isAwaited || !editor || !QORMMUIServices::UIActiveObject()) return;
  if (site) site->ResetSketch();
  auto arrived = [this, editor, sketch](const char*, void*, QORNotification*, void*, long) {
    QORISketch_var left = sketch;  // the subscription holds the other one
    RemoveSubscriberCallbacks(qor::Unknown(this), editor);
    if (left) LeaveSketch(left);
  };
  qor::Subscribe(qor::Unknown(this), editor, QORFrmEditor::UIACTIVEOBJECT_CHANGECOMPLETED, arrived, nullptr);
}

// True when nobody above needs the notice itself.
bool QORMechToolModelEvent::FollowGeometry(const QORNotification& notice) {
  auto* about = AboutObject(notice);
  QORMuiModifySolid solidChange(GetImpl());
  if (dynamic_cast<const QORDelete*>(&notice) && IsSolid(about->GetObject())) {
    Dispatch(solidChange);
    return true;
  }
  if (dynamic_cast<const QORMuiModifySolid*>(&notice)) {  // of a body that this one took in, with its faces
    Dispatch(solidChange);
    return false;
  }
  if (!dynamic_cast<const QORModify*>(&notice) || dynamic_cast<const QORMuiModifyNow*>(&notice) ||
      dynamic_cast<const QORCreateConstraint*>(&notice) || dynamic_cast<const QORModifyAttribut*>(&notice) ||
      !QORI3DGeometricalElement_var(about->GetObject()))
    return false;
  QORBaseUnknown_var changed(about->GetObject()), displayed = changed;
  if (notice.GetMetaObject() == QORMuiModifyGeom::MetaObject())
    displayed = QORMuiGeometryOwner(changed).GetDisplayedFeature();
  if (!displayed) return true;
  if (IsSolid(displayed)) {
    DemandRebuild(displayed);
    Dispatch(solidChange);
    return true;
  }
  if (displayed == changed) return false;
  QORModify change(displayed, QORModify::ClassId());
  Dispatch(change);
  return false;
}
