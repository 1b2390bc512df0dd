#include "TagCore/model/events.h"

#include "TagCore/plane/QORMarkerController.h"
#include "commands/frame/QORFrmLayout.h"

QOR_REGISTER(QOR2DMarkerEvents, Implementation, "Marker")
QOR_MARKER_EVENT(QOR2DMarkerEvents, MARKER_2D_CREATED)
QOR_MARKER_EVENT(QOR2DMarkerEvents, MARKER_2D_MODIFIED)
QOR_MARKER_EVENT(QOR2DMarkerEvents, MARKER_2D_DELETE_STARTED)
QOR_MARKER_EVENT(QOR2DMarkerEvents, MARKER_2D_DELETE_ENDED)
QOR_MARKER_EVENT(QOR2DMarkerEvents, MARKER_2D_DELETED)

QOR_REGISTER(QOR3DMarkerEvents, Implementation, "Marker")
QOR_MARKER_EVENT(QOR3DMarkerEvents, MARKER_3D_MODIFIED)
QOR_MARKER_EVENT(QOR3DMarkerEvents, MARKER_3D_DELETED)

void markers::Publish2D(const char* event, QORI2DMarker* marker) {
  if (QORMarkerController* controller = QORMarkerController::GetCurrentController())
    controller->GetControllerManager()->DispatchCallbacks(event, nullptr, marker);
}

void markers::Publish3D(const char* event, QORI3DMarker* marker) {
  if (QORFrmLayout* layout = QORFrmLayout::GetCurrentLayout())
    layout->GetCallbackManager()->DispatchCallbacks(event, nullptr, marker);
}
