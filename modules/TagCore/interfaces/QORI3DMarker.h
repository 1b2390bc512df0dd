#pragma once
// A text at a point of the model.
#include "features/QORILinkableObject.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORI3DMarker : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DMarker, QORBaseUnknown, "82a6eea9-bdf4-0000-0280-030bf0000000", "Marker")

  enum Type { Text = 0 };  // 1 and 2 are read back and shown by nobody

  virtual int GetMarkerType() = 0;
  virtual QORRawColldouble* GetPosition() = 0;  // x, y and z in a new list for the caller
  virtual QORUnicodeString GetText() = 0;
  virtual double GetBSphere() = 0;        // radius of what it was put on
  virtual QORBaseUnknown* GetRoot() = 0;  // what the window shows; one reference for the caller, or null

  virtual HRESULT SetMarkerType(int type) = 0;
  virtual HRESULT SetPosition(const QORRawColldouble& position) = 0;
  virtual HRESULT SetText(const QORUnicodeString& text) = 0;
  virtual HRESULT SetBSphere(const double& size) = 0;
  virtual HRESULT SetRoot(QORILinkableObject_var root) = 0;
};
QOR_HANDLE(QORI3DMarker)
