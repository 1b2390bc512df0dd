// Linked into the program and into benchmarks. An update gives back as much memory as the next one needs: handed to the
// system and fetched again each time, it took longer than the work. So freed blocks below 32 MB stay with the process,
// which returns them once more than 256 MB lie free at its end.
#include <malloc.h>

namespace {
struct KeptMemory {
  KeptMemory() {
    constexpr int MB = 1 << 20;
    mallopt(M_TOP_PAD, 16 * MB);
    mallopt(M_TRIM_THRESHOLD, 256 * MB);
    mallopt(M_MMAP_THRESHOLD, 32 * MB);
  }
} keptMemory;
}  // namespace
