#pragma once
// The cameras of a document; answered by documents.
#include "scene/QORICamera.h"
#include "system/lists.h"

class QORIPersistentCamera : public QORBaseUnknown {
  QOR_INTERFACE(QORIPersistentCamera, QORBaseUnknown, "b96255c7-0ee1-4ebd-b6da-35b72e0e387e", "Visualization")
  // How windows begin; empty when nobody said.
  virtual QORICamera_var GetCamera() = 0;
  virtual void SetCamera(const QORICamera_var& camera) = 0;
  // Those that are saved with the document, each a feature.
  virtual QORListValQORICamera_var GetCameras() = 0;
  virtual QORICamera_var AddCamera(const QORICamera_var& camera) = 0;  // as the given one looks now
  virtual void RemoveCamera(const QORICamera_var& camera) = 0;
};
QOR_HANDLE(QORIPersistentCamera)
