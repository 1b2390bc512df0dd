#include "features/documents/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <filesystem>

#include "features/documents/bytes.h"
#include "system/errors.h"
#include "system/files.h"
#include "system/whole_files.h"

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

static std::string HeadOf(const std::string& content) {
  ByteWriter head;
  head.Put(Version);
  head.Put(std::uint64_t(content.size()));
  head.Put(Checksum(Version, content));
  return std::string(Mark) + head.Take();
}

std::string PackDocument(const std::string& content) { return HeadOf(content) + content; }

void WriteDocumentFile(const std::string& path, const std::string& content) {
  if (path.empty()) RefuseFile("CannotWrite", path);
  if (!qor::ReplaceFile(path, {HeadOf(content), content})) RefuseFile("CannotWrite", path);
}

static constexpr size_t HeadLength = Mark.size() + sizeof(std::uint32_t) + 2 * sizeof(std::uint64_t);

namespace {
// Only regular files are read: others may have no end, or wait for somebody to write into them.
class Input {
 public:
  explicit Input(const std::string& path) : descriptor(open(path.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC)) {
    struct stat about;
    isFile = descriptor >= 0 && fstat(descriptor, &about) == 0 && S_ISREG(about.st_mode);
    if (isFile) left = std::uint64_t(about.st_size);
  }

  ~Input() {
    if (descriptor >= 0) close(descriptor);
  }

  Input(const Input&) = delete;

  std::string Read(std::uint64_t most) {
    std::string bytes(std::min(most, left), '\0');
    size_t have = 0;
    for (ssize_t got; have < bytes.size() && (got = read(descriptor, &bytes[have], bytes.size() - have)) > 0;)
      have += got;
    bytes.resize(have);
    left -= have;
    return bytes;
  }

  bool isFile;
  std::uint64_t left = 0;  // bytes

 private:
  const int descriptor;
};
}  // namespace

std::string ReadHead(const std::string& path) { return Input(path).Read(HeadLength); }

std::string ReadDocumentFile(const std::string& path) {
  Input file(path);
  if (!file.isFile) RefuseFile("CannotRead", path);
  const std::string start = file.Read(HeadLength);  // before all the rest, which may be anything
  if (!start.starts_with(Mark)) RefuseFile("NotADocument", path);
  if (start.size() < HeadLength) RefuseFile("Truncated", path);
  ByteReader head(std::string_view(start).substr(Mark.size()));
  auto version = head.Get<std::uint32_t>();
  if (version > Version) RefuseFile("NewerVersion", path);
  auto length = head.Get<std::uint64_t>(), sum = head.Get<std::uint64_t>();
  if (file.left < length) RefuseFile("Truncated", path);
  if (file.left > length) RefuseFile("Damaged", path);
  std::string content = file.Read(length);
  if (Checksum(version, content) != sum) RefuseFile("Damaged", path);
  return content;
}
}  // namespace features

std::string features::Absolute(const QORUnicodeString& path) {
  if (path.IsEmpty()) return {};
  std::error_code ignored;
  auto whole = std::filesystem::absolute(qor::NativePath(path), ignored);  // else the name of a new file stays as it is
  return std::filesystem::weakly_canonical(whole, ignored).string();
}
