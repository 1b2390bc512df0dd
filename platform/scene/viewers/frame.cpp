// What the application frame needs of displays, entered when this library is loaded.
#include "commands/agents/selection_request.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "panels/QORDialog.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DCompass.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/QORNavigation3DViewer.h"
#include "scene/displays/QORVisManager.h"
#include "scene/manipulators/compass.h"
#include "system/at_load.h"
#include "system/catalogs.h"

namespace {
// The window has its viewer before objects are shown: their displays ask for it.
QORViewer* MakeViewer(QORFrmWindow* window) {
  QORDialog* frame = window->GetViewerFrame();
  auto* viewer = new QORNavigation3DViewer(frame, "viewer");
  if (frame) frame->AttachFourSides(viewer);
  if (!frame) viewer->SetFather(window);
  window->SetViewer(viewer);

  QOR3DViewpoint* space = viewer->GetMain3DViewpoint();
  space->SetSightDirection({-0.577f, -0.577f, -0.577f});
  space->SetUpDirection({0, 0, 1});
  auto* manager = QORVisManager::GetVisManager();
  QORFrmEditor* editor = window->GetEditor();
  if (editor) {
    manager->AttachHSOTo(editor->GetHSO(), space);
    manager->AttachPSOTo(editor->GetPSO(), space);
    manager->AttachISOTo(editor->GetISO(), space);
    viewer->OfferHandles(editor->GetCSO());
    if (auto* compass = dynamic_cast<QORCompass*>(editor->GetCompass())) viewer->AddRep(compass->GetRep());
  }
  if (auto* shows = dynamic_cast<QORFrmGraphAnd3DWindow*>(window)) {
    QORPathElement_var path = qor::Take(new QORPathElement(shows->GetShownObject()));
    manager->AttachTo(path, space, {QORI3DGeoVisu::ClassId()});
  }
  QORIPersistentCamera_var cameras(editor ? editor->GetDocument() : nullptr);
  QORICamera_var camera = cameras ? cameras->GetCamera() : nullptr;
  if (camera) camera->ApplyTo(viewer);
  if (!camera || editor->GetWindowCount() > 1) viewer->Reframe();  // a further window shows what there is by now
  viewer->FollowContent();
  return viewer;
}

QOR_AT_LOAD {
  QORFrmWindow::GetMakers().viewer = MakeViewer;
  QORInteractiveApplication::EnterPainter(QORViewer::DrawAll);
};
}  // namespace

// Brings what is highlighted into view, or all when nothing is.
class QORReframeOnHSOCommand : public QORCommand {
 public:
  QORReframeOnHSOCommand() : QORCommand(nullptr, "QORReframeOnHSOCommand") {
    RequestDelayedDestruction();
    if (QORViewer* viewer = QORViewer::GetCurrentViewer()) viewer->ReframeOnOverlays();
  }
};
QOR_COMMAND(QORReframeOnHSOCommand)

// Puts the compass on the first selected object that can be moved. What cannot go with that is no longer selected.
class QOREditTranslationCommand : public QORCommand {
 public:
  QOREditTranslationCommand() : QORCommand(nullptr, "QOREditTranslationCommand") {
    RequestDelayedDestruction();
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    auto* compass = editor ? dynamic_cast<QORCompass*>(editor->GetCompass()) : nullptr;
    auto text = [](const char* key) { return QORMsgCatalog::BuildMessage("QOREditTranslateHeader", key); };
    bool isOn = false;
    QORCCP_Actor selected(QORCCP_Actor::StandardClipboard, editor);
    if (compass && selected.Initialization()) selected.ReadCSO(1);  // the rest moves with what it lies in
    for (const QORPathElement_var path : selected.GetObjects()) {
      bool goes = path && (isOn ? compass->TakeAlong(path) : compass->PutOn(path));
      if (isOn && !goes) editor->GetCSO()->RemoveElement(path);
      isOn |= goes;
    }
    if (isOn || selected.GetObjects().Size()) qor::TellUser(text(isOn ? "Dragging" : "WhatMoves"));
    if (!isOn) qor::RequestSelection("EditTranslation", text("NothingToMove"));
  }
};
QOR_COMMAND(QOREditTranslationCommand)
