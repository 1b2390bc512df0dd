#pragma once
// What others may hear of markers. Of those over views the controller of the active viewer tells, of texts in space the
// current layout; the marker comes as data.
#include "system/events.h"

class QORI2DMarker;
class QORI3DMarker;

namespace markers {
// Tells who can hear it.
void Publish2D(const char* event, QORI2DMarker* marker = nullptr);
void Publish3D(const char* event, QORI3DMarker* marker);
}  // namespace markers

class QOR2DMarkerEvents : public QOREventSubscriber {
  QOR_CLASS(QOR2DMarkerEvents, QOREventSubscriber)
  static const char* MARKER_2D_CREATED();
  static const char* MARKER_2D_MODIFIED();
  static const char* MARKER_2D_DELETE_STARTED();  // all markers of a camera go: no data
  static const char* MARKER_2D_DELETE_ENDED();
  static const char* MARKER_2D_DELETED();  // still there for the moment
};

class QOR3DMarkerEvents : public QOREventSubscriber {
  QOR_CLASS(QOR3DMarkerEvents, QOREventSubscriber)
  static const char* MARKER_3D_MODIFIED();
  static const char* MARKER_3D_DELETED();
};

// A class of notifications whose name is that of the event.
#define QOR_MARKER_EVENT(OWNER, EVENT)                      \
  class OWNER##EVENT##Evt : public QORNotification {        \
    QOR_CLASS(OWNER##EVENT##Evt, QORNotification)           \
  };                                                        \
  QOR_REGISTER(OWNER##EVENT##Evt, Implementation, "Marker") \
  const char* OWNER::EVENT() { return OWNER##EVENT##Evt::ClassName(); }
