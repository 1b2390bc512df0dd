#include "window/run.h"

#include <cstdio>
#include <cstdlib>

#include "window/Desk.h"

// The toolkit would end the whole program without one.
static bool HasScreen() {
  for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "QT_QPA_PLATFORM"})
    if (const char* value = std::getenv(name); value && *value) return true;
  return false;
}

int RunWindows() {
  if (HasScreen()) return qor::Desk().Run();
  std::fprintf(stderr, "error: there is no screen here: neither DISPLAY nor WAYLAND_DISPLAY is set\n");
  return 1;
}
