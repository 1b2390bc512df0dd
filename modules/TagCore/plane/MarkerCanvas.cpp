#include "TagCore/plane/MarkerCanvas.h"

#include "TagCore/model/catalog.h"
#include "commands/frame/QORFrmLayout.h"
#include "scene/QOR2DCustomRep.h"
#include "scene/QOR2DIndication.h"
#include "scene/QOR3DViewpoint.h"

QORMarkerController* markers::FindControllerInFront() {
  QORMarkerController* controller = QORMarkerController::GetCurrentController();
  QORBaseUnknown_var camera = controller ? controller->GetCurrentCamera() : nullptr;
  return camera && GetEditedDocument() == QORDocument::Of(camera) ? controller : nullptr;
}

std::unique_ptr<MarkerCanvas> MarkerCanvas::Make(QORCommand* command) {
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  if (!markers::FindControllerInFront() || !viewer) return nullptr;
  return std::make_unique<MarkerCanvas>(command, viewer);
}

MarkerCanvas::MarkerCanvas(QORCommand* command, QORViewer* shown)
    : controller(QORMarkerController::GetCurrentController()),
      viewer(shown),
      wasFlat(shown->GetMainViewpoint() == shown->GetMain2DViewpoint()) {
  if (wasFlat) shown->SetMainViewpoint(shown->GetMain3DViewpoint());
  shown->AddViewpoint(plane, QORViewer::Foreground);
  indicator = std::make_unique<QOR2DIndicator>(command, "ViewpointMarker", plane, 1, 1);
  former = shown->SetIndicator(indicator.get(), QORViewer::Foreground);
  EndWhenLeft(command);
}

void MarkerCanvas::EndWhenLeft(QORCommand* command) {
  auto check = [this, command](const char*, void*, QORNotification*, void*, long) {
    if (!controller->GetCurrentCamera() || QORViewer::GetCurrentViewer() != viewer)
      command->RequestDelayedDestruction();
  };
  qor::Subscribe(watch, controller, QORMarkerController::MARKER_CHANGED(), check, nullptr);
  qor::Subscribe(watch, QORFrmLayout::GetCurrentLayout(), QORFrmWindow::VIEWER_ACTIVATED, check, nullptr);
}

void MarkerCanvas::KeepCamera() {
  camera = controller->GetCurrentCamera();
  watch = nullptr;
}

void MarkerCanvas::Add(QOR2DMarkerType type, const std::vector<QORMathPoint2Df>& points, const QORUnicodeString& text) {
  if (!camera) KeepCamera();
  QORRawColldouble positions;
  for (auto& point : points) {
    positions.Append(point.x);
    positions.Append(point.y);
  }
  controller->AddMarkerTo(camera, type, positions, int(points.size()), text);
}

MarkerCanvas::~MarkerCanvas() {
  if (!viewer) return;
  Show(nullptr);
  viewer->SetIndicator(former, QORViewer::Foreground);
  viewer->RemoveViewpoint(plane);
  if (wasFlat) viewer->SetMainViewpoint(viewer->GetMain2DViewpoint());
}

void MarkerCanvas::Show(QORGraphicPrimitive* given) {
  qor::Var<QORGraphicPrimitive> figure = qor::Take(given);
  if (!viewer) return;  // its window was closed
  if (!figure) return viewer->DrawFurtive(nullptr);
  QORGraphicAttributeSet look;
  look.SetThickness(2);
  look.SetColor(247);
  auto* drawn = new QOR2DCustomRep;
  drawn->SetBoundingElement(QOR2DBoundingBox::Infinite());
  drawn->AddGP(figure, look);
  QORRepPath_var path = qor::Take(new QORRepPath(plane));
  path->SetFurtive(1);
  path->AddRep(qor::Take<QORRep>(drawn));
  viewer->DrawFurtive(path);
}

QORMathPoint2Df MarkerCanvas::PlaceOf(QORCommand* indicator, QORNotification* notification) {
  QORBaseUnknown_var told = qor::Take(indicator->SendCommandSpecificObject(QOR2DIndication::ClassName(), notification));
  return static_cast<QOR2DIndication*>(told.Get())->GetPosition();
}
