#include "features/documents/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <climits>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "features/documents/bytes.h"
#include "system/errors.h"

namespace features {
static constexpr char Catalog[] = "QORDocuments";
static constexpr std::string_view Mark = "\x89QORDOC\n";
static constexpr std::uint32_t Version = 1;

// Of all that follows the mark, itself left out. FNV-1a: no single changed byte escapes it.
static std::uint64_t Checksum(std::uint32_t version, std::string_view content) {
  std::uint64_t sum = 0xcbf29ce484222325 ^ version ^ std::uint64_t(content.size()) << 32;
  for (unsigned char byte : content) sum = (sum ^ byte) * 0x100000001b3;
  return sum;
}

void RefuseFile(const char* key, const std::string& path, const QORUnicodeString& detail) {
  auto* error = new QORInputError(key, Catalog);
  QORUnicodeString name(path);
  error->SetNLSParameters(2, &name, &detail);
  qor::Raise(error);
}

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

// Gone unless it was put in place. When the program ends before that, the next one for the same target finds it there
// without a lock, and takes it away.
struct NewFile {
  static constexpr std::string_view Mark = ".saving-";

  explicit NewFile(const std::string& target) {
    RemoveLeftOf(target);
    do {
      if (descriptor >= 0) close(descriptor);
      name = target + std::string(Mark) + "XXXXXX";
      descriptor = mkstemp(name.data());
    } while (descriptor >= 0 && !IsHeld());
  }

  // False when it was taken for one that was left, between its making and the lock.
  bool IsHeld() const {
    struct stat about;
    flock(descriptor, LOCK_EX);  // where a file system knows no locks, nobody takes it away either
    return fstat(descriptor, &about) != 0 || about.st_nlink > 0;
  }

  static void RemoveLeftOf(const std::string& target) {
    std::error_code ignored;
    std::filesystem::path place = std::filesystem::absolute(target, ignored);
    const std::string start = place.filename().string().append(Mark);
    for (const auto& entry : std::filesystem::directory_iterator(place.parent_path(), ignored)) {
      if (!entry.path().filename().string().starts_with(start)) continue;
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

  bool Write(std::string_view bytes) {
    while (!bytes.empty()) {
      ssize_t written = write(descriptor, bytes.data(), bytes.size());
      if (written < 0 && errno != EINTR) return false;
      if (written > 0) bytes.remove_prefix(written);
    }
    return true;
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
}  // namespace

static std::string HeadOf(const std::string& content) {
  ByteWriter head;
  head.Put(Version);
  head.Put(std::uint64_t(content.size()));
  head.Put(Checksum(Version, content));
  return std::string(Mark) + head.Take();
}

std::string PackDocument(const std::string& content) { return HeadOf(content) + content; }

// Also for those who may write everything: a file that nobody has the right to write is meant to stay as it is.
bool IsReadOnlyFile(const std::string& path) {
  struct stat about;
  return stat(path.c_str(), &about) == 0 && (!(about.st_mode & 0222) || access(path.c_str(), W_OK) != 0);
}

void WriteDocumentFile(const std::string& path, const std::string& content) {
  if (path.empty()) RefuseFile("CannotWrite", path);
  if (IsReadOnlyFile(path)) RefuseFile("ReadOnly", path);
  std::string target = RealPath(path);
  NewFile file(target);
  bool written = file.descriptor >= 0 && fchmod(file.descriptor, ModeFor(target)) == 0 && file.Write(HeadOf(content)) &&
                 file.Write(content) && file.Replace(target);
  if (!written) RefuseFile("CannotWrite", path);
}

static constexpr size_t HeadLength = Mark.size() + sizeof(std::uint32_t) + 2 * sizeof(std::uint64_t);

std::string ReadHead(const std::string& path) {
  std::string head(HeadLength, '\0');
  std::ifstream file(path, std::ios::binary);
  file.read(head.data(), HeadLength);
  head.resize(file.gcount());
  return head;
}

static std::string ReadAll(const std::string& path) {
  int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat about;
  if (descriptor < 0 || fstat(descriptor, &about) != 0 || !S_ISREG(about.st_mode)) {
    if (descriptor >= 0) close(descriptor);
    RefuseFile("CannotRead", path);
  }
  std::string bytes(about.st_size, '\0');
  size_t have = 0;
  for (ssize_t got; have < bytes.size() && (got = read(descriptor, &bytes[have], bytes.size() - have)) > 0;)
    have += got;
  close(descriptor);
  bytes.resize(have);
  return bytes;
}

std::string ReadDocumentFile(const std::string& path) {
  std::string bytes = ReadAll(path);
  if (!bytes.starts_with(Mark)) RefuseFile("NotADocument", path);
  if (bytes.size() < HeadLength) RefuseFile("Truncated", path);
  ByteReader head(std::string_view(bytes).substr(Mark.size()));
  auto version = head.Get<std::uint32_t>();
  if (version > Version) RefuseFile("NewerVersion", path);
  auto length = head.Get<std::uint64_t>(), sum = head.Get<std::uint64_t>();
  bytes.erase(0, HeadLength);
  if (bytes.size() < length) RefuseFile("Truncated", path);
  if (bytes.size() != length || Checksum(version, bytes) != sum) RefuseFile("Damaged", path);
  return bytes;
}
}  // namespace features

std::string features::Absolute(const QORUnicodeString& path) {
  if (path.IsEmpty()) return {};
  std::error_code ignored;
  auto whole = std::filesystem::absolute(qor::NativePath(path), ignored);  // else the name of a new file stays as it is
  return std::filesystem::weakly_canonical(whole, ignored).string();
}
