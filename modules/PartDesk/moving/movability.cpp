#include "PartDesk/moving/movability.h"

#include "PartDesk/moving/MoveGroup.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIStructureAnalyse.h"
#include "features/paths/QORPathElement.h"
#include "scene/QORISelectMove3D.h"
#include "scene/QORISelectMoveSelector.h"
#include "scene/displays/QORGraphicPathElement.h"
#include "system/errors.h"

using Objects = QORListValQORBaseUnknown_var;

// Others than geometry depend on it.
static bool HasDependents(const QORBaseUnknown_var& element) {
  Objects children;
  if (QORIStructureAnalyse_var structure = element)
    structure->AnalyseDirectChildren(QORISpecObject::ClassName(), children);
  for (const QORBaseUnknown_var& child : children)
    if (!QORIGeometricalElement_var(child)) return true;
  return false;
}

static bool IsInputOfShape(const QORISpecObject_var& solid) {
  QORListValQORISpecAttribute_var users = qor::LinksTo(solid, QORIShapeFeatureBody::ClassName(), MaResultIN);
  return users.Size();
}

static bool IsHeldByConstraints(const QORIBloc_var& bloc) {
  Objects outside;
  return bloc && (bloc->IsFixed() == Fixed || bloc->ListExternalCsts(outside, bloc).Size());
}

// What is switched off has no geometry to be moved.
static bool CanMove(const QORISpecObject_var& element) {
  if (!element || qor::IsInactive(element) || element->IsSubTypeOf("Sketch") || element->IsSubTypeOf("MechanicalTool"))
    return false;
  if (element->IsSubTypeOf(MfShapeFeature)) return false;
  if (element->IsSubTypeOf(MfSolidGeom) ? IsInputOfShape(element) : HasDependents(element)) return false;
  if (IsHeldByConstraints(element)) return false;
  QORIMechanicalTool_var body = element->GetFather();
  return !body || !body->GetBooleanOperation();
}

bool IsMovable(QORBaseUnknown* element) {
  bool canMove = false;
  Flush(qor::Guard([&] { canMove = CanMove(QORBaseUnknown_var(element)); }));
  return canMove;
}

int QORMfSelectMove3DPreCond(QORBaseUnknown* element, const GUID* interfaceId) {
  if (!interfaceId || *interfaceId != QORISelectMove3D::ClassId()) return 0;
  return AreBodiesMoved() || IsMovable(element);
}

int QORMfSelectMoveSelectorPreCond(QORBaseUnknown*, const GUID* interfaceId) {
  return interfaceId && *interfaceId == QORISelectMoveSelector::ClassId() && AreBodiesMoved();
}

// ---- of a picked path

// What something else carries moves with the body around it.
class QORMfPartSelectMoveSelectorExt : public qor::Answers<qor::Object, QORISelectMoveSelector> {
  QOR_CLASS(QORMfPartSelectMoveSelectorExt, QORBaseUnknown)
  int SelectMove(QORPathElement* picked, QORBaseUnknown*& moved) override;
};
QOR_REGISTER(QORMfPartSelectMoveSelectorExt, CodeExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS_IF(QORMfPartSelectMoveSelectorExt, QORISelectMoveSelector, QORMfSelectMoveSelectorPreCond)

int QORMfPartSelectMoveSelectorExt::SelectMove(QORPathElement* picked, QORBaseUnknown*& moved) {
  moved = nullptr;
  if (!picked) return 0;
  QORBaseUnknown_var chosen = qor::Take(picked->Search(QORISelectMove3D::ClassId()));
  QORIAncestry_var carried = dynamic_cast<QORGraphicPathElement*>(picked) ? chosen : nullptr;
  if (carried && carried->GetAncestry().Size()) {
    QORPathElement path(*picked);
    path.InitToTopElement();
    path.NextChildElement();
    while (QORBaseUnknown* below = path.NextChildElement())
      if (QORISelectMove3D_var(QORBaseUnknown_var(below))) {
        chosen = below;
        break;
      }
  }
  moved = chosen ? chosen->GetImpl() : nullptr;
  return 0;
}
