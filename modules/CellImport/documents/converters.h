#pragma once
// Programs of others that turn foreign files into ours.
#include <string>
#include <vector>

#include "system/processes.h"

// Starts the program and waits for it. With "QORReport" set it is told to report into that folder, in a file named
// after the subject.
QORLibStatus RmxStartProcess(const char* program, char* const* arguments, int wait, int* process, int* exitStatus,
                             const char* subject);

namespace converters {
struct Result {
  bool hasRun = false;  // to its own end: it was found, and nobody killed it
  int status = 0;
};

Result Run(const std::vector<std::string>& arguments, const std::string& subject);

bool IsCacheActive();

// For files whose suffix may be followed by a version, as in "part.prt.3": the same name in the folder for temporary
// files, with another suffix. No file of that name is there any more.
std::string TemporaryName(const std::string& path, const std::vector<std::string>& suffixes, const char* newSuffix);
std::string PlainName(const std::string& path, const std::vector<std::string>& suffixes, const char* newSuffix);
}  // namespace converters

int IsProEFile(const char* path);
int IsUGFile(const char* path);
