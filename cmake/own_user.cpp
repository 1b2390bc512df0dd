// Linked into tests and benchmarks: each run has settings, caches and temporary files of its own, gone at its end.
// Those of a test that starts itself again lie within its own, as such a second run ends without cleaning up.
#include <stdlib.h>

#include <filesystem>
#include <string>

namespace {
struct OwnUser {
  std::string folder = std::filesystem::temp_directory_path() / "test-user-XXXXXX";

  OwnUser() {
    if (!mkdtemp(folder.data())) return;
    setenv("QORUserPath", folder.c_str(), 1);
    std::string temporary = folder + "/tmp";
    std::filesystem::create_directory(temporary);
    setenv("TMPDIR", temporary.c_str(), 1);
  }

  ~OwnUser() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
} ownUser;
}  // namespace
