// Linked into tests and benchmarks: each run has settings and caches of its own, empty at its start.
#include <stdlib.h>

#include <filesystem>

namespace {
struct OwnUser {
  char folder[24] = "/tmp/test-user-XXXXXX";

  OwnUser() {
    if (mkdtemp(folder)) setenv("QORUserPath", folder, 1);
  }

  ~OwnUser() {
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }
} ownUser;
}  // namespace
