#pragma once
// The cameras of a document; answered by documents. One of them is how its windows begin.
#include "scene/QORICamera.h"
#include "system/lists.h"

class QORIPersistentCamera : public QORBaseUnknown {
  QOR_INTERFACE(QORIPersistentCamera, QORBaseUnknown, "b96255c7-0ee1-4ebd-b6da-35b72e0e387e", "Visualization")
  virtual QORICamera_var GetCamera() = 0;  // empty when there is none
  virtual void SetCamera(const QORICamera_var& camera) = 0;
  virtual QORListValQORICamera_var GetCameras() = 0;
  virtual void AddCamera(const QORICamera_var& camera) = 0;
  virtual void RemoveCamera(const QORICamera_var& camera) = 0;
};
QOR_HANDLE(QORIPersistentCamera)
