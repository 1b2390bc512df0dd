#include "TagCore/model/QOR2DMarkerUnsel.h"

#include "commands/dialogs/notifications.h"
#include "commands/history/QORCleaner.h"

QOR_REGISTER(QOR2DMarkerUnsel, Implementation, "Marker")

static QOR2DMarkerUnsel* lastUnselector = nullptr;

QOR2DMarkerUnsel::QOR2DMarkerUnsel() { lastUnselector = this; }

QOR2DMarkerUnsel::~QOR2DMarkerUnsel() {
  if (lastUnselector == this) lastUnselector = nullptr;
}

void QOR2DMarkerUnsel::SendActivate() {
  auto* click = new QORActivate(nullptr, 0);
  QORCleaner::DeleteOnTransactionEnd(click);
  if (lastUnselector) lastUnselector->SendNotification(lastUnselector->GetFather(), click);
}
