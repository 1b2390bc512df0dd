#include "FrameGrab/dialogs/MovieSettings.h"

#include "ReelCore/paths.h"
#include "system/files.h"

// A series of stills begins with number 0.
bool MovieSettings::IsTaken(const QORUnicodeString& path, const QORUnicodeString& suffix) {
  for (const char* number : {"", "_0"})
    if (QORFileAccess(path + number + suffix, QORFileExists) == 0) return true;
  return false;
}

QORUnicodeString MovieSettings::GetNextFileName(const QORUnicodeString& suffix) {
  for (;; ++_currentCountFilename) {
    QORUnicodeString number;
    number.BuildFromNum(_currentCountFilename, "%05d");
    if (!IsTaken(_defaultDir + "movie" + number, suffix)) return "movie" + number + suffix;
  }
}

bool MovieSettings::HasLastMovie() const {
  return IsTaken(_defaultDir + GetFileWithoutExtension(_videoFileName, '.'),
                 GetExtensionFromFile(_videoFileName).Characters());
}

void MovieSettings::LeaveLastMovie() {
  if (_oldAddSeqNumberState != QORDlgCheckButton::On || _videoFileName.IsEmpty() || !HasLastMovie()) return;
  _videoFileName = GetNextFileName(GetExtensionFromFile(_videoFileName).Characters());
  ++_currentCountFilename;
}

bool MovieSettings::AwaitsTypedMovie() const {
  return !_typedName.IsEmpty() && GetFileWithoutExtension(_videoFileName, '.') == _typedName && !HasLastMovie();
}
