#pragma once
// What a drawing command lays over the viewer: it takes the mouse everywhere, in the plane of the markers, and shows
// the figure that is being drawn. Everything is as before when it goes. The command ends when people leave the camera
// before they have chosen a place.
#include <memory>
#include <vector>

#include "TagCore/plane/QORMarkerController.h"
#include "features/QORISpecObject.h"
#include "scene/QOR2DIndicator.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/displays/QORRepPath.h"
#include "scene/viewers/QORViewer.h"

class QORGraphicPrimitive;

namespace markers {
// The one that serves the window in front. Null in a window without markers, as that of a part, while the controller of
// a product behind it is still the current one.
QORMarkerController* FindControllerInFront();
}  // namespace markers

class MarkerCanvas {
 public:
  // Null when no markers can be drawn: the view was turned, or the document cannot hold any.
  static std::unique_ptr<MarkerCanvas> Make(QORCommand* command);
  MarkerCanvas(QORCommand* command, QORViewer* viewer);
  ~MarkerCanvas();

  QORManipulator* GetIndicator() { return indicator.get(); }

  void Show(QORGraphicPrimitive* figure);  // takes it over; null: nothing

  void KeepCamera();  // the place is chosen: the figure belongs to this view, wherever people look by now
  void Add(QOR2DMarkerType type, const std::vector<QORMathPoint2Df>& points, const QORUnicodeString& text = "");

  static QORMathPoint2Df PlaceOf(QORCommand* indicator, QORNotification* notification);  // of the mouse

 private:
  void EndWhenLeft(QORCommand* command);

  const qor::Var<QORMarkerController> controller;
  QORICamera_var camera;  // that was kept
  qor::Var<QOREventSubscriber> watch = qor::Take(new QOREventSubscriber);
  qor::Weak<QORViewer> viewer;
  qor::Var<QOR2DViewpoint> plane = qor::Take(new QOR2DViewpoint(QOR2DViewpoint::Fixed));
  std::unique_ptr<QOR2DIndicator> indicator;
  qor::Weak<QOR2DIndicator> former;  // of the viewer
  bool wasFlat;                      // the mouse moved the plane
};
