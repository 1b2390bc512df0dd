#include "PartDesk/dragging/QORMMDropTarget.h"

#include <optional>

#include "NumKit/QORMathTransformation.h"
#include "PartDesk/dragging/BagPourDragAndDrop.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/interfaces/ZALVOHybridShape.h"
#include "PartKernel/clipboard/drop_motion.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/selection/QORCSO.h"
#include "commands/selection/mouse.h"
#include "features/QORIContainer.h"
#include "features/QORISpecAttribute.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketchBasedShape.h"
#include "scene/QORGraphicElementIntersection.h"
#include "system/catalogs.h"

QOR_REGISTER(QORMMDropTarget, Implementation, "RidadudovaZavuzazUI", "QORNull")

// ---- what is dragged

namespace {
struct Dragged {
  QORISpecObject_var feature;  // a copy, in the clipboard
  QOR3DRep_var rep;            // of its own form
};
}  // namespace

// A chamfer changes edges and has no form of its own.
static bool ChangesEdges(const QORISpecObject_var& feature) {
  return feature->IsSubTypeOf("MechanicalContextualFeature");
}

// The shape that is dragged; a sketch or chamfer only where it comes without one.
static QORISpecObject_var FindFormFeature(const QORIContainer_var& container) {
  QORISpecObject_var formless;
  for (const QORISpecObject_var member : container->ListMembers(QORIMechanicalCCP::ClassName())) {
    if (member && member->IsSubTypeOf("MechanicalFormFeature")) return member;
    if (QORISketch_var(member) || (member && ChangesEdges(member))) formless = member;
  }
  return formless;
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

// A sketch alone shows no form of its own, nor does a shape that was never built, such as one that was copied while it
// was deactivated. It lands by the middle of what is drawn.
static QORISpecObject_var FindSketchWithoutForm(const Dragged& dragged) {
  if (dragged.rep || QORISketch_var(dragged.feature)) return QORISketch_var(dragged.feature);
  QORIShapeFeatureProperties_var shape = dragged.feature;
  return shape ? shape->GiveMeYourFavoriteSketches().First() : nullptr;
}

// ---- where it would land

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

// The edge that a chamfer would take lights up, or the face all around which it would run.
static void ShowWhatItTakes(QORFrmEditor& editor, const QORPathElement& path) {
  QORBaseUnknown_var pointed = path.GetLeafElement();
  if (QORIREdge_var(pointed) || QORIRSur_var(pointed)) editor.GetHSO()->AddElement(qor::Take(new QORPathElement(path)));
}

static void Preview(QORFrmEditor& editor, const Dragged& dragged, const QORISpecObject_var& target,
                    const QORPathElement& path) {
  QORGraphicElementIntersection_var place = qor::Take(path.Search(QORGraphicElementIntersection::ClassId()));
  if (QORISpecObject_var sketch = place ? FindSketchWithoutForm(dragged) : nullptr)
    return StoreDisplacement(sketch, 0, 0);  // it has no preview
  if (!dragged.rep || !ZALVOSketchBasedShape_var(dragged.feature) || !place) return;
  QORMathPointf center = dragged.rep->GetBoundingElement().GetCenter();
  const QORMathPoint middle = GetTakenMiddle()(dragged.feature, {center.x, center.y, center.z});
  std::optional<QORMathTransformation> motion = GetDropMotion()(dragged.feature, middle, path);
  if (!motion) return;
  StoreDisplacement(dragged.feature, middle);
  ShowPreview(editor, target, path, QOR4x4Matrix(*motion), dragged.rep);
}

// ---- the drag

// Bodies, planes, lines and points lie where they are: on a face that people point at, they would only change their
// turn.
static bool StaysWhereItIs(QORCommand* widget, QORPathElement* path) {
  return path && !qor::IsDraggedFromElsewhere(widget) &&
         (qor::IsDragging(ZALVOHybridShape::ClassId()) || qor::IsDragging(QORIMechanicalTool::ClassId())) &&
         qor::Take(path->Search(QORGraphicElementIntersection::ClassId()));
}

void QORMMDropTarget::DragOver(QORCommand* target, unsigned keys, const Point& point, unsigned allowed,
                               unsigned& effect) {
  QORCCPDropTarget::DragOver(target, keys, point, allowed, effect);
  ReadDragged(editor);  // traces tell what is missing; the effect is that of any object
}

void QORMMDropTarget::DragOverRep(QORCommand* widget, unsigned keys, QORPathElement* path, unsigned allowed,
                                  unsigned& effect) {
  if (StaysWhereItIs(widget, path)) path = nullptr;
  QORCCPDropTarget::DragOverRep(widget, keys, path, allowed, effect);
  if (!editor) return;
  editor->GetHSO()->Empty();
  Dragged dragged = ReadDragged(editor);
  QORISpecObject_var target = path ? qor::Take(path->Search(QORISpecObject::ClassId())) : nullptr;
  for (const QORISpecObject_var& one : {dragged.feature, FindSketchWithoutForm(dragged)})
    if (one) ForgetDisplacement(one);
  if (!dragged.feature || !target || !QORIMechanicalCCP_var(target)) return;
  if (ChangesEdges(dragged.feature)) return ShowWhatItTakes(*editor, *path);
  if (!QORIMechanicalCCP_var(dragged.feature)->IsElementValidForPaste(path)) {
    effect = QORDropNone;
    return;
  }
  Preview(*editor, dragged, target, *path);
}

// The drag may have begun in another window, which knows nothing of it.
void QORMMDropTarget::HidePreview() {
  if (editor) editor->GetCSO()->ShowAlone();
}

void QORMMDropTarget::DropOverRep(QORCommand* widget, unsigned keys, QORPathElement* path, unsigned allowed,
                                  unsigned& effect) {
  HidePreview();
  if (StaysWhereItIs(widget, path)) {
    qor::TellUser(QORMsgCatalog::BuildMessage("QOREditTranslateHeader", "WhatMoves"));
    path = nullptr;
  }
  QORCCPDropTarget::DropOverRep(widget, keys, path, allowed, effect);
}

void QORMMDropTarget::DragLeave(QORCommand* widget) {
  HidePreview();
  QORCCPDropTarget::DragLeave(widget);
}
