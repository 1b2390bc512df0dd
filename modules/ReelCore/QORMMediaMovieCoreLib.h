#pragma once
// Adds movies of Video for Windows to those of the codec; their handle is the file's. A failure closes the movie and
// drops the chosen compressor. Its error stays until a movie is created or a compressor is chosen.
#include "ReelCore/QORMMediaMovieCodec.h"
#include "ReelCore/frames.h"

namespace qor {
struct AviFile;
struct AviStream;
}  // namespace qor

class QORMMediaMovieCoreLib : public QORMMediaMovieCodec {
 public:
  QORMMediaMovieCoreLib();

  ~QORMMediaMovieCoreLib() override { CleanMovieLib(); }

  const char* GetLastErrorMsg() override;  // lasts until the next call of any core library
  void* CreateMovieFile(const QORString& path, int formatIndex) override;
  int OpenMovie(const QORString& path) override;

  void* GetCurrentMovie() override { return errorCode ? nullptr : movie; }

  const char* GetMovieComment() override;
  const char* GetMovieTitle() override;
  const char* GetMovieFormat() override;
  int AddImageTrack(FrameGrabParameters*) override;

  int RemoveTrack(void*, const void*) override { return QORMovieSuccess; }

  void SetCurrentImageTrack(void* track) override;
  void* GetCurrentImageTrack(const void* movie) override;  // lasts as long as the movie; nobody releases it
  int SetOptionsDialog(QORDialog*) override;

  void SetImageRate(double) override {}

  double GetImageRate(const void*) override { return -1.0; }

  int GetImageWidth(const void* movie) override;
  int GetImageHeight(const void* movie) override;

  QORMovieImageOrientation GetImageOrientation(const void*) override { return QORMovieImageOrientation{0}; }

  int AddImageFrame(const unsigned char* pixels, int width, int height, int bytesPerPixel, int frameIndex,
                    int) override;
  unsigned char* GetImageFrame(const void* movie, int index, int mode) override;
  void CreateListOfAvailableMovieFormats() override;

  void SetError(int code, int result) override {
    errorCode = code;
    returnCode = result;
  }

  void CleanMovieLib();  // closes the movie, drops the chosen compressor and clears the error

 private:
  bool IsUsable() const { return formatsBefore > 0; }  // the video library is new enough

  int OpenFile(const QORUnicodeString& path, int mode, Error);
  int ReleaseMovie() override;
  int Fail(Error, int result) override;

  qor::AviFile* file = nullptr;
  qor::AviStream *rawStream = nullptr, *compressedStream = nullptr;
  reel::Rows rows;
};
