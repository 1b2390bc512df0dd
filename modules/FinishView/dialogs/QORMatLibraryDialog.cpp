#include "FinishView/dialogs/QORMatLibraryDialog.h"

#include <algorithm>
#include <vector>

#include "FinishModel/services/material_services.h"
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "FinishView/library/QORMatLibraryFrame.h"
#include "FinishView/shared/picked_material.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "features/documents/QORDocument.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "panels/QORDlgCheckButton.h"
#include "system/catalogs.h"

QOR_REGISTER(QORMatLibraryDialog, Implementation, "MaterialUI")

QORMatLibraryDialog* QORMatLibraryDialog::currentDialog = nullptr;

QORMatLibraryDialog* QORMatLibraryDialog::GetDialog() {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (currentDialog && editor) currentDialog->WatchSupport(editor);  // people may ask for it again in an assembly
  if (!currentDialog)
    if (QORDocument* library = GetMaterialCatalog()) currentDialog = new QORMatLibraryDialog(library);
  return currentDialog;
}

QORMatLibraryDialog::QORMatLibraryDialog(QORDocument* library)
    : QORFrmDialog(QORApplicationFrame::GetFrame()->GetDocumentWindow(), "libraryDialog", WithOK | WithCancel),
      document(library) {
  QORLockDocument(document);
  QORUnicodeString title = materials::Message("NewLibrary", "Library");
  if (document->IsReadOnly()) title += " " + QORMsgCatalog::BuildMessage("QORFMAppFrameMsg", "WinReadOnly");
  SetTitle(title);
  GetCancelButton()->SetTitle(QORMsgCatalog::BuildMessage("Properties_msg", "QORPropertyDialog.CloseButton"));
  // An empty library can be left, too.
  AddAnalyseNotificationCB(this, GetCancelNotification(), &QORMatLibraryDialog::CancelCB);
  AddAnalyseNotificationCB(this, GetWindowCloseNotification(), &QORMatLibraryDialog::CancelCB);

  QORIMaterialDocument_var shown = QORBaseUnknown_var(document);
  root = shown ? qor::Take(shown->GetRootFeature()) : nullptr;
  if (!root) return;
  AddCallback(QORIModelEvents_var(root)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
              &QORMatLibraryDialog::ModelModifiedCB);
  frame = new QORMatLibraryFrame(this, "libraryFrame", root, cso, "QORIDialogIconView", nullptr, 0xC0000);
  frame->AttachToPSO(pso);
  frame->AttachToHSO(hso);
  link = new QORDlgCheckButton(this, "linkMaterialCheck");
  frame->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  link->SetCell({1, 0, 1, 1, QORDlgCell::Left});
  SetRowResizable(0);
  SetColumnResizable(0);

  AddCallback(cso, QORCSOChangeNotification::ClassName(), &QORMatLibraryDialog::MaterialCSOModifiedCB);
  if (auto* layout = QORFrmLayout::GetCurrentLayout()) {
    auto* events = layout->GetCallbackManager();
    AddCallback(events, QORFrmEditor::EDITOR_ACTIVATED, &QORMatLibraryDialog::EditorActivatedCB);
    AddCallback(events, QORFrmEditor::EDITOR_DEACTIVATED, &QORMatLibraryDialog::EditorDeactivatedCB);
    AddCallback(events, QORFrmEditor::EDITOR_CLOSE_ENDED, &QORMatLibraryDialog::EditorClosedCB);
  }
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORMatLibraryDialog::OKCB);
  AddAnalyseNotificationCB(this, GetApplyNotification(), &QORMatLibraryDialog::ApplyCB);
  OfferApply();
  if (auto* editor = QORFrmEditor::GetCurrentEditor()) WatchSupport(editor);
}

QORMatLibraryDialog::~QORMatLibraryDialog() { QORMatLibraryDialog::CleanUp(); }

// The library may have waited for this dialog to close, so it is let go last.
void QORMatLibraryDialog::CleanUp() {
  if (currentDialog == this) currentDialog = nullptr;
  if (root)
    Detach();
  else
    materials::Trace("(QORMatLibraryDialog::CleanUp) WARNING: Root feature is NULL for view '", GetTitle(), "'\n");
  if (document) QORUnLockDocument(std::exchange(document, nullptr));
}

void QORMatLibraryDialog::Detach() {
  RemoveSubscriberCallbacks(QORIModelEvents_var(root)->GetDispatcher());
  RemoveSubscriberCallbacks(cso);
  cso->Empty();
  pso->Empty();
  if (auto* editor = QORFrmEditor::GetCurrentEditor()) RemoveSubscriberCallbacks(editor->GetCSO());
  if (auto* layout = QORFrmLayout::GetCurrentLayout()) RemoveSubscriberCallbacks(layout->GetCallbackManager());
  if (frame) std::exchange(frame, nullptr)->CleanUp();
  root = nullptr;
}

// ---- what is picked and selected

void QORMatLibraryDialog::OfferApply() {
  int offered = supportSelected && materialSelected ? Sensitive : Insensitive;
  GetOKButton()->SetSensitivity(offered);
  GetApplyButton()->SetSensitivity(offered);
}

void QORMatLibraryDialog::FollowSelection() {
  applied = nullptr;
  OfferApply();
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (materialSelected && !supportSelected && editor && editor->GetCSO()->GetSize())
    qor::TellUser(QORMsgCatalog::BuildMessage("QORMatMaterial", "OnlyParts"));
}

void QORMatLibraryDialog::MaterialCSOModifiedCB(const char*, void*, QORNotification*, void*, long) {
  materialSelected = cso->GetSize() && materials::Selected<QORIMaterialFeature>(cso);
  FollowSelection();
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (materialSelected && editor && !editor->GetCSO()->GetSize())
    qor::TellUser(QORMsgCatalog::BuildMessage("QORMatMaterial", "SelectPart"));
}

// Those selected that can carry a material.
static std::vector<QORIMaterialSupport_var> ListSupports() {
  std::vector<QORIMaterialSupport_var> supports;
  auto* editor = QORFrmEditor::GetCurrentEditor();
  for (int i = 1; editor && i <= editor->GetCSO()->GetSize(); ++i)
    if (QORIMaterialSupport_var support = materials::Selected<QORIMaterialSupport>(editor->GetCSO(), i))
      if (!std::ranges::count(supports, support)) supports.push_back(support);
  return supports;
}

// People may have clicked on one of its faces, or selected a shape.
static bool IsSelected(const QORIMaterialSupport_var& support) {
  auto* selection = QORFrmEditor::GetCurrentEditor()->GetCSO();
  for (int i = 1; i <= selection->GetSize(); ++i)
    if (auto* path = dynamic_cast<QORPathElement*>((*selection)[i]->GetImpl()))
      if (support->IsEqual(path->GetLeafElement())) return true;
  return false;
}

void QORMatLibraryDialog::SupportCSOModifiedCB(const char*, void*, QORNotification*, void*, long) {
  supportSelected = !ListSupports().empty();
  FollowSelection();
}

void QORMatLibraryDialog::WatchSupport(QORFrmEditor* editor) {
  RemoveSubscriberCallbacks(editor->GetCSO());
  AddCallback(editor->GetCSO(), QORCSOChangeNotification::ClassName(), &QORMatLibraryDialog::SupportCSOModifiedCB);
  SupportCSOModifiedCB(nullptr, nullptr, nullptr, nullptr, 0);
}

// ---- buttons

// What shows the old material in the part goes first.
static void DropShownMaterials() {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  for (int i = editor ? editor->GetISO()->GetSize() : 0; i > 0; --i)
    if (QORIPositionedMaterial_var shown = editor->GetISO()->Search(i, QORIPositionedMaterial::ClassName()))
      editor->GetISO()->RemoveElement((*editor->GetISO())[i]);
}

void QORMatLibraryDialog::Apply() {
  auto fail = [](const std::string& why) {
    materials::Trace("(QORMatLibraryDialog::Apply) ERROR: ", why.c_str(), "\n");
  };
  if (!cso->GetSize()) return fail("no material is selected");
  DropShownMaterials();
  QORIMaterialFeature_var material = materials::Selected<QORIMaterialFeature>(cso);
  if (!material) return fail("no material found in CSO");
  auto supports = ListSupports();
  if (supports.empty()) return fail("no support found in CSO");
  if (int result = ApplyMaterial(material, supports[0], link->IsOn() != 0))
    return fail("Apply failed (rc=" + std::to_string(result) + ")");
  applied = qor::Take(supports[0]->GetMaterial());
  appliedAsLink = link->IsOn();
  SendNotification(GetFather(), new QORExitSelectNotif);
  QORUnicodeString name = qor::AliasOf(supports[0]);
  if (supports.size() > 1)
    qor::TellUser(QORMsgCatalog::BuildMessage("QORMatMaterial", "OnlyTheFirst", &name, 1));
  else if (!IsSelected(supports[0]))
    materials::TellWholePart(supports[0]);
}

void QORMatLibraryDialog::Leave() {
  CleanUp();
  SetVisibility(Hidden);
  RequestDelayedDestruction();
}

// Nothing was chosen or changed since, and nobody took it back.
bool QORMatLibraryDialog::IsApplied() const {
  return applied && appliedAsLink == link->IsOn() && applied == qor::Take(ListSupports()[0]->GetMaterial());
}

void QORMatLibraryDialog::OKCB(QORCommand*, QORNotification*, void*) {
  if (!IsApplied()) Apply();
  Leave();
}

void QORMatLibraryDialog::ApplyCB(QORCommand*, QORNotification*, void*) { Apply(); }

void QORMatLibraryDialog::CancelCB(QORCommand*, QORNotification*, void*) { Leave(); }

// ---- editors come and go: the dialog is there while a part is edited

static QORFrmEditor* AsEditor(void* published) {
  return published ? dynamic_cast<QORFrmEditor*>(static_cast<QORBaseUnknown*>(published)->GetImpl()) : nullptr;
}

static bool EditsPart(QORFrmEditor* editor) {
  return editor->GetDocument() && editor->GetDocument()->IsAKindOf("QORPart");
}

void QORMatLibraryDialog::EditorActivatedCB(const char*, void* published, QORNotification*, void*, long) {
  QORFrmEditor* editor = AsEditor(published);
  if (!editor) return;
  bool isPart = EditsPart(editor);
  supportSelected = false;
  OfferApply();
  if (isPart) WatchSupport(editor);
  SetVisibility(isPart ? Shown : Hidden);
}

void QORMatLibraryDialog::EditorDeactivatedCB(const char*, void* published, QORNotification*, void*, long) {
  QORFrmEditor* editor = AsEditor(published);
  if (!editor) return;
  RemoveSubscriberCallbacks(editor->GetCSO());
  supportSelected = false;
  applied = nullptr;
  OfferApply();
  SetVisibility(Hidden);
}

void QORMatLibraryDialog::EditorClosedCB(const char*, void*, QORNotification*, void*, long) {
  auto* layout = QORFrmLayout::GetCurrentLayout();
  if (layout && layout->GetWindows().empty()) Leave();
}

void QORMatLibraryDialog::ModelModifiedCB(const char*, void*, QORNotification* notification, void*, long) {
  applied = nullptr;
  auto* gone = dynamic_cast<QORDelete*>(notification);
  if (gone && root && root->IsEqual(gone->GetObject())) CleanUp();
}
