#include "PartDesk/dragging/QORMMDropSource.h"

#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "features/QORISpecObject.h"

QOR_REGISTER(QORMMDropSource, Implementation, "RidadudovaZavuzazUI", "QORNull")

static QORMechPartActivate* ActivationOf(const QORIUIActivate_var& part) {
  return dynamic_cast<QORMechPartActivate*>(part.Get());
}

// A part updates itself once something has left it, also when that comes back to another place: a part that it only
// comes to updates itself at once.
HRESULT QORMMDropSource::SetDragMode(int dragging) {
  if (!editor || !ActivationOf(qor::Take(editor->GetUIActiveObject().Search(QORIUIActivate::ClassId())))) return E_FAIL;
  for (const QORBaseUnknown_var& part : left) ActivationOf(part)->SetCCPStatus(0);
  left.RemoveAll();
  if (!dragging || !actor) return S_OK;
  for (const QORPathElement_var path : actor->GetObjects())
    if (QORIPrtPart_var part = path ? qor::Take(path->Search(QORIPrtPart::ClassId())) : nullptr; ActivationOf(part))
      left.AppendOnce(part);
  for (const QORBaseUnknown_var& part : left) ActivationOf(part)->SetCCPStatus(1);
  return S_OK;
}

int QORMMDropSource::StartDrag() {
  dragTrace("QORMMDropSource::StartDrag");
  if (SetDragMode(0) != S_OK || !QORCCPDropSource::StartDrag()) return 0;
  SetDragMode(1);
  return 1;
}

void QORMMDropSource::EndDrop(unsigned effect) {
  dragTrace("QORMMDropSource::EndDrop");
  QORCCPDropSource::EndDrop(effect);
  SetDragMode(0);
}

void QORMMDropSource::CancelDrag() {
  dragTrace("QORMMDropSource::CancelDrag");
  QORCCPDropSource::CancelDrag();
  SetDragMode(0);
}
