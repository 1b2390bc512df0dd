// How the document of a part follows undo, redo, cut, deletion, paste and the edition of links: displays, trees and
// selections renew what was touched, and the part is updated.
#include "PartDesk/document/QORPartDoc.h"

#include <algorithm>

#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "NumKit/QORMathAxis.h"
#include "PartDesk/document/opening.h"
#include "PartDesk/interfaces/QORIMMUICmdHeaderManager.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartDesk/navigation/QORMechPartActivate.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartDesk/workshop/QORMMUICmdHeaderManager.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIDocEvents.h"
#include "features/QORIModelEvents.h"
#include "features/QORIPersistStorage.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/documents/QORDocument.h"
#include "features/notices/notices.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/outside/QORISketch.h"

void QORPartDoc::Subscribe() {
  QORIDocEvents_var events = GetImpl();
  if (!events) return;
  using Reaction = qor::Method<QORPartDoc>;
  const std::pair<const char*, Reaction> reactions[] = {
      {events->GetBeforeUndoRedoEvent(), &QORPartDoc::_BeforeUndoRedo},
      {events->GetAfterUndoRedoEvent(), &QORPartDoc::_AfterUndoRedo},
      {events->GetCutDeleteEvent(), &QORPartDoc::_OnCutDelete},
      {events->GetPasteEvent(), &QORPartDoc::_OnPaste},
      {events->GetEditLinksEvent(), &QORPartDoc::_OnEditLinks},
  };
  for (auto& [event, reaction] : reactions) AddCallback(this, GetImpl(), event, reaction);
}

// --- What they share ---

QORIPrtPart_var QORPartDoc::GetPart() const { return features ? features->GetPart() : nullptr; }

// Empty while the document is loaded or closed.
QORIPrtPart_var QORPartDoc::GetOpenPart() const {
  QORIPersistStorage_var storage = features;
  return storage && !storage->IsLoadingOrClosing() ? GetPart() : nullptr;
}

static void Redraw(const QORBaseUnknown_var& object) {
  if (QORIRedrawEvent_var trees = object) trees->Redraw();
}

static void Dispatch(const QORIPrtPart_var& part, QORNotification&& notice) {
  if (QORIModelEvents_var events = part) events->Dispatch(notice);
}

// Selections on cells of the object are looked up again when they are needed.
static void ForgetSelectionsOn(const QORBaseUnknown_var& object, const QORIPrtPart_var& part) {
  QORIGeometricalElement_var element = object;
  QORBrpScope* scope = element ? element->GetScope() : nullptr;
  QORINamingPart_var names = part;
  if (scope && names) names->UnsetBRepAccessesInScope(scope);
}

// The object that the user works in.
static QORBaseUnknown_var UIActive() {
  return qor::Take(QORMMUIServices::UIActivePath().Search(QORIUIActivate::ClassId()));
}

// --- Undo and redo ---

void QORPartDoc::_BeforeUndoRedo(const char*, void*, QORNotification* information, void*, long) {
  QORIPrtPart_var part = GetOpenPart();
  if (!part) return;
  formerFeature = part->GetCurrentFeature();
  for (auto& object : qor::TouchedBy(information)) {
    documentTrace("before undo or redo: ", QORISpecObject_var(object));
    Dispatch(part, QORDelete(object));
    ForgetSelectionsOn(object, part);
  }
}

// Some attributes of a constraint only change how its dimension is drawn.
static void RedrawConstraintOf(const QORISpecObject_var& attribute) {
  QORICst_var constraint = attribute ? attribute->GetFather() : nullptr;
  QORIModelEvents_var events = constraint;
  if (!events) return;
  QORModify change(constraint->GetImpl(), QORModify::ClassId());
  events->Dispatch(change);
}

static void Renew(const QORBaseUnknown_var& object, const QORIPrtPart_var& part) {
  RestoreDelegatedInterfaces(object);
  Redraw(object);
  if (QORICkeParm_var parameter = object) {
    if (QORIParmEvents_var events = object) events->SendDisplayEvent();
    RedrawConstraintOf(object);
  }
  ForgetSelectionsOn(object, part);
  if (QORIMMUIRestore_var display = object) display->Restore();
}

void FollowAxisSystem(QORFrmEditor* editor, const QORBaseUnknown_var& container) {
  QORIMf3DAxisSystemManager_var systems = container;
  QORIMf3DAxisSystem_var current;
  if (!editor || !systems) return;
  systems->GetCurrentAxisSystem(current);
  QORMathAxis axis;
  if (current) current->GetMathAxis(axis);
  editor->SetCurrentLocalAxisSystem(axis);
}

void QORPartDoc::_AfterUndoRedo(const char*, void*, QORNotification* information, void*, long) {
  QORIPrtPart_var part = GetOpenPart();
  if (!part) return;
  QORISpecObject_var former = std::exchange(formerFeature, nullptr), current = part->GetCurrentFeature();
  if (!(former == current))
    for (auto& feature : {former, current}) Redraw(feature);  // the former one may be gone

  auto touched = qor::TouchedBy(information);
  for (auto& object : touched) Renew(object, part);
  QORBaseUnknown_var active = UIActive();
  bool isWorkedIn = QORMMUIServices::UIActivePath().FindElement(part) != nullptr;
  if (isWorkedIn && std::ranges::any_of(touched, [](auto& object) { return object->IsAKindOf("AxisSystem"); }))
    FollowAxisSystem(QORMMUIServices::Editor(), features);

  if (QORIPrtPart_var activePart = active) QORMMUICmdHeaderManager::Follow(activePart);
  if (QORISketch_var(active) || !touched.Size()) return;
  QORIMMNotifier_var notifier = touched[1];
  int modified = NodeEvent::Modified;
  if (touched.Size() == 1 && notifier && QORI3DGeometricalElement_var(touched[1]))
    notifier->SendEvent(&modified);
  else
    Dispatch(part, QORModifyUpdate(part, QORModifyUpdate::ClassId()));
}

// --- Cut, deletion, paste, links ---

void QORPartDoc::_OnCutDelete(const char*, void*, QORNotification*, void*, long) {
  QORIPrtPart_var part = GetPart();
  if (!part) return;
  if (!QORISketch_var(UIActive()) && IsUpdateAutomatic()) UpdateFeature(part);
  QORMMUICmdHeaderManager::Follow(part);
}

// Elements from models of an older generation are complete as they come.
static bool ComesFromOlderGeneration(const QORBaseUnknown_var& object) {
  constexpr char Old[] = "FromGen7ToJW", OldForNow[] = "FromGen7ToJW_todelete";
  QORIProperty_var properties = object;
  if (!properties) return false;
  bool forNow = properties->is_property_defined(OldForNow);
  if (forNow) properties->delete_property(OldForNow);
  return forNow || properties->is_property_defined(Old);
}

// Whoever drags something within a part updates it when he is done.
static bool IsDraggedWithin(const QORIPrtPart_var& part, QORNotification* information) {
  constexpr const char* transfers[] = {"DD_MOVE", "DD_COPY", "DD_LINK", "CCP_STD"};
  auto* paste = dynamic_cast<QORSpecNotification*>(information);
  documentTrace(transfers[paste->GetTransfer()]);
  QORIUIActivate_var face = part;
  auto* activation = dynamic_cast<QORMechPartActivate*>(face.Get());
  return paste->GetTransfer() == QORSpecNotification::Moved && activation && activation->GetCCPStatus();
}

void QORPartDoc::_OnPaste(const char*, void*, QORNotification* information, void*, long) {
  auto pasted = qor::TouchedBy(information);
  if (!pasted.Size()) return;
  QORIPrtPart_var part = QORMMUIServices(pasted[1]).Part();
  bool updates = !IsDraggedWithin(part, information);
  for (auto& object : pasted) updates &= !ComesFromOlderGeneration(object);
  if (updates && IsUpdateAutomatic())
    UpdateFeature(part);
  else if (updates)
    for (QORISpecObject_var feature : pasted) UpdateFeature(feature);

  QORIPrtPart_var active = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
  if (active && active == part) QORMMUICmdHeaderManager::Follow(part);

  int failures = 0;
  QORIMfSynchroFailureReport_var report = part;
  if (!QORApplicationFrame::GetFrame() || !report || report->GetNumberOfFailures(failures) != S_OK || !failures) return;
  auto* panel = new QORMMUILinkStatusPanel;
  panel->Build();
  panel->AddObjects({part});
}

void QORPartDoc::_OnEditLinks(const char*, void*, QORNotification*, void*, long) {
  if (QORIPrtPart_var part = GetPart())
    for (auto& import : part->ListImports()) Redraw(import);
}
