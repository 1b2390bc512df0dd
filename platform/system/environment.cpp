#include "system/environment.h"

#include <cstdlib>

const char* QORGetEnv(const char* name) { return std::getenv(name); }

int QORGetEnvValue(const char* name, QORString* value) {
  const char* found = std::getenv(name);
  if (found && value) *value = found;
  return found != nullptr;
}

int QORPutEnv(const char* assignment) {
  std::string text = assignment ? assignment : "";
  size_t equals = text.find('=');
  if (equals == 0 || equals == text.npos) return -1;
  std::string name = text.substr(0, equals), value = text.substr(equals + 1);
  return value.empty() ? unsetenv(name.c_str()) : setenv(name.c_str(), value.c_str(), 1);
}
