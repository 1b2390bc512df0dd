#include "PartDesk/dragging/QORMMDropSource.h"

#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/MMUITrace.h"
#include "commands/selection/QORHSO.h"
#include "features/QORISpecObject.h"

QOR_REGISTER(QORMMDropSource, Implementation, "RidadudovaZavuzazUI", "QORNull")

HRESULT QORMMDropSource::SetDragMode(int dragging) {
  if (!editor) return E_FAIL;
  QORIUIActivate_var found = qor::Take(editor->GetUIActiveObject().Search(QORIUIActivate::ClassId()));
  auto* part = dynamic_cast<QORMechPartActivate*>(found.Get());
  if (!part) return E_FAIL;
  part->SetCCPStatus(dragging);
  return S_OK;
}

int QORMMDropSource::StartDrag() {
  dragTrace("QORMMDropSource::StartDrag");
  if (SetDragMode(1) != S_OK) return 0;
  int started = QORCCPDropSource::StartDrag();
  if (!started) SetDragMode(0);
  return started;
}

// The preview goes with the drag.
void QORMMDropSource::Finish() {
  if (editor) editor->GetHSO()->Empty();
  SetDragMode(0);
}

void QORMMDropSource::EndDrop(unsigned effect) {
  dragTrace("QORMMDropSource::EndDrop");
  QORCCPDropSource::EndDrop(effect);
  Finish();
}

void QORMMDropSource::CancelDrag() {
  dragTrace("QORMMDropSource::CancelDrag");
  QORCCPDropSource::CancelDrag();
  Finish();
}
