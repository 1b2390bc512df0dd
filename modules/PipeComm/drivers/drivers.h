#pragma once

// Libraries that bring another way to communicate. The program that loads one calls its entry and unloads it.

namespace qor::xco {
struct Driver {
  void *entry = nullptr, *library = nullptr;  // both null when it failed
};

Driver LoadDriver(const char* name);
int UnloadDriver(const Driver&);  // 0 when done, else 1
}  // namespace qor::xco
