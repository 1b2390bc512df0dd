#pragma once
// Keeps the list of movie formats and the error, and makes the two kinds of movies that need no video library: files of
// our own AVI writer and series of still images. The handle of such a movie is its name.
#include <memory>
#include <optional>

#include "ReelCore/FrameGrabParameters.h"
#include "system/lists.h"

class QORDialog;
class QORMMediaAVIGenerator;

namespace qor {
struct CompressOptions;
}

// What operations on movies answer.
enum { QORMovieSuccess = 0, QORMovieFailure = 1999 };

class QORMMediaMovieCodec : public qor::Object {
 public:
  enum Kind { VideoForWindows = 1, OwnAvi = 98, Stills = 99 };

  enum Error {
    LibraryTooOld = 1001,
    NotCreated = 1003,
    NotOpened = 1004,
    NoStream = 1005,
    NoCompressedStream = 1006,
    FormatNotSet = 1007,
    NotTransferred = 1008  // a stream was not fetched, or a frame or the end of the file not written
  };

  QORMMediaMovieCodec();
  QORMMediaMovieCodec(const QORMMediaMovieCodec&) = delete;
  ~QORMMediaMovieCodec() override;

  // Where a movie is asked for, null means the current one.
  virtual int GetLastErrorNumber() { return errorCode; }

  virtual const char* GetLastErrorMsg() { return nullptr; }

  virtual void* CreateMovieFile(const QORString& path, int formatIndex);  // closes the movie before; null: failed
  virtual int OpenMovie(const QORString& path);                           // likewise
  virtual int CloseMovie(const void* movie);                              // fails while an error is set, but closes

  virtual void SetCurrentMovie(void* given) { movie = given; }

  virtual void* GetCurrentMovie() { return movie; }

  virtual const char* GetMovieComment() { return " "; }

  virtual void SetMovieComment(const char*) {}

  virtual const char* GetMovieTitle() { return " "; }

  virtual void SetMovieTitle(const char*) {}

  virtual const char* GetMovieFormat() { return GetKind() == Stills ? "Still Image Format" : nullptr; }

  virtual int AddImageTrack(FrameGrabParameters*);

  virtual int RemoveTrack(void*, const void*) { return IsOwnKind() ? QORMovieSuccess : QORMovieFailure; }

  virtual void SetCurrentImageTrack(void* given) { imageTrack = given; }

  virtual void* GetCurrentImageTrack(const void*) { return imageTrack; }

  virtual int SetOptionsDialog(QORDialog*) { return QORMovieFailure; }

  virtual void SetImageRate(double rate);
  virtual double GetImageRate(const void*);
  virtual int GetImageWidth(const void*);
  virtual int GetImageHeight(const void*);
  virtual QORMovieImageOrientation GetImageOrientation(const void*);
  // Red, green, blue and perhaps alpha; rows from the bottom up.
  virtual int AddImageFrame(const unsigned char* pixels, int width, int height, int bytesPerPixel, int frameIndex, int);
  // Four bytes for a pixel, in the size of the movie; the caller frees them with delete[]. Null without such a frame.
  virtual unsigned char* GetImageFrame(const void* movie, int index, int mode);
  virtual void CreateListOfAvailableMovieFormats();

  virtual void SetError(int code, int) { errorCode = code; }

  // For the next movie and for the options: one that is open keeps its kind.
  void SetMovieFormat(int index) { currentFormat = index; }

  int GetMovieFromIndex(int index) const;   // a kind, or the index itself
  QORUnicodeString GetStillSeries() const;  // the name of the current movie when it is one; else empty

  // Labels and suffixes, entry by entry. All codecs share them, until the last one is gone.
  static QORListValQORUnicodeString *_listOfFormats, *_listOfSuffixes;
  static qor::CompressOptions* _pOpts;  // null until the user was asked for a compressor

 protected:
  int GetKind() const { return openKind.value_or(GetMovieFromIndex(currentFormat)); }

  static bool IsOwnKind(int kind) { return kind == OwnAvi || kind == Stills; }

  bool IsOwnKind() const { return IsOwnKind(GetKind()); }

  static constexpr const char* AviSuffix = ".avi";
  static QORUnicodeString WithSuffix(const QORString& path, const char* suffix);  // unless it has an extension
  static void MakeLists();                                                        // unless they exist
  static void AppendFormat(const char* label, const char* suffix);

  void Begin(void* handle, int kind);   // makes it the current movie
  virtual int ReleaseMovie();           // finishes the current one, if any; a qor::MovieResult
  virtual int Fail(Error, int result);  // gives up the movie; answers QORMovieFailure

  void *movie = nullptr, *imageTrack = nullptr;  // callers may set them, so they own nothing
  int errorCode = 0, returnCode = 0;
  int formatsCount = 1, currentFormat = 1, ownCount = 0, formatsBefore = 0;

 private:
  std::optional<int> openKind;
  std::unique_ptr<QORUnicodeString> name;
  std::unique_ptr<FrameGrabParameters> stillTrack;  // from the first still that is read
  std::unique_ptr<QORMMediaAVIGenerator> writer;
};
