#pragma once
// Our own AVI writer: one stream of uncompressed frames without an index. Frames go to the file as they come, but only
// closing makes it a movie.
#include <memory>

#include "system/text.h"

namespace reel {
class chunk;
class chunkstream;
class codec;
class hdrlListChunk;
}  // namespace reel

class QORMMediaAVIGenerator {
 public:
  QORMMediaAVIGenerator();
  ~QORMMediaAVIGenerator();  // closes the movie

  void* CreateMovie(const QORString& path, int);  // null when the file cannot be opened

  // Red, green, blue and perhaps alpha. The headers take the size of the first frame and the rate at that time. A frame
  // that is not written leaves the file as it was.
  enum { NotWritten = 0, Written = 1999 };

  int AddFrame(const unsigned char* pixels, int width, int height, int bytesPerPixel);
  int CloseMovie();  // 1 when done; 0 when no file is open or it cannot be finished

  int GetResult() const { return result; }  // of the last of these three: a qor::MovieResult

  void SetNBFrames(int count) { frameCount = count; }

  int GetNBFrames() const { return frameCount; }

  void SetRate(double given);  // one below 1 or above a million, which no header can hold, changes nothing

  double GetRate() const { return rate; }

  int GetWidth() const { return width; }

  int GetHeight() const { return height; }

 private:
  void WriteHeaders();

  double rate = 15;
  int frameCount = 0;
  int width = 0, height = 0;
  int result = 0;
  std::unique_ptr<reel::codec> frameCodec;
  std::unique_ptr<reel::chunkstream> stream;  // while a file is open
  reel::hdrlListChunk* headers = nullptr;     // these two while the stream has a root
  reel::chunk* frames = nullptr;
};
