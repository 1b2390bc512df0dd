#pragma once
// The bytes of a movie file. Nothing is buffered, so each call knows whether the disk took them. All that answer an int
// give a MovieResult.
#include <cstddef>
#include <cstdint>

namespace qor {
class RiffFile {
 public:
  static constexpr std::uint64_t MostBytes = 0xFFFFFFFF;  // sizes and places in the file have 32 bits

  RiffFile() = default;
  RiffFile(const RiffFile&) = delete;
  RiffFile& operator=(const RiffFile&) = delete;

  ~RiffFile() { Close(); }

  int Open(const char* path);    // to read; a regular file only
  int Create(const char* path);  // empty, to write and read
  int Close();

  std::uint64_t Size() const { return size; }

  int Read(std::uint64_t at, void* bytes, std::size_t count) const;
  int Write(std::uint64_t at, const void* bytes, std::size_t count);

  int Append(const void* bytes, std::size_t count) { return Write(size, bytes, count); }

  int CutTo(std::uint64_t size);  // takes back what was appended in part

 private:
  int descriptor = -1;
  std::uint64_t size = 0;
};
}  // namespace qor
