#include "TagLink/model/model_events.h"

#include <memory>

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
  QORIDocRoots_var document = markers::GetEditedDocument();
  std::unique_ptr<QORListValQORBaseUnknown_var> roots(document ? document->GiveDocRoots() : nullptr);
  QORISpecEvents_var root = roots && roots->Size() ? (*roots)[1] : nullptr;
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
