#pragma once
// What the library tells developers. Two files in the working directory switch it on: "XCO_Debug.dbg" the traces, which
// go to "xco_traces.out", and "PARALAPI" the messages of failed system calls.
#include <span>
#include <string>

#include "system/processes.h"

namespace qor::xco {
void StartTraces();
bool IsTracing();
void SetTracing(bool on);
void RedirectTraces(int (*takeLine)(const char*));  // instead of the file
[[gnu::format(printf, 1, 2)]] void Trace(const char* format, ...);

// Traces the heading, which takes process and status, and then the text of the status. Answers the status.
struct StatusText {
  int status;
  const char* text;
};

int Traced(const char* heading, int status, std::span<const StatusText>);

bool TellsSystemErrors();
// "operation -> call()", followed by what errno says, which stays as it is.
void SystemError(const std::string& what);
void SystemErrorAlways(const std::string& what);
}  // namespace qor::xco
