#include "PartDesk/navigation/QORMechPartActivate.h"

#include <memory>

#include "PartDesk/document/opening.h"
#include "PartDesk/dragging/QORMMDropSource.h"
#include "PartDesk/interfaces/QORIMMUICmdHeaderManager.h"
#include "PartDesk/navigation/QORMechPartSite.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/change_notices.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/workshop/QORMMUICmdHeaderManager.h"
#include "PartDesk/workshop/QORMMUpdateHeader.h"
#include "PartDesk/workshop/QORMmuWorkshopServices.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/headers/QORCmdSeparator.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/history/turn.h"
#include "features/QORIModelEvents.h"
#include "features/QORIRedrawEvent.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/journal/Journal.h"

QOR_REGISTER(QORMechPartActivate, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartActivate, QORIUIActivate)

static void AddInFront(QORCmdContainer& menu, QORCmdAccess* entry) {
  entry->SetNext(menu.GetChild());
  menu.SetChild(entry);
}

QORCmdContainer* QORMechPartActivate::GetContextualMenu() {
  activateTrace("QORMechPartActivate::GetContextualMenu");
  if (menu) return menu;
  menu = QORExtIUIActivate::GetContextualMenu();
  AddInFront(*menu, new QORCmdSeparator("Separator2", 2));
  AddInFront(*menu, new QORCmdStarter("SetCurrentFeatureCSO", 2));
  AddInFront(*menu, new QORCmdSeparator("Separator1", 2));
  AddInFront(*menu, new QORCmdStarter("ParentChildren", 2));
  menu->AddChild(new QORCmdStarter("UpdateCSOHeader", 2), "OpenProperty");
  menu->AddChild(new QORCmdStarter("Replace", 2), "EditTranslation");
  return menu;
}

void QORMechPartActivate::ShowAnnotations(int removal) {
  QORAppendConstraint notice(GetImpl(), GetImpl(), removal);
  if (QORIModelEvents_var events = GetImpl()) events->Dispatch(notice);
}

static void Redraw(QORBaseUnknown* part) {
  if (QORIRedrawEvent_var trees = QORBaseUnknown_var(part)) trees->Redraw();
}

int QORMechPartActivate::UIActivate(const QORPathElement& path) {
  activateTrace("QORMechPartActivate::UIActivate ", QORISpecObject_var(GetImpl()));
  int result = QORExtIUIActivate::UIActivate(path);
  ShowAnnotations(QORAppendConstraint::Shown);
  Redraw(GetImpl());
  if (auto* header = QORMMUpdateHeader::GetUpdateHeader()) header->SetFeature(GetImpl());

  QORIPrtPart_var part = GetImpl();
  editor = QORMMUIServices::Editor();
  // In its own window the editor has one; in that of an assembly, the editor's is for components.
  if (editor && !dynamic_cast<QORMMDropSource*>(editor->GetDropSource()))
    SetDropSource(dropSource = qor::Take<QORCCPDropSource>(new QORMMDropSource(editor)));
  FollowAxisSystem(editor, QORMMUIServices(GetImpl()).Container());
  QORMmuWorkshopServices services(editor);
  if (QORMmuWorkshopServices::SetWorkbenchFromFeature(part->GetCurrentFeature()) == E_FAIL) {
    QORString current;
    QORMmuWorkshopServices::GetCurrentWorkbench(current);
    services.StoreAssociatedWorkbench(current);
  }
  QORMMUICmdHeaderManager::Follow(part);
  services.StorePreviousWorkbench("");
  if (editor) AddCallback(this, editor, QORFrmEditor::UIACTIVEOBJECT_CHANGECOMPLETED, &QORMechPartActivate::OnReturn);
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    AddCallback(this, layout->GetCallbackManager(), QORFrmEditor::EDITOR_ACTIVATED,
                &QORMechPartActivate::OnEditorActivated);
  return result;
}

// The header follows the part in front, which did not cease to be active behind.
void QORMechPartActivate::OnEditorActivated(const char*, void*, QORNotification*, void*, long) {
  if (auto* header = QORMMUpdateHeader::GetUpdateHeader())
    if (editor.Get() == QORMMUIServices::Editor()) header->SetFeature(GetImpl());
}

int QORMechPartActivate::UIDeactivate() {
  activateTrace("QORMechPartActivate::UIDeactivate ", QORISpecObject_var(GetImpl()));
  ShowAnnotations(QORAppendConstraint::Hidden);
  int result = QORExtIUIActivate::UIDeactivate();
  Redraw(GetImpl());
  // The editor that closes may stand behind another one, whose part the header follows.
  auto* header = QORMMUpdateHeader::GetUpdateHeader();
  if (header && header->GetFeature() == GetImpl()) header->SetFeature(nullptr);
  if (editor) RemoveSubscriberCallbacks(qor::Unknown(this), editor);
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    RemoveSubscriberCallbacks(qor::Unknown(this), layout->GetCallbackManager());
  editor = nullptr;
  return result;
}

// ---- the user comes back from a sketch

// Nobody needs a sketch without geometry that lies in a body of its own accord.
static bool IsLeftOver(const QORISketch_var& sketch) {
  if (!QORIBasicTool_var(QORISpecObject_var(sketch)->GetFather()) || sketch->IsEmpty() != 1) return false;
  std::unique_ptr<QORListValQORBaseUnknown_var> users(
      QORMmSpecRelations(QORISpecObject_var(sketch)).GetPointingElements(QORIShapeFeatureBody::ClassId(), 3));
  return !users || !users->Size();
}

// Only the update reads that mark, which is gone afterwards: nothing that a user could take back.
static void Mark(const QORIBloc_var& bloc, QORBlocFix state) {
  features::Journal::Pause pause;
  bloc->SetFixed(state);
}

// Sketches without a stored state are free as well.
static void Unmark(const QORIBloc_var& bloc) {
  features::Journal::Pause pause;
  QORISpecObject_var(bloc)->GetAttribute("fixed")->ClearValue();
}

// A sketch that is free stays where it is during the automatic update. Undo takes that back with what was done in the
// sketch, or the shapes would no longer be those of their sketch.
void LeaveSketch(const QORISketch_var& sketch) {
  QORISpecObject_var part = QORMMUIServices(sketch->GetImpl()).Part();
  if (IsLeftOver(sketch)) {
    QORMMUIServices::EmptySO();
    qor::DeleteFeature(sketch);
    if (IsUpdateAutomatic()) UpdateFeature(part);
  } else {
    QORIBloc_var bloc = IsUpdateAutomatic() ? sketch->GetBloc() : nullptr;
    if (bloc && bloc->IsFixed() == Unfixed) Mark(bloc, ForNextUpdate);
    UpdateFeature(IsUpdateAutomatic() ? part : QORISpecObject_var(sketch));
    if (bloc && bloc->IsFixed() == ForNextUpdate) Unmark(bloc);
  }
  qor::CurrentCommands().GetHistory().CloseVisit(sketch, [sketch] { LeaveSketch(sketch); });
  QORMMUICmdHeaderManager::Follow(part);
}

void QORMechPartActivate::OnReturn(const char*, void*, QORNotification*, void*, long) {
  activateTrace("QORMechPartActivate: the object worked in has changed");
  QORInPlaceSite_var face = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
  auto* site = dynamic_cast<QORMechPartSite*>(face.Get());
  QORISketch_var sketch = site ? site->GetSketch() : nullptr;
  if (!sketch) return;
  LeaveSketch(sketch);
  site->ResetSketch();
}
