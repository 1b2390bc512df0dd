#include "system/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <fstream>

#include "system/at_load.h"
#include "system/environment.h"
#include "system/places.h"

namespace fs = std::filesystem;

// Where a file may not grow, whoever writes it tells so, as on a full disk. It ends no program.
QOR_AT_LOAD { std::signal(SIGXFSZ, SIG_IGN); };

// Whether the mark belongs to the name of something that is there, and parts no names.
static bool IsWithinName(const std::string& path, size_t mark) {
  for (size_t end = mark; end < path.size() && path[end] == '\\';) {
    end = std::min(path.find_first_of("/\\", end + 1), path.size());
    if (access(path.substr(0, end).c_str(), F_OK) == 0) return true;
  }
  return false;
}

// Paths may come from systems where this mark parts names. On this one names may hold it.
std::string qor::NativePath(const char* path) {
  std::string out = path ? path : "";
  for (size_t mark = out.find('\\'); mark != out.npos; mark = out.find('\\', mark + 1))
    if (!IsWithinName(out, mark)) out[mark] = '/';
  return out;
}

std::FILE* qor::OpenFile(const char* path, const char* mode) {
  return std::fopen(NativePath(path).c_str(), (std::string(mode) + "e").c_str());
}

std::string qor::ReadFile(const char* path) {
  if (FileSize(path) < 0) return {};
  std::ifstream file(NativePath(path), std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

long qor::FileSize(const char* path) {
  struct stat info;
  return stat(NativePath(path).c_str(), &info) == 0 && S_ISREG(info.st_mode) ? long(info.st_size) : -1;
}

std::string qor::FileState(const char* path) {
  struct stat info;
  if (stat(NativePath(path).c_str(), &info) != 0) return {};
  return std::to_string(info.st_size) + " " + std::to_string(info.st_mtim.tv_sec) + " " +
         std::to_string(info.st_mtim.tv_nsec);
}

int qor::IsDirectory(const char* path) {
  std::error_code failed;
  return fs::is_directory(NativePath(path), failed);
}

bool qor::IsSameSuffix(const std::string& a, const std::string& b) {
  return std::ranges::equal(a, b, [](char x, char y) { return std::tolower(x) == std::tolower(y); });
}

std::vector<std::string> qor::ListDirectory(const char* path) {
  std::vector<std::string> names;
  std::error_code failed;
  for (auto& entry : fs::directory_iterator(NativePath(path), failed)) names.push_back(entry.path().filename());
  std::sort(names.begin(), names.end());
  return names;
}

static constexpr const char* Separators = "/\\";

int QORMakePath(const char* directory, const char* name, QORString& path) {
  if (!directory || !name) return -1;
  std::string joined = directory;
  if (!joined.empty() && joined.find_last_of(Separators) != joined.size() - 1) joined += '/';
  path = joined + name;
  return 0;
}

int QORSplitPath(const char* path, QORString& directory, QORString& name) {
  if (!path) return -1;
  std::string whole = path;
  size_t last = whole.find_last_of(Separators);
  directory = last == whole.npos ? "" : whole.substr(0, std::max<size_t>(last, 1));  // the root stays "/"
  name = last == whole.npos ? whole : whole.substr(last + 1);
  return 0;
}

int QORFindPath(const char* name, const char* directories, QORString& found) {
  if (!name || !directories) return -1;
  std::string wanted = name, list = directories;
  if (wanted.find_first_of(Separators) == 0) wanted.erase(0, 1);
  for (size_t at = 0; at <= list.size();) {
    size_t end = std::min(list.find_first_of(";:", at), list.size());
    std::string path = list.substr(at, end - at) + "/" + wanted;
    if (end > at && QORFileAccess(path.c_str(), QORFileExists) == 0) {
      found = path;
      return 0;
    }
    at = end + 1;
  }
  return -1;
}

int QORGetTempDirectory(QORString& directory) {
  std::error_code failed;
  directory = fs::temp_directory_path(failed).string();
  return failed ? -1 : 0;
}

int QORCreateDirectory(const char* path) { return mkdir(qor::NativePath(path).c_str(), 0777); }

int QORDeleteDirectory(const char* path) { return rmdir(qor::NativePath(path).c_str()); }

int QORDeleteFile(const char* path) { return unlink(qor::NativePath(path).c_str()); }

int QORRenameFile(const char* from, const char* to) {
  return std::rename(qor::NativePath(from).c_str(), qor::NativePath(to).c_str());
}

int QORFileAccess(const char* path, int mode) { return access(qor::NativePath(path).c_str(), mode); }

// The name of a cached file: "<source>-<state>.<suffix>", both parts hashed. Empty when there is no source.
struct Cached {
  std::string source, state;

  explicit Cached(const char* path) {
    std::error_code failed;
    fs::path whole = fs::canonical(qor::NativePath(path), failed);
    const std::string written = qor::FileState(path);
    if (failed || written.empty()) return;
    auto hash = [](const std::string& text) { return std::to_string(std::hash<std::string>{}(text)); };
    source = hash(whole) + "-";
    state = hash(written);
  }

  std::string Path(const char* suffix) const { return qor::UserFolder("cache") + "/" + source + state + "." + suffix; }
};

int OpenToReadInCache(const char* source, const char* suffix, QORString& path, int& found) {
  Cached cached(source);
  found = 0;
  if (cached.source.empty()) return -1;
  path = cached.Path(suffix);
  found = qor::FileSize(path) >= 0;
  return 0;
}

int OpenToWriteInCache(const char* source, const char* suffix, QORString& path) {
  Cached cached(source);
  if (cached.source.empty()) return -1;
  path = cached.Path(suffix);
  std::string folder = qor::UserFolder("cache"), ending = std::string(".") + suffix;
  for (const std::string& name : qor::ListDirectory(folder.c_str()))  // of earlier states of the source
    if (name.starts_with(cached.source) && name.ends_with(ending)) QORDeleteFile((folder + "/" + name).c_str());
  return 0;
}

int QORCacheManager::SaveCache(const char* suffix, int) {
  std::string folder = qor::UserFolder("cache"), ending = std::string(".") + suffix;
  for (const std::string& name : qor::ListDirectory(folder.c_str())) {
    if (!name.ends_with(ending)) continue;
    int file = open((folder + "/" + name).c_str(), O_RDONLY | O_CLOEXEC);
    bool done = file >= 0 && fsync(file) == 0;
    if (file >= 0) close(file);
    if (!done) return -1;
  }
  return 0;
}
