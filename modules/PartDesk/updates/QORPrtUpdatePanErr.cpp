#include "PartDesk/updates/QORPrtUpdatePanErr.h"

#include <algorithm>

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCommandSelector.h"
#include "PartDesk/updates/QORUpdateUI.h"
#include "PartDesk/updates/part_among.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/selection/QORCSO.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORIAlias.h"
#include "features/QORIDocEvents.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/QORISketchElement.h"
#include "panels/QORDlgContextualMenu.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgPushItem.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

static QORUnicodeString TextOfPanel(const char* key) { return QORMsgCatalog::BuildMessage("QORPrtUpdatePanErr", key); }

QORPrtUpdatePanErr::QORPrtUpdatePanErr(const QORISpecObject_var& feature, const QORListValQORISpecObject_var& failed,
                                       QORUpdateUI* updateUI)
    : QORFrmDialog(qor::MainWindow(), "QORPrtUpdatePanErr", 0x1001800),
      failedIn(qor::Unknown(QORMMUIServices::Editor())),
      feature(feature),
      path(QORMMUIServices::UIActivePath()),
      updateUI(updateUI) {
  filter.AddExcludedObject(QORMMUIServices::UIActiveObject());
  filter.AddRejectedInterface(QORIBasicTool::ClassId());
  for (const GUID* wanted : {&QORIEdit::ClassId(), &QORIMechanicalProperties::ClassId(), &QORIIsolate::ClassId(),
                             &QORISketchElement::ClassId()})
    filter.AddWantedInterface(*wanted);
  Purge(failed);
  SetTitles(feature);
  Build();
  SetVisibility(Shown);
  InitList();
  QORDocument* document = QORDocument::Of(feature);
  if (QORIDocEvents_var events = QORBaseUnknown_var(document))
    AddCallback(GetDefaultCallbackManager(document), events->GetAfterUndoRedoEvent(), &QORPrtUpdatePanErr::OnUndo);
  if (auto* layout = QORFrmLayout::GetCurrentLayout())
    AddCallback(layout->GetCallbackManager(), QORFrmEditor::EDITOR_CLOSE_ENDED, &QORPrtUpdatePanErr::OnClosed);
}

bool QORPrtUpdatePanErr::HasErrors() const {
  return std::ranges::any_of(shown,
                             [](const QORIUpdateError_var& errors) { return errors && errors->GetUpdateError(); });
}

// Nothing is left to mend when the change that failed is taken back. One that comes again at once, as when a file is
// written without it, still has to be mended.
void QORPrtUpdatePanErr::OnUndo(const char*, void*, QORNotification*, void*, long) {
  if (!features::Journal::Get().IsPassing() && !HasErrors()) End(nullptr, nullptr, nullptr);
}

void QORPrtUpdatePanErr::OnClosed(const char*, void* closed, QORNotification*, void*, long) {
  if (closed == failedIn) End(nullptr, nullptr, nullptr);
}

QORPrtUpdatePanErr::~QORPrtUpdatePanErr() {
  for (QORCommand* widget : {static_cast<QORCommand*>(this), static_cast<QORCommand*>(list)})
    if (widget) RemoveAnalyseNotificationCB(widget);
}

const char* QORPrtUpdatePanErr::GetResourceFilename(int level) {
  return level ? QORFrmDialog::GetResourceFilename(level - 1) : "QORPrtUpdatePanErr";
}

void QORPrtUpdatePanErr::SetTitles(const QORISpecObject_var& feature) {
  if (feature) SetTitle(TextOfPanel("PanErrTitle") + qor::AliasOf(feature));
  GetCancelButton()->SetTitle(TextOfPanel("PanCancelTitle"));
}

void QORPrtUpdatePanErr::Build() {
  auto* lines = new QORDlgFrame(this, "frame01", 0x80000);
  list = new QORDlgMultiList(lines, "UpdateList", 0x40000);
  list->SetVisibleTextHeight(5);
  list->SetColumnTitle(0, TextOfPanel("Col1Title"));
  list->SetColumnTitle(1, TextOfPanel("Col2Title"));
  list->SetColumnTextWidth(0, 8);
  list->SetColumnTextWidth(1, 44);  // a diagnostic can be read without moving anything
  lines->AttachFourSides(list);

  auto* buttons = new QORDlgFrame(this, "frame02", 0x80000);
  lines->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  buttons->SetCell({0, 1, 1, 1, QORDlgCell::Left | QORDlgCell::Right | QORDlgCell::Top});
  SetRowResizable(0);
  SetColumnResizable(0);

  using Reaction = void (QORPrtUpdatePanErr::*)(QORCommand*, QORNotification*, void*);
  int row = 0;
  auto add = [&](const char* name, Reaction reaction) {
    auto* button = new QORDlgPushButton(buttons, name);
    button->SetSensitivity(Insensitive);
    button->SetCell({row++, 0, 1, 1, QORDlgCell::Across});
    AddAnalyseNotificationCB(button, button->GetActivateNotification(), reaction);
    return button;
  };
  edit = add("_push_edit", &QORPrtUpdatePanErr::SelEdit);
  deactivate = add("_push_inactive", &QORPrtUpdatePanErr::SelInactive);
  if (QORMmuLevelManager::JWR4()) isolate = add("_push_isolate", &QORPrtUpdatePanErr::SelIsolate);
  remove = add("_push_delete", &QORPrtUpdatePanErr::SelDelete);

  for (QORNotification* closing : {GetCancelNotification(), GetWindowCloseNotification()})
    AddAnalyseNotificationCB(this, closing, &QORPrtUpdatePanErr::End);
  for (QORNotification* chosen : {list->GetSelectNotification(), list->GetActivateNotification()})
    AddAnalyseNotificationCB(list, chosen, &QORPrtUpdatePanErr::SelList);
  if (!QORMmuLevelManager::JWR4()) return;
  auto* menu = new QORDlgContextualMenu(list, "ContextualMenu_", 0x20000);
  AddAnalyseNotificationCB(menu, menu->GetVisibilityNotification(), &QORPrtUpdatePanErr::OpenMenu);
}

void QORPrtUpdatePanErr::OpenMenu(QORCommand* menu, QORNotification*, void*) {
  if (!list->GetSelectCount()) return;
  for (const char* name : {"CenterGraph", "ReframeOnHSO"}) {
    QORCommandHeader* header = QORCommandHeader::GetHeaderFromList(name);
    if (!header) continue;
    auto* item = new QORDlgPushItem(static_cast<QORDialog*>(menu), name);
    item->SetTitle(header->GetTitle());
    AddAnalyseNotificationCB(item, item->GetActivateNotification(), &QORPrtUpdatePanErr::StartHeader, header);
  }
}

void QORPrtUpdatePanErr::StartHeader(QORCommand*, QORNotification*, void* header) {
  static_cast<QORCommandHeader*>(header)->StartCommand();
}

void QORPrtUpdatePanErr::End(QORCommand*, QORNotification*, void*) { QORPrtUpdateCommandSelector::EndFor(feature); }

// When all are refused, the last one still says what happened.
void QORPrtUpdatePanErr::Purge(const QORListValQORISpecObject_var& features) {
  updateTrace("QORPrtUpdatePanErr::Purge");
  for (auto& feature : features) shown.Append(feature);
  filter.FilterList(shown);
  if (!shown.Size() && features.Size()) shown.Append(features[features.Size()]);
}

void QORPrtUpdatePanErr::InitList() {
  updateTrace("QORPrtUpdatePanErr::InitList");
  QORListValQORUnicodeString labels;
  if (updateUI) {
    QORListValQORBaseUnknown_var inOrder;
    updateUI->FlattenErrors(inOrder, labels, &filter);
    if (inOrder.Size())
      shown = inOrder;
    else
      labels.RemoveAll();
  }
  bool isTree = labels.Size() != 0;
  QORListValQORBaseUnknown_var named = shown;
  if (qor::PartOf(feature)) named.Append(feature);  // the title names it
  for (int i = 1; i <= shown.Size(); ++i) {
    list->SetColumnItem(0, (isTree ? labels[i] : qor::AliasOf(shown[i])) + PartAmong(named, shown[i]));
    QORIUpdateError_var errors = shown[i];
    QORMfErrUpdate* error = errors ? errors->GetUpdateError() : nullptr;
    QORUnicodeString without = isTree ? "Error" : "The error has disappeared !";
    list->SetColumnItem(1, error ? error->GetDiagnostic() : without);
  }
  if (shown.Size()) list->SetSelect(0, 1);  // and so tells SelList
}

// --- What can be done with the selected lines ---

void QORPrtUpdatePanErr::ForgetMarked() {
  for (QORIUpdateError_var errors : marked)
    if (errors) errors->UnreferenceErrorRep();
}

void QORPrtUpdatePanErr::HighlightMarked() {
  QORMMUIServices::EmptySO();
  highlighter.Highlight(marked, &path);
}

static QORCommandHeader* FindIsolateHeader() {
  QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("MMUIIsolate");
  return header ? header : QORCommandHeader::GetHeaderFromList("2DIsolate");
}

static bool CanStart(QORCommandHeader* header) { return header && header->IsAvailable(); }

QORPrtUpdatePanErr::Actions QORPrtUpdatePanErr::FindActions(const std::vector<int>& lines) {
  constexpr Actions none{false, false, false, false};
  Actions can;
  if (lines.empty()) return none;
  for (int line : lines) {
    QORBaseUnknown_var feature = shown[line + 1];
    if (!feature) {
      if (lines.size() == 1) return none;
      continue;
    }
    marked.Append(feature->GetImpl());
    if (QORIUpdateError_var errors = feature) errors->BuildErrorRep();
    can.remove &= !QORIMfBRep_var(feature);
    can.deactivate &= !!QORIMechanicalProperties_var(feature);
    can.edit &= !!QORIEdit_var(feature);
  }
  if (lines.size() > 1) can.edit = false;
  return lines.size() == 1 && marked[1] == QORMMUIServices::UIActiveObject() ? none : can;
}

void QORPrtUpdatePanErr::SelList(QORCommand*, QORNotification*, void*) {
  updateTrace("QORPrtUpdatePanErr::SelList");
  ForgetMarked();
  marked.RemoveAll();
  Actions can = FindActions(list->GetSelectedLines());
  HighlightMarked();
  // Whether a header is available depends on what is selected now.
  can.remove &= CanStart(QORCommandHeader::GetHeaderFromList("Delete"));
  can.deactivate &= QORCommandHeader::GetHeaderFromList("PrtInactive") != nullptr;
  can.isolate &= CanStart(FindIsolateHeader());
  auto offer = [](QORDlgPushButton* button, bool on) {
    if (button) button->SetSensitivity(on ? Sensitive : Insensitive);
  };
  offer(edit, can.edit);
  offer(deactivate, can.deactivate);
  offer(isolate, can.isolate);
  offer(remove, can.remove);
}

// --- Actions ---

// What a fillet lacks has a line of its own below it, and another edge is chosen there. 0 for other failures.
int QORPrtUpdatePanErr::FindLostEdge() const {
  const QORISpecObject_var failed = marked.Size() == 1 ? marked[1] : nullptr;
  const QORIUpdateError_var errors = failed && failed->IsSubTypeOf("MechanicalContextualFeature") ? failed : NULL_var;
  QORMfErrUpdate* error = errors ? errors->GetUpdateError() : nullptr;
  for (const QORISpecObject_var& sick : error ? error->GetSickFeatures() : QORListValQORISpecObject_var())
    if (QORIMfBRep_var(sick) && QORIEdit_var(sick) && shown.Locate(sick)) return shown.Locate(sick);
  return 0;
}

// An element of a sketch is edited with its sketch. The editor works in what is UI-active again when that is done.
void QORPrtUpdatePanErr::SelEdit(QORCommand*, QORNotification*, void*) {
  updateTrace("QORPrtUpdatePanErr::SelEdit");
  if (int line = FindLostEdge()) list->SetSelect(line - 1, 1);
  HighlightMarked();
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor || editor->GetCSO()->GetSize() != 1) return;
  auto* selected = dynamic_cast<QORPathElement*>((*editor->GetCSO())[1]->GetImpl());
  if (!selected) return;
  QORMMUIPathAnalyse edited(selected);
  QORIEdit_var edition = edited.Search(QORIEdit::ClassId());
  QORPathElement_var place = qor::Take(new QORPathElement(selected));
  if (QORISketchElement_var(edited.Search(QORISketchElement::ClassId())))
    if (QORISketch_var sketch = edited.Search(QORISketch::ClassId())) {
      edition = sketch;
      place = qor::Take(selected->GetSubPath(QORISketch::ClassName()));
    }
  if (edition && editor->SetActivePath(place) == S_OK) {
    QORCommand* command = edition->Activate(place);
    if (auto* extension = dynamic_cast<QORExtIEdit*>(edition.Get()); command && extension)
      extension->DeactivateOnEnd(command);
    else if (command)
      editor->SetActivePath(qor::Take(path.GetSubPath(QORIUIActivate::ClassName())));
  }
  SelList(nullptr, nullptr, nullptr);
}

// The state of failure ends, and with it this panel; the command finds the features selected.
void QORPrtUpdatePanErr::StartOnMarked(const char* header) {
  QORListValQORBaseUnknown_var features = marked;
  End(nullptr, nullptr, nullptr);
  highlighter.Highlight(features, &path);
  if (QORCommandHeader* found = QORCommandHeader::GetHeaderFromList(header)) found->StartCommand();
}

void QORPrtUpdatePanErr::SelDelete(QORCommand*, QORNotification*, void*) {
  updateTrace("QORPrtUpdatePanErr::SelDelete");
  ForgetMarked();
  StartOnMarked("Delete");
}

void QORPrtUpdatePanErr::SelInactive(QORCommand*, QORNotification*, void*) {
  updateTrace("QORPrtUpdatePanErr::SelInactive");
  StartOnMarked("PrtInactive");
}

void QORPrtUpdatePanErr::SelIsolate(QORCommand*, QORNotification*, void*) {
  updateTrace("QORPrtUpdatePanErr::SelIsolate");
  StartOnMarked(QORCommandHeader::GetHeaderFromList("MMUIIsolate") ? "MMUIIsolate" : "2DIsolate");
}

void QORPrtUpdatePanErr::PreventDelete() {
  updateTrace("QORPrtUpdatePanErr::PreventDelete");
  QORMMUIServices::EmptySO();
  ForgetMarked();
  SetVisibility(Hidden);
}
