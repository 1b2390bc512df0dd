#include "FrameGrab/dialogs/MovieSettings.h"

#include "ReelCore/paths.h"
#include "system/files.h"

// A series of stills begins with number 0.
bool MovieSettings::HasMovie(const QORUnicodeString& name, const QORUnicodeString& suffix) const {
  for (const char* number : {"", "_0"})
    if (QORFileAccess(_defaultDir + name + number + suffix, QORFileExists) == 0) return true;
  return false;
}

QORUnicodeString MovieSettings::GetNextFileName(const QORUnicodeString& suffix) {
  for (;; ++_currentCountFilename) {
    QORUnicodeString number;
    number.BuildFromNum(_currentCountFilename, "%05d");
    if (!HasMovie("movie" + number, suffix)) return "movie" + number + suffix;
  }
}

void MovieSettings::LeaveLastMovie() {
  if (_oldAddSeqNumberState != QORDlgCheckButton::On || _videoFileName.IsEmpty()) return;
  QORUnicodeString suffix = GetExtensionFromFile(_videoFileName).Characters();
  if (!HasMovie(GetFileWithoutExtension(_videoFileName, '.'), suffix)) return;
  _videoFileName = GetNextFileName(suffix);
  ++_currentCountFilename;
}
