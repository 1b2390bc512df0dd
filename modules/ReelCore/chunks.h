#pragma once
// The records of our own AVI writer: a tree of chunks that mirrors the file. Chunks are written with a size of 0 as
// they come; "done" puts in the sizes at the end. Each step tells a line to the standard output.
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "ReelCore/frames.h"
#include "movies/RiffFile.h"
#include "movies/records.h"

namespace reel {
using Dword = std::uint32_t;
using stdIO = qor::RiffFile;
class chunk;

// Owns the file and all its chunks. After a failure it writes nothing more until it is taken back to a mark.
class chunkstream {
 public:
  chunkstream();
  ~chunkstream();

  int Create(const char* path) { return file.Create(path); }

  int Close();  // as GetResult

  int GetResult() const { return result; }  // a qor::MovieResult

  std::uint64_t Position() const { return file.Size(); }

  void Write(const void* bytes, std::size_t count);

  void Write(std::initializer_list<Dword> values) { Write(values.begin(), values.size() * sizeof(Dword)); }

  void Patch(std::uint64_t at, Dword value);

  enum Link { AsChild, AsSibling };  // of the chunk made last

  template <class Kind, class... Arguments>
  Kind* Make(Link link, std::string label, Arguments&&... arguments) {
    auto made = std::make_unique<Kind>(std::forward<Arguments>(arguments)...);
    return static_cast<Kind*>(Enter(std::move(made), link, std::move(label)));
  }

  chunk* GetRoot() const { return chunks.empty() ? nullptr : chunks.front().get(); }

  chunk* GetLast() const { return last; }

  void SetLast(chunk* given) { last = given; }

  struct Mark {
    std::uint64_t position;
    std::size_t chunks;
  };

  Mark GetMark() const { return {Position(), chunks.size()}; }

  void BackTo(const Mark&);  // file and tree are as they were then

 private:
  chunk* Enter(std::unique_ptr<chunk>, Link, std::string label);

  stdIO file;
  int result = qor::MovieDone;
  std::vector<std::unique_ptr<chunk>> chunks;  // in the order made
  chunk* last = nullptr;
};

class chunk {
 public:
  virtual ~chunk() = default;
  void write();
  // Writes the sizes of this chunk and of all in it; reached through a link, also of those that follow on its level.
  // Answers the bytes that they all take.
  std::uint64_t done(bool viaLink);
  int CountChildren() const;

 protected:
  virtual void WriteOwn() = 0;  // the name, a size of 0, and its own bytes

  virtual void WriteInside() {}

  chunkstream* stream = nullptr;
  std::uint64_t sizePosition = 0;

 private:
  friend chunkstream;
  void Tell(const char* step) const;

  enum { New, Written, Done } state = New;

  std::uint64_t totalSize = 0;  // with its 8 first bytes and all in it
  chunk *next = nullptr, *child = nullptr;
  chunk* anchor = nullptr;  // made before it, and links to it
  std::string label;
};

class riffChunk : public chunk {
 public:
  explicit riffChunk(Dword type) : type(type) {}

 private:
  void WriteOwn() override { stream->Write({qor::FourCC("RIFF"), 0, type}); }

  Dword type;
};

class listChunk : public chunk {
 public:
  explicit listChunk(Dword type) : type(type) {}

 private:
  void WriteOwn() override { stream->Write({qor::FourCC("LIST"), 0, type}); }

  Dword type;
};

class dataChunk : public chunk {
 public:
  // The bytes must last until it is written.
  dataChunk(Dword name, std::span<const unsigned char> bytes) : name(name), bytes(bytes) {}

 private:
  void WriteOwn() override;
  Dword name;
  std::span<const unsigned char> bytes;
};

class strfChunk : public chunk {
 public:
  strfChunk(int width, int height) : width(width), height(height) {}

 private:
  void WriteOwn() override;
  int width, height;
};

// How frames are stored.
class codec {
 public:
  virtual void Init(chunkstream*, int width, int height, int frameCount) = 0;
  virtual bool WriteFrame(const QORPixelImage&, int number) = 0;  // false when there is no memory for it
  virtual void Finish() = 0;
  virtual chunk* MakeFormatChunk() = 0;
  virtual chunk* MakeExtraChunk() = 0;  // null when it needs none
  virtual Dword GetHandler() const = 0;
  virtual ~codec() = default;
};

// Uncompressed: padded rows of blue, green, red.
class rgb24 : public codec {
 public:
  void Init(chunkstream* given, int w, int h, int) override {
    stream = given;
    width = w;
    height = h;
  }

  bool WriteFrame(const QORPixelImage&, int number) override;

  void Finish() override {}

  chunk* MakeFormatChunk() override;

  chunk* MakeExtraChunk() override { return nullptr; }

  Dword GetHandler() const override { return qor::FourCC("rgb "); }

 private:
  chunkstream* stream = nullptr;
  int width = 0, height = 0;
  Rows rows;
};

class avihChunk;
class strhChunk;

// All headers. They count no frames until they are told.
class hdrlListChunk : public listChunk {
 public:
  hdrlListChunk(int width, int height, int rate, codec& frameCodec);
  void MakeChildren();  // it is the last chunk before, and again afterwards
  void PatchFrameCount(int count);

  const Dword width, height, rate;
  codec& frameCodec;

 private:
  void WriteInside() override;
  avihChunk* avih = nullptr;
  strhChunk* strh = nullptr;
  chunk *strl = nullptr, *format = nullptr, *extra = nullptr;
};

class avihChunk : public chunk {
 public:
  explicit avihChunk(const hdrlListChunk& headers) : headers(headers) {}

  void PatchFrameCount(Dword count);

 private:
  void WriteOwn() override;
  const hdrlListChunk& headers;
};

class strhChunk : public chunk {
 public:
  explicit strhChunk(const hdrlListChunk& headers) : headers(headers) {}

  void PatchFrameCount(Dword count);

 private:
  void WriteOwn() override;
  const hdrlListChunk& headers;
};
}  // namespace reel
