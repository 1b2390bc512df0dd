#include "PipeComm/drivers/drivers.h"

#include <cerrno>
#include <cstdio>

#include "PipeComm/traces.h"

namespace qor::xco {
Driver LoadDriver(const char* name) {
  constexpr char EntryName[] = "QORXcoNewDriver";
  std::string file = std::string(name) + ".dll";
  void* library = OpenLibrary(file.c_str());
  if (!library) {
    if (IsTracing()) std::fprintf(stderr, "Can't open library %s\n--> error = %d\n", file.c_str(), ENOENT);
    return {};
  }
  if (void* entry = FindEntry(library, EntryName)) return {entry, library};
  CloseLibrary(library);
  if (IsTracing()) std::fprintf(stderr, "Invalid Symbol %s in DLL\n", EntryName);
  return {};
}

int UnloadDriver(const Driver& driver) { return !driver.library || CloseLibrary(driver.library) != 0; }
}  // namespace qor::xco
