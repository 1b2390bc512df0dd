#pragma once
// A marker drawn over a saved view: it belongs to a camera and lies in the plane of the screen.
#include "features/QORILinkableObject.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORICamera;

// Stored in documents.
enum QOR2DMarkerType {
  QOR2DMarkerLine = 0,
  QOR2DMarkerPen = 1,
  QOR2DMarkerCircle = 2,
  QOR2DMarkerRectangle = 3,
  QOR2DMarkerArrow = 4,
  QOR2DMarkerText = 5
};

class QORI2DMarker : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DMarker, QORBaseUnknown, "82469242-bddb-0000-0280-030bf0000000", "Marker")
  // Objects and lists are the caller's: one reference, or a new list. Null when nothing is stored.
  virtual QORICamera* GetCamera() = 0;
  virtual QOR2DMarkerType GetMarkerType() = 0;
  virtual QORRawColldouble* GetPositions() = 0;  // x and y of each point
  virtual int GetNbPoints() = 0;
  virtual QORUnicodeString GetText() = 0;
  virtual QORUnicodeString GetCameraName() = 0;
  virtual QORBaseUnknown* GetRoot() = 0;  // what the navigator's window showed when it was drawn there

  virtual HRESULT SetCamera(QORBaseUnknown* camera) = 0;
  virtual HRESULT SetMarkerType(int type) = 0;
  virtual HRESULT SetPositions(const QORRawColldouble& positions) = 0;
  virtual HRESULT SetNbPoints(const int& count) = 0;
  virtual HRESULT SetText(const QORUnicodeString& text) = 0;
  virtual HRESULT SetCameraName(const QORUnicodeString& name) = 0;
  virtual HRESULT SetRoot(QORILinkableObject_var root) = 0;
};
QOR_HANDLE(QORI2DMarker)
