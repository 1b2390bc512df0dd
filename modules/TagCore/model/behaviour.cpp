// What markers share with other features of the frame. Their properties are those that features save: a class that
// keeps them in memory would lose how a marker looks.
#include "commands/headers/QORICmdAvailabilityMng.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/graphic_properties.h"

class QORMarkerAvailabilityImpl : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORMarkerAvailabilityImpl, QORBaseUnknown)

  int IsAvailable(const QORString& name, QORBaseUnknown*) override {
    for (const char* refused : {"Cut", "Copy", "Paste"})
      if (name == refused) return 0;
    return 1;
  }
};
QOR_REGISTER(QORMarkerAvailabilityImpl, DataExtension, "Marker", "QOR2DMarker", "QOR3DMarker", "QORCamera3D")
QOR_ANSWERS(QORMarkerAvailabilityImpl, QORICmdAvailabilityMng)

class QORMarkerGraphicProperties : public QORExtILineicGraphicProperties {
  QOR_CLASS(QORMarkerGraphicProperties, QORExtILineicGraphicProperties)
};
QOR_REGISTER(QORMarkerGraphicProperties, DataExtension, "Marker", "QOR3DMarker", "QORVMKUrlFeat", "QOR2DMarker")
QOR_ANSWERS(QORMarkerGraphicProperties, QORILineicGraphicProperties)

class QORMarkerModelEvents : public QORExtIModelEvents {
  QOR_CLASS(QORMarkerModelEvents, QORExtIModelEvents)
};
QOR_REGISTER(QORMarkerModelEvents, DataExtension, "Marker", "QOR2DMarker", "QOR3DMarker", "QORMarkerMessage",
             "marker2DContainer", "marker3DContainer", "messageContainer")
QOR_ANSWERS(QORMarkerModelEvents, QORIModelEvents)
