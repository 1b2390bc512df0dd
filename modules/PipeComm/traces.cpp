#include "PipeComm/traces.h"

#include <algorithm>
#include <cerrno>
#include <cstdarg>
#include <cstdio>

#include "system/files.h"
#include "system/locks.h"

namespace qor::xco {
static bool tracing = false;
static std::FILE* file = nullptr;
static int (*redirected)(const char*) = nullptr;

static void Write(const char* line) {
  int reason = errno;
  if (redirected) {
    redirected(line);
  } else if (file) {
    std::fputs(line, file);
    std::fflush(file);
  }
  errno = reason;
}

void StartTraces() {
  if (QORFileAccess("XCO_Debug.dbg", QORFileReadable) != 0) return;
  // Appends, since programs that are started in the same directory write there too.
  if (std::FILE* emptied = OpenFile("xco_traces.out", "w")) std::fclose(emptied);
  file = OpenFile("xco_traces.out", "a");
  SetTracing(true);
}

bool IsTracing() { return tracing; }

void SetTracing(bool on) {
  tracing = on;
  SetLockTrace(on ? Write : nullptr);
}

void RedirectTraces(int (*takeLine)(const char*)) { redirected = takeLine; }

void Trace(const char* format, ...) {
  if (!tracing) return;
  char line[1024];
  std::va_list values;
  va_start(values, format);
  std::vsnprintf(line, sizeof line, format, values);
  va_end(values);
  Write(line);
}

int Traced(const char* heading, int status, std::span<const StatusText> texts) {
  if (!tracing) return status;
  auto found = std::ranges::find(texts, status, &StatusText::status);
  Trace(heading, ProcessNumber(), status);
  Write(found == texts.end() ? "\n" : found->text);
  return status;
}

bool TellsSystemErrors() {
  static const bool on = [] {
    int reason = errno;
    bool found = QORFileAccess("PARALAPI", QORFileExists) == 0;
    errno = reason;
    return found;
  }();
  return on;
}

void SystemError(const std::string& what) {
  if (TellsSystemErrors()) SystemErrorAlways(what);
}

void SystemErrorAlways(const std::string& what) {
  int reason = errno;
  std::perror(what.c_str());
  errno = reason;
}
}  // namespace qor::xco
