#include "movies/RiffFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <utility>

#include "movies/records.h"
#include "system/files.h"

namespace qor {
// The system may move fewer bytes than it was asked for.
template <class Move, class Byte>
static bool MoveAll(Move move, int descriptor, Byte* bytes, std::size_t count, std::uint64_t at) {
  for (std::size_t done = 0; done < count;) {
    ssize_t moved = move(descriptor, bytes + done, count - done, off_t(at + done));
    if (moved < 0 && errno == EINTR) continue;
    if (moved <= 0) return false;
    done += std::size_t(moved);
  }
  return true;
}

int RiffFile::Open(const char* path) {
  Close();
  long length = FileSize(path);
  if (length >= 0) descriptor = open(NativePath(path).c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return MovieNotOpened;
  size = std::uint64_t(length);
  return MovieDone;
}

int RiffFile::Create(const char* path) {
  Close();
  descriptor = open(NativePath(path).c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
  return descriptor < 0 ? MovieNotOpened : MovieDone;
}

int RiffFile::Close() {
  size = 0;
  return descriptor < 0 || close(std::exchange(descriptor, -1)) == 0 ? MovieDone : MovieNotWritten;
}

int RiffFile::Read(std::uint64_t at, void* bytes, std::size_t count) const {
  return MoveAll(pread, descriptor, static_cast<char*>(bytes), count, at) ? MovieDone : MovieBroken;
}

int RiffFile::Write(std::uint64_t at, const void* bytes, std::size_t count) {
  if (at + count > MostBytes) return MovieFull;
  if (!MoveAll(pwrite, descriptor, static_cast<const char*>(bytes), count, at)) return MovieNotWritten;
  size = std::max(size, at + count);
  return MovieDone;
}

int RiffFile::CutTo(std::uint64_t wanted) {
  size = wanted;
  return ftruncate(descriptor, off_t(size)) == 0 ? MovieDone : MovieNotWritten;
}
}  // namespace qor
