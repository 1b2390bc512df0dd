#include "PartDesk/display/QORMMVisu.h"

#include <utility>

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIInstanceCounter.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/change_notices.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecEvents.h"
#include "features/documents/QORSpecContStream.h"
#include "features/notices/graphic_properties.h"
#include "scene/viewers/QORViewer.h"

QOR_REGISTER(QORMMVisu, Implementation, "RidadudovaZavuzazUI")

static QORMMUIInstanceCounter displayCounter("QORMMVisu");

int QORMMVisu::BodyDrawing::depth = 0;

QORMMVisu::QORMMVisu() { displayCounter.Add(this); }

QORMMVisu::~QORMMVisu() { displayCounter.Remove(this); }

// --- Notices ---

int QORMMVisu::ModifyRep(const QORNotification& notice) {
  if (auto* append = dynamic_cast<const QORMuiAppend*>(&notice)) {
    BagOf(GiveRep()).AddObjectRep(append->Who());
    return 1;
  }
  if (auto* removal = dynamic_cast<const QORMuiRemove*>(&notice)) {
    BagOf(GiveRep()).RemoveObjectRep(removal->Who());
    return 1;
  }
  return QORExtIVisu::ModifyRep(notice);
}

void QORMMVisu::Dispatch(QORNotification&& notice) {
  if (QORIModelEvents_var events = GetImpl()) events->Dispatch(notice);
}

// --- The life of the feature ---

// Published by the container of a part; the data of the event is the feature that goes.
static constexpr const char RemovalEvent[] = "ImplementationCCP_MechEvtMechanicalCCPRemoveEvt";

// A subscription ends with either side; who no longer watches only stops to react.
void QORMMVisu::Watch(State what) {
  QORISpecEvents_var events = GetImpl();
  QORBaseUnknown_var container = QORMMUIServices(GetImpl()).Container();
  QORBaseUnknown* source = what == WatchesDeletion ? GetImpl() : container ? container->GetImpl() : nullptr;
  if (state & what || !events || !source) return;
  auto [event, reaction] =
      what == WatchesDeletion    ? std::pair(events->GetDestructionEventName(), &QORMMVisu::OnDeletion)
      : what == WatchesContainer ? std::pair(QORSpecContStream::EvtRemoveContainer(), &QORMMVisu::OnContainer)
                                 : std::pair(RemovalEvent, &QORMMVisu::OnRemoval);
  if (!IsSubscribed(qor::Unknown(this), source, event)) AddCallback(this, source, event, reaction);
  state |= what;
}

void QORMMVisu::OnDeletion(const char*, void*, QORNotification*, void*, long) {
  if (state & WatchesDeletion) SelfDeathHappening();
}

void QORMMVisu::OnContainer(const char*, void*, QORNotification*, void*, long) {
  if (state & WatchesContainer) ContainerRemoved();
}

void QORMMVisu::OnRemoval(const char*, void* removed, QORNotification*, void*, long) {
  if (state & WatchesRemovals) FeatureRemoved(static_cast<QORBaseUnknown*>(removed));
}

void QORMMVisu::SelfDeathHappening() {
  visuTrace("QORMMVisu::SelfDeathHappening ", QORISpecObject_var(GetImpl()));
  Unwatch(WatchesDeletion);
  state |= Dead;
}

void QORMMVisu::ContainerRemoved() {
  for (State what : {WatchesRemovals, WatchesContainer, WatchesDeletion}) Unwatch(what);
}

// --- Attributes ---

QORBaseUnknown_var QORMMVisu::GetOutOfDateColor() {
  int red = 255, green = 0, blue = 0;
  if (QORViewer* viewer = QORViewer::GetCurrentViewer())
    viewer->GetQORColormap()->GetColor(QORColormap::OutOfDate, red, green, blue);
  QORIMeshGraphicProperties_var attribute = qor::Take(qor::Unknown(new QORMeshGraphicAttribut));
  attribute->SetColor(red, green, blue);
  return attribute;
}

void QORMMVisu::ApplyShowAttribute() {
  QORIGraphicProperties_var properties = GetImpl();
  if (!properties || !GiveRep()) return;
  int shown = properties->GetShowAttribut();
  if (shown == 0 || shown == 1) GiveRep()->SetShowMode(!shown, 0);
}
