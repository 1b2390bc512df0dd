#pragma once
// The markers over the cameras of a document; answered by documents of products.
#include "TagCore/interfaces/QORI2DMarker.h"
#include "features/QORIContainer.h"

class QORIPersistent2DMarker : public QORBaseUnknown {
  QOR_INTERFACE(QORIPersistent2DMarker, QORBaseUnknown, "824690ec-b0bf-0000-0280-030bf0000000", "Marker")
  // Both lists are empty until one of the last operations looked for the container.
  virtual QORListValQORI2DMarker_var GetMarkersOfCameraName(const QORUnicodeString& name) = 0;
  // Older markers know their camera only by name: those of this name belong to it from now on.
  virtual QORListValQORI2DMarker_var GetMarkers(QORICamera* camera) = 0;
  virtual QORI2DMarker* CreateMarker(QORICamera* camera) = 0;  // one reference for the caller, who sets its values
  virtual void RemoveMarker(QORBaseUnknown* marker) = 0;
  virtual QORIContainer_var GetMarkerContainer() = 0;
};
QOR_HANDLE(QORIPersistent2DMarker)
