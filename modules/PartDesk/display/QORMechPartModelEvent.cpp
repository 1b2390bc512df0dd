// Where the notices of a part arrive. One command can change a body many times: the part keeps the changes until no
// input waits, the latest of each kind, and only then tells the displays.
#include <algorithm>
#include <vector>

#include "PartDesk/display/QORMechFeatModelEvent.h"
#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/change_notices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "commands/frame/QORApplication.h"
#include "scene/QORI3DGeoVisu.h"
#include "system/component/direct_answers.h"

class QORMechPartModelEvent : public QORMechFeatModelEvent {
  QOR_CLASS(QORMechPartModelEvent, QORMechFeatModelEvent)

  QORMechPartModelEvent() { BeginDeferring(); }

  ~QORMechPartModelEvent() override;

  int Dispatch(QORNotification& notice) override;
  void Receive(QORNotification& notice) override;

 private:
  using Notices = std::vector<qor::Var<QORModify>>;

  void BeginDeferring();
  bool Defers(const QORNotification& notice);
  void Forget(QORBaseUnknown* removed);
  void OnIdle(void*);
  void Flush(Notices& stored);

  Notices storedModify, storedAttribute;  // in the order of arrival
  QORCommand* idleKey = nullptr;          // what the application knows this subscriber by
  int deferring = 0;
};
QOR_REGISTER(QORMechPartModelEvent, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS_DIRECTLY(QORMechPartModelEvent, QORIModelEvents)

// Only an application has idle moments. It may begin after the part was made.
void QORMechPartModelEvent::BeginDeferring() {
  QORInteractiveApplication* application = QORApplication::MainApplication();
  if (!application || idleKey) return;
  idleKey = new QORCommand;
  application->Subscribe(QORInteractiveApplication::NoInputWaits, idleKey, this, &QORMechPartModelEvent::OnIdle);
  deferring = 1;
}

QORMechPartModelEvent::~QORMechPartModelEvent() {
  QORInteractiveApplication* application = QORApplication::MainApplication();
  if (application && idleKey) application->Unsubscribe(QORInteractiveApplication::NoInputWaits, idleKey);
  delete idleKey;
}

// --- Deferring ---

// A later notice that says the same takes the place of the earlier one.
static bool Match(const QORModify& stored, const QORModify& notice) {
  auto isPlain = [](const QORModify& one) { return one.GetMetaObject() == QORModify::MetaObject(); };
  if (isPlain(stored) && isPlain(notice))
    return stored.GetObject()->IsEqual(notice.GetObject()) && stored.GetInterfaceIID() == notice.GetInterfaceIID();
  auto *first = dynamic_cast<const QORMuiModify*>(&stored), *second = dynamic_cast<const QORMuiModify*>(&notice);
  return first && second && *first == *second;
}

static qor::Var<QORModify> Copy(const QORModify& notice) { return qor::Take(dynamic_cast<QORModify*>(notice.Clone())); }

bool QORMechPartModelEvent::Defers(const QORNotification& notice) {
  BeginDeferring();
  auto* change = dynamic_cast<const QORModify*>(&notice);
  if (!deferring || !change || !QORApplication::MainApplication()) return false;
  bool isDefining = QORMMUIEditMode::Get()->GetMode() == QORMMUIEditMode::Defining;
  if (isDefining && dynamic_cast<const QORMuiModifyAttribute*>(change)) {
    visuTrace("storing a Modify attribute event for object of type ", change->GetObject()->GetImpl()->IsA());
    storedAttribute.push_back(Copy(*change));
    return true;
  }
  if (notice.GetMetaObject() != QORModify::MetaObject() && !dynamic_cast<const QORMuiModify*>(change)) return false;
  std::erase_if(storedModify, [&](const qor::Var<QORModify>& stored) {
    if (!Match(*stored.operator->(), *change)) return false;
    visuTrace("a later event takes the place of ", stored->IsA());
    return true;
  });
  storedModify.push_back(Copy(*change));
  return true;
}

void QORMechPartModelEvent::Forget(QORBaseUnknown* removed) {
  for (Notices* stored : {&storedModify, &storedAttribute})
    std::erase_if(*stored, [&](const qor::Var<QORModify>& notice) { return notice->GetObject()->IsEqual(removed); });
}

int QORMechPartModelEvent::Dispatch(QORNotification& notice) {
  if (Defers(notice)) return S_OK;
  if (auto* removal = dynamic_cast<const QORDelete*>(&notice)) Forget(removal->GetObject());
  visuTrace("QORMechPartModelEvent::Dispatch ", notice.IsA());
  GetDispatcher()->Dispatch(notice);
  return S_OK;
}

// Notices hold their objects: the last ones may be all that still holds a part that was closed.
void QORMechPartModelEvent::OnIdle(void*) {
  QORBaseUnknown_var kept(GetImpl());
  Flush(storedModify);
  if (QORMMUIEditMode::Get()->GetMode() != QORMMUIEditMode::Defining) Flush(storedAttribute);
}

// What nobody shows any more needs no notice.
void QORMechPartModelEvent::Flush(Notices& stored) {
  Notices due = std::exchange(stored, {});
  if (GetImpl()->IsNull()) return;
  for (const qor::Var<QORModify>& notice : due) {
    QORIVisu* display = qor::FindDisplay(notice->GetObject(), QORI3DGeoVisu::ClassId());
    if (!display || !display->GiveRep()) continue;
    deferring = 0;
    Dispatch(*notice.operator->());
    deferring = 1;
  }
}

// --- Attributes of faces ---

// The feature that people know the face by.
static QORISpecObject_var OwnerOf(const QORIBRepAccess_var& selection) {
  QORISpecObject_var feature = selection->GetInitialFeature();
  if (QORISlaveGeometry_var slave = feature; slave && slave->IsSlave()) return slave->IsSlaveTo();
  QORISpecObject_var father = feature ? feature->GetFather() : nullptr;
  return QORIShapeFeatureBody_var(feature) && father ? father : feature;
}

void QORMechPartModelEvent::Receive(QORNotification& notice) {
  auto* change = dynamic_cast<const QORModifyAttribut*>(&notice);
  QORBaseUnknown* top = change ? change->GetPathElement()->GetTopElement() : nullptr;
  QORIBRepAccess_var selection = top && top->IsAKindOf("QORBrpObject") ? top : nullptr;
  QORISpecObject_var owner = selection ? OwnerOf(selection) : nullptr;
  if (!owner) {
    Dispatch(notice);
    return;
  }
  QORPathElement path(change->GetPathElement());
  path.AddFatherElement(owner);
  QORModifyAttribut told(owner->GetImpl(), change->GetAttributeSource(), change->GetInterfaceIID(),
                         change->GetAttributeKind(), path);
  QORIModelEvents_var(owner)->Dispatch(told);  // it comes back as a change of the body that shows the face
}
