#include "PartDesk/dragging/QORMMDropTarget.h"

#include <optional>

#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartDesk/dragging/BagPourDragAndDrop.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORHSO.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttribute.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketchBasedShape.h"
#include "products/services.h"
#include "scene/QORGraphicElementIntersection.h"
#include "scene/QORGraphicElementNormale.h"

QOR_REGISTER(QORMMDropTarget, Implementation, "RidadudovaZavuzazUI", "QORNull")

// ---- what is dragged

namespace {
struct Dragged {
  QORISpecObject_var feature;  // a copy, in the clipboard
  QOR3DRep_var rep;            // of its own form
};
}  // namespace

// The shape that is dragged; a sketch only where it comes without one.
static QORISpecObject_var FindFormFeature(const QORIContainer_var& container) {
  QORISpecObject_var sketch;
  for (const QORISpecObject_var member : container->ListMembers(QORIMechanicalCCP::ClassName())) {
    if (member && member->IsSubTypeOf("MechanicalFormFeature")) return member;
    if (QORISketch_var(member)) sketch = member;
  }
  return sketch;
}

static QORBaseUnknown_var ReadFormat(QORCCP_Actor& clipboard, const char* name) {
  QORFormat* format = QORFormat::GetRegisteredFormat(name);
  return format ? qor::Take(clipboard.GetClipboard(format)) : nullptr;
}

static Dragged ReadDragged(QORFrmEditor* editor) {
  Dragged dragged;
  QORCCP_Actor clipboard(QORCCP_Actor::DragClipboard, editor);
  if (!clipboard.Initialization()) return dragged;
  QORIContainer_var container = ReadFormat(clipboard, "QORPrtCont");
  if (container) dragged.feature = FindFormFeature(container);
  if (!container) dropTrace("QORMMDropTarget: no container of features is dragged");
  if (container && !dragged.feature) dropTrace("QORMMDropTarget: no form feature is dragged");
  QORBaseUnknown_var rep = ReadFormat(clipboard, "Rep");
  dragged.rep = rep ? dynamic_cast<QOR3DRep*>(rep->GetImpl()) : nullptr;
  if (!dragged.rep) dropTrace("QORMMDropTarget: no representation is dragged");
  return dragged;
}

// ---- where it would land

// In the frame of its part, which may stand anywhere in an assembly.
static std::optional<QORMathDirection> NormalAt(const QORPathElement& path, const QORMathTransformation& toPart) {
  if (QORPlane_var plane = qor::Take(path.Search(QORPlane::ClassId()))) {
    QORMathPoint origin;
    QORMathVector normal;
    plane->originAndNormal(origin, normal);
    return QORMathDirection(normal);
  }
  QORGraphicElementNormale_var surface = qor::Take(path.Search(QORGraphicElementNormale::ClassId()));
  if (!surface) return std::nullopt;
  return QORMathDirection(toPart * QORMathVector(surface->GetNormale()));
}

// A shape whose normal cannot be told is moved and not turned.
static QOR4x4Matrix PlaceOf(const QORIMechanicalCCP_var& rules, const QORMathPointf& from, const QORMathPointf& to,
                            const QORMathDirection& normal) {
  QOR4x4Matrix place(to - from);
  QORError* error = qor::Guard([&] {
    QORMathVector own = rules->GetReferenceNormal(), wanted = normal;
    if (own.IsParallel(wanted)) return;
    QORMathVector axis = QORMathDirection(own ^ wanted);
    place = place * QOR4x4Matrix(QORMathVectorf(own.GetAngleTo(wanted) * axis), from);
  });
  if (error && !error->IsAKindOf(QORMfError::ClassName())) qor::Raise(error);
  Flush(error);
  return place;
}

// Over the tree, or where there is no preview, a shape is pasted as it was copied: what was stored elsewhere is gone.
static void ForgetDisplacement(const QORISpecObject_var& feature) {
  if (QORISpecAttribute_var stored = feature->GetAttribute("_TmpTransfo")) stored->ClearValue();
}

// The paste that follows takes it back: so the form lies where it was dropped.
static void StoreDisplacement(const QORISpecObject_var& feature, double alongH, double alongV) {
  QORISpecAttribute_var stored = feature->GetAttribute("_TmpTransfo");
  if (!stored) stored = feature->AddAttribute("_TmpTransfo", tk_list, tk_double, sp_NEUTRAL);
  stored->SetDouble(alongH);
  stored->SetDouble(alongV);
}

// Within the plane of its sketch.
static void StoreDisplacement(const QORIShapeFeatureProperties_var& shape, const QORMathPoint& center) {
  QORISketch_var sketch = shape ? shape->GiveMeYourFavoriteSketches().First() : nullptr;
  if (!sketch) return;
  QORMathPoint origin;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  QORMathVector within = center - origin;
  StoreDisplacement(shape, h * within, v * within);
}

static void ShowPreview(QORFrmEditor& editor, const QORISpecObject_var& target, QORPathElement pointed,
                        const QOR4x4Matrix& place, QOR3DRep* rep) {
  QORPathElement_var path = qor::Take(new QORPathElement);
  QORBaseUnknown_var part = QORMMUIServices(target).Part();
  for (QORBaseUnknown* above = pointed.FindElement(part); above; above = pointed.NextFatherElement())
    path->AddFatherElement(above);
  path->AddChildElement(qor::Take(qor::Unknown(new BagPourDragAndDrop(place, rep))));
  editor.GetHSO()->Empty();
  editor.GetHSO()->AddElement(path);
}

static void Preview(QORFrmEditor& editor, const Dragged& dragged, const QORISpecObject_var& target,
                    const QORPathElement& path) {
  QORGraphicElementIntersection_var place = qor::Take(path.Search(QORGraphicElementIntersection::ClassId()));
  if (place && QORISketch_var(dragged.feature)) return StoreDisplacement(dragged.feature, 0, 0);  // it has no preview
  if (!dragged.rep || !ZALVOSketchBasedShape_var(dragged.feature) || !place) return;
  QORMathTransformation toPart = ComputeTransfo(path).Inverse();
  std::optional<QORMathDirection> normal = NormalAt(path, toPart);
  if (!normal) return;
  QORMathPointf center = dragged.rep->GetBoundingElement().GetCenter();
  QOR4x4Matrix moved = PlaceOf(dragged.feature, center, QORMathPointf(toPart * place->GetIntersection()), *normal);
  StoreDisplacement(dragged.feature, QORMathPoint(center.x, center.y, center.z));
  ShowPreview(editor, target, path, moved, dragged.rep);
}

// ---- the drag

void QORMMDropTarget::DragOver(QORCommand* target, unsigned keys, const Point& point, unsigned allowed,
                               unsigned& effect) {
  QORCCPDropTarget::DragOver(target, keys, point, allowed, effect);
  ReadDragged(editor);  // traces tell what is missing; the effect is that of any object
}

void QORMMDropTarget::DragOverRep(QORCommand* widget, unsigned keys, QORPathElement* path, unsigned allowed,
                                  unsigned& effect) {
  QORCCPDropTarget::DragOverRep(widget, keys, path, allowed, effect);
  if (!editor) return;
  HidePreview();
  Dragged dragged = ReadDragged(editor);
  QORISpecObject_var target = path ? qor::Take(path->Search(QORISpecObject::ClassId())) : nullptr;
  if (dragged.feature) ForgetDisplacement(dragged.feature);
  if (!dragged.feature || !target || !QORIMechanicalCCP_var(target)) return;
  if (!QORIMechanicalCCP_var(dragged.feature)->IsElementValidForPaste(path)) {
    effect = QORDropNone;
    return;
  }
  Preview(*editor, dragged, target, *path);
}

// The drag may have begun in another window, which knows nothing of it.
void QORMMDropTarget::HidePreview() {
  if (editor) editor->GetHSO()->Empty();
}

void QORMMDropTarget::DropOverRep(QORCommand* widget, unsigned keys, QORPathElement* path, unsigned allowed,
                                  unsigned& effect) {
  HidePreview();
  QORCCPDropTarget::DropOverRep(widget, keys, path, allowed, effect);
}

void QORMMDropTarget::DragLeave(QORCommand* widget) {
  HidePreview();
  QORCCPDropTarget::DragLeave(widget);
}
