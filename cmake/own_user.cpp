// Linked into tests and benchmarks: each run has settings, caches and temporary files of its own, gone at its end.
#include <stdlib.h>

#include <filesystem>

namespace {
struct OwnUser {
  char folder[24] = "/tmp/test-user-XXXXXX";

  OwnUser() {
    if (!mkdtemp(folder)) return;
    setenv("QORUserPath", folder, 1);
    std::string temporary = std::string(folder) + "/tmp";
    std::filesystem::create_directory(temporary);
    setenv("TMPDIR", temporary.c_str(), 1);
  }

  ~OwnUser() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
} ownUser;
}  // namespace
