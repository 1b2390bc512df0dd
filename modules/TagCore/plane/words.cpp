// Words of scenarios that read what was drawn over saved views.
#include <memory>

#include "TagCore/interfaces/QORIPersistent2DMarker.h"
#include "TagCore/model/catalog.h"
#include "commands/scenarios/driver.h"
#include "scene/QORIPersistentCamera.h"

namespace qor {
static QORICamera_var FindCamera(const std::string& name) {
  QORIPersistentCamera_var cameras = markers::GetEditedDocument();
  if (cameras)
    for (auto& camera : cameras->GetCameras())
      if (camera->GetCameraName() == name.c_str()) return camera;
  throw ScriptError("there is no camera " + name);
}

static std::string ReadMarkers(Driver&, const Driver::Words& words) {
  static constexpr const char* kinds[] = {"line", "pen", "circle", "rectangle", "arrow", "text"};
  QORICamera_var camera = FindCamera(words[0]);
  QORIPersistent2DMarker_var storage = markers::GetEditedDocument();
  std::string text;
  if (!storage) return text;
  for (auto& marker : storage->GetMarkers(camera)) {
    AddToList(text, std::string(kinds[marker->GetMarkerType()]));
    std::unique_ptr<QORRawColldouble> positions(marker->GetPositions());
    for (double position : *positions) text += " " + Driver::Write(position);
    if (QORUnicodeString note = marker->GetText(); !note.IsEmpty()) text += " " + note.ToUtf8();
  }
  return text;
}
QOR_READING(markers, "camera: what was drawn over it, with positions and texts", ReadMarkers)
}  // namespace qor
