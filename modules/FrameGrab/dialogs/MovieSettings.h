#pragma once
// What the user chose for his movies. It outlasts the dialog in which he chose it, until the program ends.
#include "panels/QORDlgCheckButton.h"

struct MovieSettings {
  QORUnicodeString _videoFileName;  // bare, with the suffix of its format
  QORUnicodeString _typedName;      // without suffix: the last one that the user gave himself
  QORUnicodeString _defaultDir;     // with a backslash at its end
  QORUnicodeString _defaultMovieName = "Movie";
  int _firstTime = 1;             // nobody has set the defaults yet
  int _rate = 5;                  // frames in a second
  int _ixMovieFormat = 1;         // from 1
  int _currentCountFilename = 0;  // of the next movie with a number
  int _oldAddSeqNumberState = QORDlgCheckButton::On;

  // The name that the next number gives. Numbers begin anew with each start of the program, but no movie may replace an
  // earlier one unasked: those that are there are passed over.
  QORUnicodeString GetNextFileName(const QORUnicodeString& suffix);
  // Another movie is made without a look at the settings.
  void LeaveLastMovie();
  bool AwaitsTypedMovie() const;  // it is not made yet, so that no number may replace its name

  // Whether a movie or a series of stills has the path already, which is without its suffix.
  static bool IsTaken(const QORUnicodeString& path, const QORUnicodeString& suffix);

 private:
  bool HasLastMovie() const;
};

// The settings of one form of the dialog, which callers read when the dialog is long gone.
template <class Form>
class KeptMovieSettings {
 public:
  static void GetCurrentMoviePath(QORUnicodeString& path) { path = settings._defaultDir; }

  static void GetCurrentMovieName(QORUnicodeString& name) { name = settings._videoFileName; }

  static void GetDefaultMovieName(QORUnicodeString& name) { name = settings._defaultMovieName; }

  static const int& GetCurrentRate() { return settings._rate; }

  static const int& GetCurrentIndexMovie() { return settings._ixMovieFormat; }

  static MovieSettings& GetSettings() { return settings; }

 protected:
  static inline MovieSettings settings;
};
