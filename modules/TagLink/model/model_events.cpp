#include "TagLink/model/model_events.h"

#include "TagCore/model/catalog.h"
#include "TagCore/model/model_events.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecEvents.h"
#include "features/notices/QORExtIModelEvents.h"

QORIContainer_var GetUrlStartupContainer() { return GetMarkerStartupContainer(); }

void QORURLCreateModelEvent(QORBaseUnknown* object, QORBaseUnknown* eventsHolder) {
  QORMarkerCreateModelEvent(object, eventsHolder);
}

void QORURLModifyModelEvent(QORBaseUnknown* object, QORBaseUnknown* eventsHolder) {
  QORMarkerModifyModelEvent(object, eventsHolder);
}

void QORURLDeleteModelEvent(QORBaseUnknown* object, QORBaseUnknown* eventsHolder) {
  QORMarkerDeleteModelEvent(object, eventsHolder);
}

void QORURLModifSpecEvent(QORBaseUnknown* object) { QORMarkerModifSpecEvent(object); }

void QORUrlModifySpecEvent(const QORBaseUnknown_var& object) {
  QORListValQORBaseUnknown_var roots = qor::RootsOf(markers::GetEditedDocument());
  QORISpecEvents_var root = roots.First();
  QORIContainer_var container = object;
  if (!root || !container) return;
  QORModifNotification change(container);
  root->GetCallbackManager()->DispatchCallbacks(root->GetModificationEventName(), &change);
}

class QORVMKURLModelEvents : public QORExtIModelEvents {
  QOR_CLASS(QORVMKURLModelEvents, QORExtIModelEvents)
};
QOR_REGISTER(QORVMKURLModelEvents, DataExtension, "Marker", "QORVMKUrlFeat", "VMKUrlContainer")
QOR_ANSWERS(QORVMKURLModelEvents, QORIModelEvents)
