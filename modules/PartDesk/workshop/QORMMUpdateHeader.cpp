#include "PartDesk/workshop/QORMMUpdateHeader.h"

#include "PartDesk/services/QORMMUIServices.h"
#include "features/QORIDocEvents.h"
#include "features/QORILinkableObject.h"
#include "features/QORSpecRoot.h"
#include "features/documents/QORDocument.h"

QOR_REGISTER(QORMMUpdateHeader, Implementation, "RidadudovaZavuzazUI")

QORMMUpdateHeader::~QORMMUpdateHeader() { SetFeature(nullptr); }

QORMMUpdateHeader* QORMMUpdateHeader::GetUpdateHeader() {
  return dynamic_cast<QORMMUpdateHeader*>(GetHeaderFromList("UpdateHeader"));
}

static QORIDocEvents_var EventsAround(const QORBaseUnknown_var& feature) {
  QORILinkableObject_var linkable = feature;
  return linkable ? QORIDocEvents_var(linkable->GetDocument()) : nullptr;
}

void QORMMUpdateHeader::SetFeature(const QORBaseUnknown_var& given) {
  if (feature) {
    RemoveSubscriberCallbacks(feature);
    if (QORIDocEvents_var events = EventsAround(feature)) RemoveSubscriberCallbacks(events->GetImpl());
  }
  feature = given ? given->GetImpl() : nullptr;
  if (!feature) return;
  for (const char* event : {QORSpecRoot::UpdateEvent, QORSpecRoot::UpdateStampEvent})
    AddCallback(feature, event, &QORMMUpdateHeader::Refresh);
  if (QORIDocEvents_var events = EventsAround(feature))
    AddCallback(events->GetImpl(), events->GetStateChangeEvent(), &QORMMUpdateHeader::Refresh);
  Refresh(nullptr, nullptr, nullptr, nullptr, 0);
}

void QORMMUpdateHeader::Refresh(const char*, void*, QORNotification*, void*, long) {
  QORISpecObject_var followed = feature;
  if (!followed || followed->IsUpToDate(nullptr))
    BecomeUnavailable();
  else
    BecomeAvailable();
}

// The same part may be active in several windows, and what is open in it, a sketch perhaps, is updated by itself.
void QORMMUpdateHeader::LookAgain() {
  QORISpecObject_var active = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
  if (active && !qor::PartIn(active->GetFeatContainer())) active = nullptr;
  if (feature != (active ? active->GetImpl() : nullptr)) SetFeature(active);
  Refresh(nullptr, nullptr, nullptr, nullptr, 0);
}
