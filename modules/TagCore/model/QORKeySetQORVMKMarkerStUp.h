#pragma once
// Keys of the attributes of markers and hyperlinks. Each is looked up once and then serves all features.
#include "features/QORISpecAttrKey.h"

class QORISpecAttrAccess;

#define QOR_MARKER_KEYS(KEY)             \
  KEY(QOR2DMarker, MarkerType)           \
  KEY(QOR2DMarker, MarkerCamera)         \
  KEY(QOR2DMarker, MarkerPoint)          \
  KEY(QOR2DMarker, MarkerPosition)       \
  KEY(QOR2DMarker, MarkerText)           \
  KEY(QOR2DMarker, MarkerFather)         \
  KEY(QOR2DMarker, MarkerRoot)           \
  KEY(QOR3DMarker, MarkerName)           \
  KEY(QOR3DMarker, MarkerType)           \
  KEY(QOR3DMarker, MarkerPosition)       \
  KEY(QOR3DMarker, MarkerText)           \
  KEY(QOR3DMarker, MarkerBSphere)        \
  KEY(QOR3DMarker, MarkerRoot)           \
  KEY(QORVMKUrlFeat, VMKUrlElement)      \
  KEY(QORVMKUrlFeat, VMKUrlLink)         \
  KEY(QORVMKUrlFeat, VMKUrlFriendlyName) \
  KEY(QORVMKUrlFeat, VMKUrlMessage)      \
  KEY(QORVMKUrlFeat, VMKUrlPosition)

// GetKeyQOR2DMarkerMarkerType and so on.
class QORKeySetQORVMKMarkerStUp {
 public:
#define QOR_KEY(TYPE, ATTRIBUTE) static QORISpecAttrKey* GetKey##TYPE##ATTRIBUTE(QORISpecAttrAccess* access);
  QOR_MARKER_KEYS(QOR_KEY)
#undef QOR_KEY

 private:
#define QOR_KEY(TYPE, ATTRIBUTE) static QORISpecAttrKey* _key##TYPE##ATTRIBUTE;
  QOR_MARKER_KEYS(QOR_KEY)
#undef QOR_KEY
};
