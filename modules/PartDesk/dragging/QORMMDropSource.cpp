#include "PartDesk/dragging/QORMMDropSource.h"

#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/relations/going.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "products/services.h"
#include "scene/displays/QORGraphicPathElement.h"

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

// A face of another part that a sketch was drawn on has a copy in the part of the sketch. Once that is seen, people
// draw on the face of the copy. Empty for all other supports.
static QORISpecObject_var FindCopiedFace(const QORISpecObject_var& dragged) {
  QORISketch_var sketch = dragged;
  if (QORIShapeFeatureProperties_var shape = dragged) sketch = shape->GiveMeYourFavoriteSketches().First();
  QORISpecObject_var support = sketch ? sketch->GetSupport() : nullptr;
  if (QORIMfBRep_var face = support) support = face->GetNecessaryFeatures().First();
  return support && support->GetType() == "HSXGeom" ? support : nullptr;
}

static bool LiesIn(const QORPlane_var& face, const QORPathElement& part, const QORGraphicElementIntersection_var& place,
                   const QORMathVector& side) {
  const QORMathPlane plane = ComputeTransfo(part) * face->GetMathPlane();
  const QORMathVector normal = plane.GetNormal();
  return std::abs(normal * (place->GetIntersection() - plane.GetOrigin())) <= place->GetPixelSize() &&
         (normal ^ side).Norm() <= 1e-3;
}

// A neighbour that is flush with the source lies in the same plane, but goes its own way. Without a link all are alike.
static bool IsOnSourceOf(const QORISpecObject_var& face, QORPathElement pointed) {
  QORIMechanicalImport_var import = face;
  QORISpecObject_var source = import ? import->GetSourceProduct() : nullptr;
  return !source || pointed.FindElement(source);
}

// What was drawn on another part and is dragged to a face elsewhere stays in its own part. That gets a copy of the
// face, unless it has one already.
QORPathElement_var QORMMDropSource::FindHome(const QORPathElement& pointed, bool isDropped) const {
  QORGraphicElementIntersection_var place = qor::Take(pointed.Search(QORGraphicElementIntersection::ClassId()));
  QORGraphicElementNormale_var side = place;
  if (!actor || !side || !QORPlane_var(QORBaseUnknown_var(pointed.GetLeafElement()))) return nullptr;
  QORPathElement_var home;
  QORISpecObject_var support;
  for (const QORPathElement_var path : actor->GetObjects()) {
    QORPathElement_var part = path ? qor::Take(path->GetSubPath(QORIPrtPart::ClassName())) : nullptr;
    QORISpecObject_var face = part ? FindCopiedFace(qor::Take(path->Search(QORISpecObject::ClassId()))) : nullptr;
    if (!face || QORPathElement(pointed).FindElement(part->GetLeafElement())) return nullptr;
    if (home) continue;
    home = part;
    if (LiesIn(face, *part.operator->(), place, side->GetNormale()) && IsOnSourceOf(face, pointed)) support = face;
  }
  if (home && !support && isDropped) {
    QORPathElement_var selection = qor::Take(new QORPathElement(pointed));
    QORIDatumFactory_var factory = QORISpecObject_var(home->GetLeafElement())->GetFeatContainer();
    support = factory->ImportSelection(home, selection);
  }
  if (!support) return nullptr;
  home->AddChildElement(support);
  return qor::Take<QORPathElement>(new QORGraphicPathElement(*home.operator->(), place->GetIntersection(),
                                                             side->GetNormale(), place->GetPixelSize()));
}

// Where nothing is made from it, a joint may still hold it, or a copy stand on it that waits to be pasted.
static bool IsUsed(const QORISpecObject_var& import) {
  QORListValQORBaseUnknown_var users;
  QORMcoRelationsAnalyse(import).InverseInList(users);
  return users.Size() || QORMcoListHolding({import}).Size() || qor::IsNeededInClipboard(import);
}

// Copies of faces elsewhere that something in the parts stands on. They were made for that, and lie in a set of their
// own; what people pasted with a link does not, and is theirs.
QORListValQORISpecObject_var QORMMDropSource::ListUsedCopies() const {
  QORListValQORISpecObject_var used;
  for (const QORIPrtPart_var part : left)
    for (const QORISpecObject_var& import : qor::ChildrenOf(part->GetBodyForExternalReferences()))
      if (IsUsed(import)) used.Append(import);
  return used;
}

// What has moved to another face no longer needs the one that it left, nor the part of that.
void QORMMDropSource::EndDrop(unsigned effect) {
  dragTrace("QORMMDropSource::EndDrop");
  QORListValQORISpecObject_var copies;
  if (effect == QORDropMove) copies = ListUsedCopies();
  QORCCPDropSource::EndDrop(effect);
  for (const QORISpecObject_var& import : copies)
    if (import && !IsUsed(import)) qor::DeleteFeature(import);
  SetDragMode(0);
}

void QORMMDropSource::CancelDrag() {
  dragTrace("QORMMDropSource::CancelDrag");
  QORCCPDropSource::CancelDrag();
  SetDragMode(0);
}
