#include "TagCore/model/belonging.h"

#include "features/QORISpecObject.h"
#include "features/journal/Journal.h"
#include "scene/QORICamera.h"

QORUnicodeString markers::NameOn(QORICamera* camera) { return "Marker - " + camera->GetCameraName(); }

bool markers::BelongsTo(const QORI2DMarker_var& marker, QORICamera* camera) {
  if (!camera) return false;
  if (QORICamera_var own = qor::Take(marker->GetCamera())) return own == QORBaseUnknown_var(camera);
  if (!(marker->GetCameraName() == camera->GetCameraName())) return false;
  features::Journal::Pause pause;  // whoever only looks at markers makes no step that undo takes back
  marker->SetCamera(camera);
  return true;
}
