#include "system/traces.h"

#include <cstdio>
#include <cstring>
#include <deque>
#include <map>

#include "system/environment.h"

namespace {
struct Channel {
  std::string name, output;
  int* active;
};

struct Channels {
  std::deque<Channel> opened;           // by handle
  std::map<std::string, int> switches;  // by name: nodes never move, so their addresses hold
  std::map<std::string, FILE*> files;
  qor::TraceSink sink;
};

// Made on first use and never destroyed: other libraries trace while they are loaded and unloaded.
Channels& All() {
  static auto* all = new Channels;
  return *all;
}

int OnFromTheStart(const std::string& name) {
  const char* names = QORGetEnv("QORTraces");
  if (!names) return 0;
  std::string list = "," + std::string(names) + ",";
  return list == ",all," || list.find("," + name + ",") != list.npos;
}

FILE* Open(const std::string& output) {
  if (output.empty() || output == "STDERR") return stderr;
  if (output == "STDOUT") return stdout;
  auto [entry, isNew] = All().files.try_emplace(output, nullptr);
  if (isNew) entry->second = std::fopen(output.c_str(), "a");
  return entry->second ? entry->second : stderr;
}
}  // namespace

void qor::SetTraceSink(TraceSink sink) { All().sink = std::move(sink); }

int traopen(const char* name, int, int** holder, const char* output, int, const char*) {
  auto [entry, isNew] = All().switches.try_emplace(name, 0);
  if (isNew) entry->second = OnFromTheStart(name);
  if (holder) *holder = &entry->second;
  All().opened.push_back({name, output ? output : "", &entry->second});
  return int(All().opened.size()) - 1;
}

void traput(int handle, int, const char* text) {
  auto& all = All();
  if (handle < 0 || handle >= int(all.opened.size()) || !text) return;
  const Channel& channel = all.opened[handle];
  if (all.sink) return all.sink(channel.name.c_str(), text);
  std::fputs(text, Open(channel.output));
}

template <class Number>
static void PutNumber(int handle, int level, const char* text, const char* format, Number value, char end) {
  char number[64];
  std::snprintf(number, sizeof number, format, value);
  traput(handle, level, (std::string(text) + " " + number + end).c_str());
}

void _traputl(int handle, int level, const char* text, int value, char end) {
  PutNumber(handle, level, text, "%d", value, end);
}

void _traputx(int handle, int level, const char* text, long value, char end) {
  PutNumber(handle, level, text, "0x%lx", value, end);
}

void _traputf(int handle, int level, const char* text, float value, char end) {
  PutNumber(handle, level, text, "%g", double(value), end);
}

QORTrace::QORTrace(const char* name, const char* description, int mode, const char* output, int)
    : handle(traopen(name, mode, &active, output, mode, description)), level(mode) {}

void QORTrace::Put(const char* text) {
  if (*active) traput(handle, level, text);
}

int QORDevelopmentStage(int) { return QORGetEnv("QORDevelopment") != nullptr; }
