#include "PartDesk/dragging/QORMMDropSource.h"

#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"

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

// A drawn line or point has no place without its sketch, which people take by it.
static void SelectSketches(QORCSO& selected) {
  for (int i = selected.GetSize(); i; --i) {
    QORPathElement_var path = selected[i];
    if (!path || !QORI2DWFGeometry_var(QORBaseUnknown_var(path->GetLeafElement()))) continue;
    selected.RemoveElement(path);
    selected.AddElement(qor::Take(path->GetSubPath(QORISketch::ClassName())));
  }
}

int QORMMDropSource::StartDrag() {
  dragTrace("QORMMDropSource::StartDrag");
  if (SetDragMode(0) != S_OK) return 0;
  SelectSketches(*editor->GetCSO());
  if (!QORCCPDropSource::StartDrag()) return 0;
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
