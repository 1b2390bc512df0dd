// The box in which the user chooses how movies are compressed, entered when this library is loaded.
#include "commands/frame/boxes.h"
#include "movies/vfw.h"
#include "panels/QORDlgNotify.h"
#include "system/at_load.h"

namespace {
bool ChooseCompressor(QORBaseUnknown* owner, const char* title, const std::vector<std::string>& names, int& chosen) {
  QORDlgNotify box(dynamic_cast<QORDialog*>(owner), "Compressor", QORDlgNotify::Question | QORDlgNotify::OKCancel);
  box.AddResourcePath("QORMovieDialogs", "Compressor");
  qor::BoxChoice choice{names, chosen};
  if (box.DisplayBlocked(box.GetResourceValueFromKey("Text"), title, &choice) != QORDlgNotify::Agreed) return false;
  chosen = choice.chosen;
  return true;
}

QOR_AT_LOAD { qor::SetCompressorChooser(ChooseCompressor); };
}  // namespace
