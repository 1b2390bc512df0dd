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
  if (qor::IsReadOnlyFile(path)) RefuseFile("ReadOnly", path);
  if (!qor::ReplaceFile(path, {HeadOf(content), content})) RefuseFile("CannotWrite", path);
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
