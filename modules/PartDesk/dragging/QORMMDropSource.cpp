#include "PartDesk/dragging/QORMMDropSource.h"

#include <algorithm>

#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/selection/QORHSO.h"
#include "features/QORISpecObject.h"

QOR_REGISTER(QORMMDropSource, Implementation, "RidadudovaZavuzazUI", "QORNull")

// What goes from the part that people work in, which then updates itself, may land in another one: only a drag that
// begins there is one within it.
bool QORMMDropSource::IsFrom(const QORIPrtPart_var& part) const {
  return actor && std::ranges::any_of(actor->GetObjects(),
                                      [&](const QORPathElement_var& path) { return path && path->FindElement(part); });
}

HRESULT QORMMDropSource::SetDragMode(int dragging) {
  if (!editor) return E_FAIL;
  QORIUIActivate_var found = qor::Take(editor->GetUIActiveObject().Search(QORIUIActivate::ClassId()));
  auto* part = dynamic_cast<QORMechPartActivate*>(found.Get());
  if (!part) return E_FAIL;
  part->SetCCPStatus(dragging && IsFrom(found));
  return S_OK;
}

int QORMMDropSource::StartDrag() {
  dragTrace("QORMMDropSource::StartDrag");
  if (SetDragMode(0) != S_OK || !QORCCPDropSource::StartDrag()) return 0;
  SetDragMode(1);
  return 1;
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
