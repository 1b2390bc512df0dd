#include "PartDesk/workshop/QORMMUpdateHeader.h"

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
