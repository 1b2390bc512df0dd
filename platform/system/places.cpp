#include "system/places.h"

#include <dlfcn.h>

#include <filesystem>

#include "system/at_load.h"
#include "system/environment.h"

namespace fs = std::filesystem;

const std::string& qor::LibraryFolder() {
  static const auto* folder = [] {
    Dl_info place{};
    dladdr(reinterpret_cast<void*>(&LibraryFolder), &place);
    std::error_code failed;
    fs::path library = fs::canonical(place.dli_fname ? place.dli_fname : "", failed);
    return new std::string(failed ? "." : library.parent_path().string());
  }();
  return *folder;
}

const std::string& qor::ResourceFolder() {
  static const auto* folder = new std::string(fs::path(LibraryFolder()).parent_path() / "resources");
  return *folder;
}

// What came with the program lies there, unless the variable tells other folders: every program finds it.
QOR_AT_LOAD {
  if (!QORGetEnv("QORStartupPath")) QORPutEnv(("QORStartupPath=" + qor::ResourceFolder()).c_str());
};

std::string qor::UserFolder(const char* purpose) {
  const char* moved = QORGetEnv("QORUserPath");
  const char* home = QORGetEnv("HOME");
  fs::path folder = (moved ? fs::path(moved) : fs::path(home ? home : "/tmp") / ".mechanical-design") / purpose;
  std::error_code ignored;  // the first file that cannot be written tells
  fs::create_directories(folder, ignored);
  return folder;
}
