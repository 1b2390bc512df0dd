#include "system/environment.h"

#include <pwd.h>
#include <unistd.h>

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

std::string qor::UserName() {
  passwd entry{}, *found = nullptr;
  char texts[4096];
  getpwuid_r(getuid(), &entry, texts, sizeof texts, &found);
  return found ? found->pw_name : std::to_string(getuid());
}

unsigned int qor::LocaleNumber() {
  static constexpr struct {
    std::string_view language;
    unsigned int number;
  } numbers[] = {
      {"zh_TW", 0x0404}, {"pt_BR", 0x0416}, {"cs", 0x0405}, {"de", 0x0407}, {"es", 0x040A}, {"fr", 0x040C},
      {"hu", 0x040E},    {"it", 0x0410},    {"ja", 0x0411}, {"ko", 0x0412}, {"nl", 0x0413}, {"pl", 0x0415},
      {"pt", 0x0816},    {"ru", 0x0419},    {"sv", 0x041D}, {"tr", 0x041F}, {"zh", 0x0804},
  };

  const char* set = QORGetEnv("LANG");
  for (auto& [language, number] : numbers)
    if (std::string_view(set ? set : "").starts_with(language)) return number;
  return 0x0409;
}
