#include "system/whole_files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <filesystem>

namespace {
// Only then does the new name of a file survive a loss of power. Some file systems know no such thing.
bool SyncFolder(const std::string& path) {
  auto above = std::filesystem::absolute(path).parent_path();
  int folder = open(above.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return errno == EACCES;  // one can write into a folder without reading it
  bool synced = fsync(folder) == 0 || errno == EINVAL || errno == ENOTSUP;
  close(folder);
  return synced;
}

bool Write(int descriptor, std::initializer_list<std::string_view> pieces) {
  for (std::string_view left : pieces)
    while (!left.empty()) {
      ssize_t written = write(descriptor, left.data(), left.size());
      if (written < 0 && errno != EINTR) return false;
      if (written > 0) left.remove_prefix(std::size_t(written));
    }
  return true;
}

// Gone unless it was put in place. When the program ends before that, the next one for the same target finds it there
// without a lock, and takes it away.
struct NewFile {
  static constexpr std::string_view Mark = ".saving-", Random = "XXXXXX";

  explicit NewFile(const std::string& target) {
    const std::filesystem::path start = StartFor(target);
    RemoveLeftOf(start);
    do {
      if (descriptor >= 0) close(descriptor);
      name = start.string().append(Random);
      descriptor = mkstemp(name.data());
    } while (descriptor >= 0 && !IsHeld());
  }

  // False when it was taken for one that was left, between its making and the lock.
  bool IsHeld() const {
    struct stat about;
    flock(descriptor, LOCK_EX);  // where a file system knows no locks, nobody takes it away either
    return fstat(descriptor, &about) != 0 || about.st_nlink > 0;
  }

  static std::filesystem::path StartFor(const std::string& target) {
    std::error_code ignored;
    std::filesystem::path place = std::filesystem::absolute(target, ignored);
    std::string name = place.filename();
    name.resize(std::min(name.size(), NAME_MAX - Mark.size() - Random.size()));
    return place.replace_filename(name.append(Mark));
  }

  static void RemoveLeftOf(const std::filesystem::path& start) {
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(start.parent_path(), ignored)) {
      if (!entry.path().string().starts_with(start.string())) continue;
      int left = open(entry.path().c_str(), O_RDONLY | O_NOFOLLOW | O_NONBLOCK | O_CLOEXEC);
      if (left < 0) continue;
      if (flock(left, LOCK_EX | LOCK_NB) == 0) unlink(entry.path().c_str());
      close(left);
    }
  }

  ~NewFile() {
    if (descriptor >= 0) close(descriptor);
    if (!placed) unlink(name.c_str());
  }

  bool Replace(const std::string& target) {
    placed = fsync(descriptor) == 0 && rename(name.c_str(), target.c_str()) == 0;
    return placed && SyncFolder(target);
  }

  std::string name;
  int descriptor = -1;
  bool placed = false;
};

mode_t ModeFor(const std::string& target) {
  struct stat old;
  if (stat(target.c_str(), &old) == 0) return old.st_mode & 07777;
  mode_t mask = umask(0);
  umask(mask);
  return 0666 & ~mask;
}

// Through links, so that a replaced document stays where it really is.
std::string RealPath(const std::string& path) {
  char real[PATH_MAX];
  return realpath(path.c_str(), real) ? real : path;
}

// To a device or a pipe, which stays where it is.
bool Pass(const std::string& target, std::initializer_list<std::string_view> pieces) {
  int descriptor = open(target.c_str(), O_WRONLY | O_CLOEXEC);
  bool written = descriptor >= 0 && Write(descriptor, pieces);
  if (descriptor >= 0) close(descriptor);
  return written;
}
}  // namespace

// Also for those who may write everything: a file that nobody has the right to write is meant to stay as it is.
bool qor::IsReadOnlyFile(const std::string& path) {
  struct stat about;
  return stat(path.c_str(), &about) == 0 && (!(about.st_mode & 0222) || access(path.c_str(), W_OK) != 0);
}

bool qor::ReplaceFile(const std::string& path, std::initializer_list<std::string_view> pieces) {
  if (IsReadOnlyFile(path)) return false;
  std::string target = RealPath(path);
  if (struct stat about; stat(target.c_str(), &about) == 0 && !S_ISREG(about.st_mode)) return Pass(target, pieces);
  NewFile file(target);
  return file.descriptor >= 0 && fchmod(file.descriptor, ModeFor(target)) == 0 && Write(file.descriptor, pieces) &&
         file.Replace(target);
}
