#pragma once
// Shows over a viewer the markers of the camera from which it looks, and draws new ones. They are there from the moment
// the camera is activated or created until the view changes; as long, the user has the toolbar to draw more.
//
// Each window with markers owns one controller. The one whose viewer is active hears of cameras and serves commands.
#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "features/documents/QORDocument.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORICamera.h"
#include "scene/displays/QORVisManager.h"
#include "scene/viewers/QORViewer.h"

class QOR3DViewpoint;

class QORMarkerController : public QOREventSubscriber {
  QOR_CLASS(QORMarkerController, QOREventSubscriber)
  static constexpr bool CreatedByName = false;

  enum VisuType { Nothing = 0, Over3D = 1 };

  QORMarkerController(QORViewer* viewer, VisuType kind);
  ~QORMarkerController() override;

  static QORMarkerController* GetCurrentController();  // of the viewer that was active last; null without one
  static const char* MARKER_CHANGED();                 // with data while there are markers to see, without when they go

  QORCallbackManager* GetControllerManager();

  QORICamera* GetCurrentCamera() const { return camera ? camera.Get() : nullptr; }  // null: markers are inactive

  QORListValQORI2DMarker_var GetListMarkers();  // of the current camera
  bool Shows(const QORI2DMarker_var& marker);   // whether it is in that list

  // The marker belongs to the current camera; without one, nothing is made.
  void AddMarker(QOR2DMarkerType type, const QORRawColldouble& positions, const int& nbPoints,
                 const QORUnicodeString& text);
  // To that camera, also after people have left it.
  void AddMarkerTo(QORICamera_var camera, QOR2DMarkerType type, const QORRawColldouble& positions, int nbPoints,
                   const QORUnicodeString& text);
  void RenameMarkers(QORICamera* camera);
  void DeleteMarkers(QORICamera* camera);  // which goes too; null: those of the current one, which stays
  void UpdateMarkers(QORICamera*);         // markers stay as they are when their camera changes
  void UpdateToolbar(const QORString& workshop, const QORString& workbench);
  void UndoRedoCB();
  void DetachController();  // the window closes

 private:
  void UpdateWindowCB(const char*, void*, QORNotification*, void*, long);
  void UpdateControllerCB(const char* event, void* camera, QORNotification*, void*, long);
  void DesactivateMarkersCB(const char*, void*, QORNotification*, void*, long);
  void BeforeTurnCB(const char*, void*, QORNotification*, void*, long);  // of undo and redo
  void AfterTurnCB(const char*, void*, QORNotification*, void*, long);

  void SetDocument(QORDocument* document);
  void AttachToVisuManager();
  void Set2DMarkers(QORICamera* activated);
  void SetCurrentCamera(QORICamera* activated);
  void LoseCamera();
  void ForgetLostCB(const char*, void*, QORNotification*, void*, long);
  void StopWatching();
  QORUnicodeString FindUnseen(const QORNotification* turned);  // the camera of markers that it leads to
  void Publish(bool active);
  void Redraw();                // what shows the markers
  void OfferDeletion();         // while there are markers
  void FollowCameras(bool on);  // hears of them, or no longer

  QORIPersistent2DMarker_var Storage() const;

  qor::Weak<QORViewer> viewer;
  QORDocument_var document;
  QORICamera_var camera, lost;  // the second was deleted while the view was its own
  QORBaseUnknown_var root;      // shows the markers: what the navigator's window shows, else their container
  bool isInNavigator = false, isFollowing = false, isAttached = false;
  qor::Var<QOR2DViewpoint> plane;     // over the viewer
  QOR3DViewpoint* watched = nullptr;  // whose changes end the markers
  QORVisManager::Interfaces interfaces;
  QORUnicodeString unseen;  // the camera whose markers are being undone
};
