#include "system/shared_files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

#include "system/files.h"

namespace qor::shared_files {
// Rights and group can only be set for one's own file; that of another user has them already.
static void OpenToUsersOfFolder(int descriptor, const char* path) {
  QORString name, folder;
  QORSplitPath(path, folder, name);
  struct stat info;
  if (stat(folder == "" ? "." : NativePath(folder).c_str(), &info) != 0) return;
  bool toOthers = info.st_mode & S_IWOTH;
  bool toGroup = toOthers || (info.st_mode & S_IWGRP && fchown(descriptor, -1, info.st_gid) == 0);
  fchmod(descriptor, 0700 | (toGroup ? 0060 : 0) | (toOthers ? 0006 : 0));
}

int Open(const char* path, For whom) {
  constexpr int How = O_RDWR | O_NOFOLLOW | O_CLOEXEC;
  std::string native = NativePath(path);
  int descriptor = open(native.c_str(), How);  // public folders may refuse O_CREAT for the file of another user
  if (descriptor < 0 && errno == ENOENT) descriptor = open(native.c_str(), How | O_CREAT, 0600);
  if (descriptor < 0) return -1;
  if (whom == For::Owner)
    fchmod(descriptor, 0700);
  else
    OpenToUsersOfFolder(descriptor, path);
  return descriptor;
}

int Close(int descriptor) { return close(descriptor); }

bool IsAt(int descriptor, const char* path) {
  struct stat opened, named;
  return fstat(descriptor, &opened) == 0 && stat(NativePath(path).c_str(), &named) == 0 &&
         opened.st_dev == named.st_dev && opened.st_ino == named.st_ino;
}

// Moves bytes until all are done or none moves any more.
template <class Move>
static long Transfer(std::size_t size, Move move) {
  std::size_t done = 0;
  while (done < size) {
    long moved = move(done);
    if (moved == 0) break;
    if (moved < 0 && errno != EINTR) return -1;
    if (moved > 0) done += moved;
  }
  return long(done);
}

long Read(int descriptor, long offset, void* data, std::size_t size) {
  auto* bytes = static_cast<char*>(data);
  return Transfer(size, [&](std::size_t done) { return pread(descriptor, bytes + done, size - done, offset + done); });
}

int Write(int descriptor, long offset, const void* data, std::size_t size) {
  auto* bytes = static_cast<const char*>(data);
  auto write = [&](std::size_t done) { return pwrite(descriptor, bytes + done, size - done, offset + done); };
  return Transfer(size, write) == long(size) ? 0 : -1;
}
}  // namespace qor::shared_files
