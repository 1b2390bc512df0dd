#include "TagCore/plane/QORMarkerController.h"

#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/model/QOR2DMarkerUnsel.h"
#include "TagCore/model/belonging.h"
#include "TagCore/model/events.h"
#include "TagCore/model/model_events.h"
#include "TagCore/model/toolbar.h"
#include "TagCore/traces.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "features/QORIDocEvents.h"
#include "features/QORIDocRoots.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/QORISpecObject.h"
#include "features/notices/graphic_properties.h"
#include "features/notices/notices.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORI2DGeoVisu.h"
#include "scene/QORI2dVMKGeoVisu.h"
#include "scene/QORIHideShow.h"
#include "scene/QORIVMKElemWindow.h"
#include "scene/QORIVMKViewModel.h"
#include "scripting/ExecutionLog.h"
#include "system/catalogs.h"

QOR_REGISTER(QORMarkerController, Implementation, "Marker")
QOR_MARKER_EVENT(QORMarkerController, MARKER_CHANGED)

static QORMarkerController* currentController = nullptr;

QORMarkerController* QORMarkerController::GetCurrentController() {
  markerDetails("QORMarkerController::GetCurrentController");
  return currentController;
}

QORCallbackManager* QORMarkerController::GetControllerManager() {
  markerDetails("QORMarkerController::GetControllerManager");
  return GetDefaultCallbackManager(this);
}

static const char* const cameraEvents[] = {QORFrmCameraEvents::CAMERA_SELECTED, QORFrmCameraEvents::CAMERA_ACTIVATED,
                                           QORFrmCameraEvents::CAMERA_MODIFIED, QORFrmCameraEvents::CAMERA_DELETED,
                                           QORFrmCameraEvents::CAMERA_RENAMED,  QORFrmCameraEvents::CAMERA_CREATED};

QORMarkerController::QORMarkerController(QORViewer* shown, VisuType kind) : viewer(shown) {
  markerDetails("---> QORMarkerController:: cons");
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  if (!shown || kind != Over3D || !layout) return;
  plane = qor::Take(new QOR2DViewpoint(QOR2DViewpoint::Fixed));
  shown->AddViewpoint(plane, QORViewer::Foreground);
  if (QORIHideShow_var hidden = shown) hidden->AddViewpoint(plane);
  AddCallback(layout, QORFrmWindow::VIEWER_ACTIVATED, &QORMarkerController::UpdateWindowCB);
  UpdateWindowCB(nullptr, nullptr, nullptr, nullptr, 0);
}

QORMarkerController::~QORMarkerController() { DetachController(); }

void QORMarkerController::DetachController() {
  markerDetails("QORMarkerController::DetachController");
  FollowCameras(false);
  if (QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout()) RemoveSubscriberCallbacks(layout);
  StopWatching();
  camera = nullptr;
  if (currentController == this) currentController = nullptr;
  if (plane) {
    QORVisManager::GetVisManager()->DetachFrom(plane);
    if (QORViewer* shown = viewer) {
      if (QORIHideShow_var hidden = shown) hidden->RemoveViewpoint(plane);
      shown->RemoveViewpoint(plane);
    }
  }
  plane = nullptr;
  viewer = nullptr;
}

// ---- windows

void QORMarkerController::UpdateWindowCB(const char*, void*, QORNotification*, void*, long) {
  markerDetails("QORMarkerController::UpdateWindowCB");
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  QORFrmWindow* window = layout ? layout->GetCurrentWindow() : nullptr;
  QORViewer* active = window ? window->GetViewer() : nullptr;
  if (!viewer || !active) return;
  StopWatching();
  if (active == viewer) {
    currentController = this;
    if (!document && window->GetEditor()) SetDocument(window->GetEditor()->GetDocument());
    if (!isFollowing) Publish(bool(camera));
    FollowCameras(true);
    if (camera)
      SetCurrentCamera(camera);
    else if (camera.Get())
      LoseCamera();  // taken back in another window
    // All windows share the pictures of the markers and the command that deletes them.
    Redraw();
    OfferDeletion();
  } else {
    FollowCameras(false);
  }
  markerDetails("<--- updateWindowCB");
}

void QORMarkerController::FollowCameras(bool on) {
  QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout();
  if (isFollowing == on || !layout) return;
  isFollowing = on;
  RemoveSubscriberCallbacks(layout);
  AddCallback(layout, QORFrmWindow::VIEWER_ACTIVATED, &QORMarkerController::UpdateWindowCB);
  if (!on) return;
  for (const char* event : cameraEvents) AddCallback(layout, event, &QORMarkerController::UpdateControllerCB);
}

// The toolbar leaves the workbench in which it stands, whichever the user is in by now.
static void ShowMarkerToolbar(bool shown, const QORString& inWorkshop, const QORString& inWorkbench) {
  static QORString workshop, workbench;
  SetMarkerToolbar(0, workshop, workbench);
  if (!shown) return;
  workshop = inWorkshop;
  workbench = inWorkbench;
  SetMarkerToolbar(1, workshop, workbench);
}

// A new window is in no workshop yet.
static void UpdateMarkerToolbar(bool shown) {
  QORApplicationFrame* frame = QORApplicationFrame::GetFrame();
  QORCmdWorkshop* current = frame ? frame->GetWorkshop(frame->GetCurrentWorkshopName()) : nullptr;
  if (current && current->GetCurrentWorkbench())
    ShowMarkerToolbar(shown, current->GetName(), current->GetCurrentWorkbench()->GetName());
  else if (!shown)
    ShowMarkerToolbar(false, "", "");
}

void QORMarkerController::StopWatching() {
  if (watched && viewer) RemoveSubscriberCallbacks(watched);
  watched = nullptr;
  // Several controllers hear of a new window, in any order: the toolbar follows the one whose viewer is active.
  UpdateMarkerToolbar(currentController && currentController->watched);
}

void QORMarkerController::SetCurrentCamera(QORICamera* activated) {
  markerDetails("QORMarkerController::SetCurrentCamera");
  StopWatching();
  camera = activated;
  lost = nullptr;  // there is nothing to come back to once people look through a camera again
  watched = viewer->GetMain3DViewpoint();
  AddCallback(watched, QORViewpoint::VIEWPOINT_MODIFIED, &QORMarkerController::DesactivateMarkersCB);
  UpdateMarkerToolbar(true);
}

void QORMarkerController::UpdateToolbar(const QORString& workshop, const QORString& workbench) {
  markerDetails("QORMarkerController::UpdateToolbar");
  ShowMarkerToolbar(bool(camera), workshop, workbench);
}

// ---- cameras

void QORMarkerController::UpdateControllerCB(const char* event, void* sent, QORNotification*, void*, long) {
  markerDetails("QORMarkerController::UpdateControllerCB");
  QORICamera_var meant = static_cast<QORICamera*>(sent);
  if (!meant || !document || QORDocument::Of(meant) != (QORDocument*)document) return;
  if (!isAttached) AttachToVisuManager();
  std::string_view name = event;
  // Older markers know only the name of their camera. They are found now, before it gets another one.
  if (name == QORFrmCameraEvents::CAMERA_SELECTED)
    if (QORIPersistent2DMarker_var storage = Storage()) storage->GetMarkers(meant);
  if (name == QORFrmCameraEvents::CAMERA_ACTIVATED || name == QORFrmCameraEvents::CAMERA_CREATED) {
    Set2DMarkers(meant);
    Publish(true);
  }
  if (name == QORFrmCameraEvents::CAMERA_MODIFIED) UpdateMarkers(meant);
  if (name == QORFrmCameraEvents::CAMERA_RENAMED) RenameMarkers(meant);
  if (name == QORFrmCameraEvents::CAMERA_DELETED) DeleteMarkers(meant);
}

void QORMarkerController::Publish(bool active) {
  GetControllerManager()->DispatchCallbacks(MARKER_CHANGED(), nullptr, reinterpret_cast<void*>(long(active)));
}

QORIPersistent2DMarker_var QORMarkerController::Storage() const { return document; }

static QORBaseUnknown_var FirstRoot(const QORDocument_var& document) { return qor::RootsOf(document).First(); }

void QORMarkerController::AttachToVisuManager() {
  markerDetails("QORMarkerController::AttachToVisuManager");
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORFrmWindow* window = QORFrmLayout::GetCurrentLayout()->GetCurrentWindow();
  QORIPersistent2DMarker_var storage = Storage();
  if (!editor || !storage) return;
  root = storage->GetMarkerContainer();
  isInNavigator = window && window->IsAKindOf("QORVMKWindow");
  markerDetails("QORMarkerController : ", isInNavigator ? "QORVMKWindow" : "QORFrmWindow");
  interfaces = {QORI2DGeoVisu::ClassId()};
  if (isInNavigator) {
    interfaces = {QORI2dVMKGeoVisu::ClassId(), QORI2DGeoVisu::ClassId()};
    if (QORIVMKElemWindow_var navigator = window) root = navigator->GiveRootElement();
  }
  if (!root) return;
  QORVisManager& manager = *QORVisManager::GetVisManager();
  manager.AttachISOTo(editor->GetISO(), plane);
  QORPathElement path(FirstRoot(document));
  path.AddChildElement(root);
  manager.AttachTo(&path, plane, interfaces);
  manager.AttachHSOTo(editor->GetHSO(), plane);
  manager.AttachPSOTo(editor->GetPSO(), plane);
  isAttached = true;
}

void QORMarkerController::Set2DMarkers(QORICamera* activated) {
  markerDetails("QORMarkerController::Set2DMarkers");
  SetCurrentCamera(activated);
  Redraw();
  OfferDeletion();
  QORVisManager::GetVisManager()->DrawViewpoint(plane);
}

void QORMarkerController::Redraw() {
  QORIModelEvents_var events = root;
  if (!events) return;
  QORModify change(root, QORModify::ClassId());
  events->Dispatch(change);
}

void QORMarkerController::OfferDeletion() {
  QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("QORMarkerDelete");
  if (!header) return;
  if (GetListMarkers().Size())
    header->BecomeAvailable();
  else
    header->BecomeUnavailable();
}

// Undo may bring it back, and as long as the view is still its own, people go on looking through it.
void QORMarkerController::LoseCamera() {
  lost = camera;
  camera = nullptr;
  StopWatching();
  if (viewer)
    AddCallback(viewer->GetMain3DViewpoint(), QORViewpoint::VIEWPOINT_MODIFIED, &QORMarkerController::ForgetLostCB);
}

void QORMarkerController::ForgetLostCB(const char*, void*, QORNotification*, void*, long) { lost = nullptr; }

// Any change of the view.
void QORMarkerController::DesactivateMarkersCB(const char*, void*, QORNotification*, void*, long) {
  markerDetails("QORMarkerController::DesactivateMarkersCB");
  camera = nullptr;
  Publish(false);
  auto* unselect = new QOR2DMarkerUnsel;
  QOR2DMarkerUnsel::SendActivate();
  unselect->RequestDelayedDestruction();
  Redraw();
  StopWatching();
  OfferDeletion();
}

// ---- markers

QORListValQORI2DMarker_var QORMarkerController::GetListMarkers() {
  markerDetails("QORMarkerController::GetListMarkers");
  QORIPersistent2DMarker_var storage = Storage();
  return storage && camera ? storage->GetMarkers(camera) : QORListValQORI2DMarker_var();
}

bool QORMarkerController::Shows(const QORI2DMarker_var& marker) {
  return camera && QORDocument::Of(marker) == (QORDocument*)document && markers::BelongsTo(marker, camera);
}

void QORMarkerController::AddMarker(QOR2DMarkerType type, const QORRawColldouble& positions, const int& nbPoints,
                                    const QORUnicodeString& text) {
  markerDetails("QORMarkerController::AddMarker");
  AddMarkerTo(camera, type, positions, nbPoints, text);
}

void QORMarkerController::AddMarkerTo(QORICamera_var kept, QOR2DMarkerType type, const QORRawColldouble& positions,
                                      int nbPoints, const QORUnicodeString& text) {
  QORIPersistent2DMarker_var storage = Storage();
  QORI2DMarker_var marker = storage && kept ? qor::Take(storage->CreateMarker(kept)) : nullptr;
  if (!marker) return;
  if (!text.IsEmpty()) marker->SetText(text);
  marker->SetMarkerType(type);
  marker->SetCameraName(kept->GetCameraName());
  marker->SetNbPoints(nbPoints);
  marker->SetPositions(positions);
  marker->SetCamera(kept);
  if (QORIProperty_var properties = marker)
    properties->define_property("LineicVisuAttr", QORLineicGraphicAttribut().GetValue());

  if (isInNavigator) {
    markerDetails("On ajoute dans une VMKWindow");
    marker->SetRoot(root);
    if (QORIVMKViewModel_var view = root) {
      markerDetails("Rajout dans le ViewModel");
      view->AddObject(marker);
      if (QORIModelEvents_var events = root) events->ConnectTo(marker->GetImpl());
    }
  } else {
    QORMarkerCreateModelEvent(marker->GetImpl(), nullptr);
    Redraw();
  }
  QORMarkerModifSpecEvent(QORISpecObject_var(marker)->GetFeatContainer());
  markers::Publish2D(QOR2DMarkerEvents::MARKER_2D_CREATED(), marker);
  if (currentController) currentController->OfferDeletion();
}

void QORMarkerController::RenameMarkers(QORICamera* renamed) {
  markerDetails("QORMarkerController::RenameMarkers");
  QORIPersistent2DMarker_var storage = Storage();
  if (!storage) return;
  for (auto& marker : storage->GetMarkers(renamed)) {
    qor::ExecutionLog::Silence silence(marker);  // people renamed the camera only
    marker->SetCameraName(renamed->GetCameraName());
    QORISpecObject_var(marker)->SetName(markers::NameOn(renamed));
  }
}

void QORMarkerController::UpdateMarkers(QORICamera*) { markerDetails("QORMarkerController::UpdateMarkers"); }

void QORMarkerController::DeleteMarkers(QORICamera* gone) {
  markerDetails("QORMarkerController::DeleteMarkers");
  QORIPersistent2DMarker_var storage = Storage();
  if (!storage) return;
  QORListValQORI2DMarker_var all = storage->GetMarkers(gone ? gone : GetCurrentCamera());
  if (gone && camera == QORBaseUnknown_var(gone)) LoseCamera();
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return markerDetails("QORMarkerController : c'est l'editeur");
  QORCSO* selection = editor->GetCSO();
  if (!selection) return markerDetails("QORMarkerController : c'est le CSO ");
  selection->Empty();
  markers::Publish2D(QOR2DMarkerEvents::MARKER_2D_DELETE_STARTED());
  QORPathElement above(FirstRoot(document));
  above.AddChildElement(document->GetCompoundContainer());
  above.AddChildElement(storage->GetMarkerContainer());
  for (int i = all.Size(); i >= 1; --i) {
    QORPathElement_var path = qor::Take(new QORPathElement(above));
    path->AddChildElement(all[i]);
    selection->AddElement(path);
    storage->RemoveMarker(all[i]);
  }
  Redraw();
  markers::Publish2D(QOR2DMarkerEvents::MARKER_2D_DELETE_ENDED());
  OfferDeletion();
}

void QORMarkerController::SetDocument(QORDocument* edited) {
  document = edited;
  QORIDocEvents_var events = document;
  if (!events) return;
  AddCallback(edited, events->GetBeforeUndoRedoEvent(), &QORMarkerController::BeforeTurnCB);
  AddCallback(edited, events->GetAfterUndoRedoEvent(), &QORMarkerController::AfterTurnCB);
}

// Whoever undoes a marker while he looks from elsewhere would see nothing happen, and go on with what was done before.
// Markers that change along with their camera are no news to him: he sees that in the tree.
QORUnicodeString QORMarkerController::FindUnseen(const QORNotification* turned) {
  QORUnicodeString found;
  if (currentController != this) return found;
  for (const auto& touched : qor::TouchedBy(turned)) {
    if (QORICamera_var(touched)) return "";
    if (QORI2DMarker_var marker = touched; marker && !Shows(marker)) found = marker->GetCameraName();
  }
  return found;
}

void QORMarkerController::BeforeTurnCB(const char*, void*, QORNotification* turned, void*, long) {
  unseen = FindUnseen(turned);
}

// Those that came are there only now, and those that went were there only before.
void QORMarkerController::AfterTurnCB(const char*, void*, QORNotification* turned, void*, long) {
  if (unseen.IsEmpty()) unseen = FindUnseen(turned);
  if (!unseen.IsEmpty()) qor::TellUser(QORMsgCatalog::BuildMessage("QORMarkerDrawing", "Unseen", &unseen, 1));
}

void QORMarkerController::UndoRedoCB() {
  markerDetails("QORMarkerController::UndoRedoCB");
  if (watched && !camera) {  // its creation was taken back
    LoseCamera();
    Publish(false);
  } else if (!camera && lost) {
    Set2DMarkers(lost);
    Publish(true);
  }
  Redraw();
  OfferDeletion();
}
