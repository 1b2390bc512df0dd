#include "FinishView/library/QORMatLibraryWindow.h"

#include "FinishModel/shared/trace.h"
#include "FinishView/library/QORMatLibraryFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "knowledge/outside/QORIMaterialDocument.h"

QOR_REGISTER(QORMatLibraryWindow, Implementation, "MaterialUI")

QORMatLibraryWindow::QORMatLibraryWindow(const QORUnicodeString& name, QORFrmEditor* editor)
    : QORFrmWindow(name.ConvertToChar(), editor),
      commands{QORFrmWindowCommand("NewFamily", "Family", "INSERT", "", 1),
               QORFrmWindowCommand("NewMaterial", "Material", "INSERT", "", 0)} {
  SetBaseName(name);
  QORIMaterialDocument_var document = QORBaseUnknown_var(editor->GetDocument());
  root = document ? qor::Take(document->GetRootFeature()) : nullptr;
  if (!root) return;
  AddCallback(QORIModelEvents_var(root)->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
              &QORMatLibraryWindow::ModelModifiedCB);
  cso = editor->GetCSO();
  frame = new QORMatLibraryFrame(GetViewerFrame(), "libraryFrame", root, cso, "QORIWindowIconView", this, 0xC0000);
  frame->AttachToPSO(editor->GetPSO());
  frame->AttachToHSO(editor->GetHSO());
  GetViewerFrame()->AttachFourSides(frame);
}

QORMatLibraryWindow::~QORMatLibraryWindow() { QORMatLibraryWindow::CleanUp(); }

void QORMatLibraryWindow::CleanUp() {
  if (!root)
    return materials::Trace("(QORMatLibraryWindow::CleanUp) WARNING: Root feature is NULL for view '", GetTitle(),
                            "'\n");
  RemoveSubscriberCallbacks(QORIModelEvents_var(root)->GetDispatcher());
  cso = nullptr;
  std::exchange(frame, nullptr)->CleanUp();
  root = nullptr;
}

void QORMatLibraryWindow::ModelModifiedCB(const char*, void*, QORNotification* notification, void*, long) {
  auto* gone = dynamic_cast<QORDelete*>(notification);
  if (gone && root && root->IsEqual(gone->GetObject())) CleanUp();
}

QORFrmWindow* QORMatLibraryWindow::DuplicateWindow() { return new QORMatLibraryWindow(GetBaseName(), GetEditor()); }

void QORMatLibraryWindow::DeleteWindow() {
  QORFrmWindow::DeleteWindow();
  if (!GetEditor()->GetWindowCount()) CleanUp();
}

// A library is shown in one window, unless somebody asks for another one from elsewhere. It has no tree, and no view of
// space.
static void OfferForModels(bool offered) {
  for (const char* command : {"NewWindow", "CenterGraph", "ReframeOnHSO"})
    if (QORCommandHeader* header = QORCommandHeader::GetHeaderFromList(command))
      offered ? header->BecomeAvailable() : header->BecomeUnavailable();
}

void QORMatLibraryWindow::AddCommand() {
  for (const auto& command : commands) command.AddToMenu();
  OfferForModels(false);
  QORFrmWindow::AddCommand();
}

void QORMatLibraryWindow::RemoveCommand() {
  for (const auto& command : commands) command.RemoveFromMenu();
  OfferForModels(true);
  QORFrmWindow::RemoveCommand();
}
