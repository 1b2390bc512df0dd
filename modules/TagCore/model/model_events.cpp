#include "TagCore/model/model_events.h"

#include "TagCore/model/catalog.h"
#include "features/QORIDocRoots.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/notices/notices.h"

static QORIModelEvents_var TargetOf(QORBaseUnknown* object, QORBaseUnknown* father) {
  if (father) return QORBaseUnknown_var(father);
  QORISpecObject_var feature = QORBaseUnknown_var(object);
  return feature ? QORIModelEvents_var(feature->GetFeatContainer()) : nullptr;
}

void QORMarkerCreateModelEvent(QORBaseUnknown* object, QORBaseUnknown* father) {
  QORIModelEvents_var target = TargetOf(object, father);
  if (!target) return;
  target->ConnectTo(object);
  QORCreate creation(object, target->GetImpl());
  target->Dispatch(creation);
}

void QORMarkerModifyModelEvent(QORBaseUnknown* object, QORBaseUnknown* father) {
  if (QORIModelEvents_var target = TargetOf(object, father)) {
    QORModify change(object, QORModify::ClassId());
    target->Dispatch(change);
  }
  QORMarkerModifSpecEvent(object);
}

void QORMarkerDeleteModelEvent(QORBaseUnknown* object, QORBaseUnknown* father) {
  QORIModelEvents_var target = TargetOf(object, father);
  if (!target || !QORISpecObject_var(QORBaseUnknown_var(object))) return;
  QORDelete removal(object);
  target->Dispatch(removal);
}

void QORMarkerModifSpecEvent(QORBaseUnknown* object) {
  QORIDocRoots_var document = markers::GetEditedDocument();
  if (!document) return;
  QORListValQORBaseUnknown_var roots = qor::RootsOf(document);
  QORISpecEvents_var root = roots.First();
  QORBaseUnknown_var compound = markers::GetCompoundContainer(document);
  if (!root || !compound) return;
  auto tell = [&](QORBaseUnknown* changed) {
    QORModifNotification change(changed);
    root->GetCallbackManager()->DispatchCallbacks(root->GetModificationEventName(), &change);
  };
  if (QORISpecEvents_var(QORBaseUnknown_var(object))) tell(object);
  tell(compound);
}
