#pragma once
// The texts in the space of a document; answered by documents of products.
#include "TagCore/interfaces/QORI3DMarker.h"
#include "features/QORIContainer.h"

class QORIPersistent3DMarker : public QORBaseUnknown {
  QOR_INTERFACE(QORIPersistent3DMarker, QORBaseUnknown, "82a6eeb4-6c7d-0000-0280-030bf0000000", "Marker")
  virtual QORListValQORI3DMarker_var GetMarkers() = 0;
  virtual QORI3DMarker* CreateMarker() = 0;  // one reference for the caller, who sets its values
  virtual void RemoveMarker(QORBaseUnknown* marker) = 0;
  virtual QORIContainer_var GetMarkerContainer() = 0;
};
QOR_HANDLE(QORIPersistent3DMarker)
