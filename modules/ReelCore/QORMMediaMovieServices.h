#pragma once
// The one entry to movies: list the formats, create a file, give it a track, add frames, close it; or open one and
// read. Operations that answer an int give QORMovieSuccess or QORMovieFailure, unless they ask for a size.
#include <memory>

#include "ReelCore/QORMMediaMovieCoreLib.h"

class QORPixelImage;

class QORMMediaMovieServices : public qor::Object {
 public:
  QORMMediaMovieServices();

  // Shared, and valid while any services live; null without a usable video library. Formats count from 1.
  QORListValQORUnicodeString* GetAvailableFormats() const;
  QORListValQORUnicodeString* GetAvailableSuffixes() const;
  void GetAvailableVideoFormats(QORListValQORUnicodeString*& formats, QORListValQORUnicodeString*& suffixes) const;

  QORUnicodeString GetLastErrorMsg() const;  // of the last failure, whatever succeeded since; else " "

  void SetMovieFormat(int index);
  HRESULT SetOptionsDialog(QORDialog*);  // E_FAIL when the format has no options

  int CreateMovieFile(const QORString& path, int formatIndex);
  int OpenMovieFile(const QORString& path);  // in the format that is set
  int CloseMovieFile(const void* movie);     // null: the current one
  void* GetCurrentMovie();
  double GetMovieRate(const void* movie);
  int GetMovieWidth(const void* movie);
  int GetMovieHeight(const void* movie);

  int AddImageTrack(FrameGrabParameters*);  // null: the default ones
  // Only makes the record, which the caller owns.
  QORM_PARAMS* SetImageTrackParams(int width, int height, double rate, QORMovieImagePacking, QORMovieImageCompScheme,
                                   QORMovieImageOrientation);
  int AddImageFrame(const QORPixelImage*);
  int GetImageFrame(QORPixelImage*& image, const void* movie, int index, int mode);  // the caller owns the image

 private:
  enum { NoCoreLib = -1 };

  int Report(bool done);

  std::unique_ptr<QORMMediaMovieCoreLib> core;
  int errorState;  // or the number of the last error
  QORUnicodeString errorText;
  int frameCounter = 0;  // refused frames count too
};
