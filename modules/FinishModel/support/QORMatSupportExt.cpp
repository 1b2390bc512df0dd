#include "FinishModel/support/QORMatSupportExt.h"

#include "FinishModel/shared/model.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORIMaterialFeature.h"

QOR_REGISTER(QORMatSupportExt, Implementation, "Material")
QOR_ANSWERS(QORMatSupportExt, QORIMaterialSupport)

QORMatSupportExt::~QORMatSupportExt() { SetAttribute(nullptr); }

void QORMatSupportExt::Follow(bool follow) {
  QORIModelEvents_var events = _positionedMaterial;
  QORNotificationDispatcher* dispatcher = events ? events->GetDispatcher() : nullptr;
  if (!dispatcher) return;
  const char* event = QORNotificationDispatcher::GetConnexion();
  if (!follow)
    RemoveSubscriberCallbacks(dispatcher);
  else if (!IsSubscribed(qor::Unknown(this), dispatcher,
                         event))  // undo may bring one back that was followed until it went
    AddCallback<QORMatSupportExt>(dispatcher, event, &QORMatSupportExt::MaterialModifiedCB);
}

// A handle to a material that was removed is equal to an empty one, but not the same.
int QORMatSupportExt::SetAttribute(const QORIPositionedMaterial_var& material) {
  bool holdsRemoved = !_positionedMaterial && static_cast<QORIPositionedMaterial*>(_positionedMaterial);
  if (_positionedMaterial == material && !holdsRemoved) {
    materials::Trace("(QORMatSupportExt::SetAttribute) Positioned material has not changed: Nothing done\n");
    return 0;
  }
  Follow(false);
  _positionedMaterial = material;
  Follow(true);
  return 1;
}

int QORMatSupportExt::SetMaterial(QORIPositionedMaterial* material) {
  if (!SetAttribute(material)) return 0;
  materials::TellModified(GetImpl());
  return 1;
}

QORIPositionedMaterial* QORMatSupportExt::GetMaterial() {
  if (!_positionedMaterial) return nullptr;
  _positionedMaterial->AddRef();
  return _positionedMaterial;
}

// An update ends what could be done again after an undo. Positioned materials build nothing that would be worth it.
void QORMatSupportExt::MaterialChanged() {
  if (features::Journal::Get().MayRedo()) return;
  if (QORISpecObject_var positioned = _positionedMaterial) positioned->Update(nullptr);
}

// What changes in a library is saved there: nothing has to be saved in the parts that link to it.
static bool LiesElsewhere(const QORIPositionedMaterial_var& positioned) {
  QORISpecObject_var material = positioned ? qor::Take(positioned->GetMaterial()) : nullptr;
  return material && QORDocument::Of(material) != QORDocument::Of(positioned);
}

void QORMatSupportExt::MaterialModifiedCB(const char*, void*, QORNotification* notification, void*, long) {
  if (dynamic_cast<QORModify*>(notification)) {
    std::optional<features::Journal::Pause> pause;
    if (LiesElsewhere(_positionedMaterial)) pause.emplace();
    MaterialChanged();
  } else if (auto* gone = dynamic_cast<QORDelete*>(notification)) {
    if (_positionedMaterial == gone->GetObject()) pendingRemoval = 1;
  } else if (dynamic_cast<QOREndTransaction*>(notification) && pendingRemoval) {
    pendingRemoval = 0;
    SetMaterial(nullptr);
  }
}
