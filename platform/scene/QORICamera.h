#pragma once
// From where a document is looked at.
#include "system/component.h"
#include "system/text.h"

class QORViewer;

class QORICamera : public QORBaseUnknown {
  QOR_INTERFACE(QORICamera, QORBaseUnknown, "1144fecf-f641-4947-87ff-c255352d74f9", "Visualization")
  virtual QORUnicodeString GetCameraName() = 0;
  virtual void SetCameraName(const QORUnicodeString& name) = 0;

  enum Type { Parallel = 0, Perspective = 1 };

  virtual int GetCameraType() = 0;
  virtual void SetCameraType(int type) = 0;
  virtual void ApplyTo(QORViewer* viewer) = 0;
  virtual void TakeFrom(QORViewer* viewer) = 0;
};
QOR_HANDLE(QORICamera)
