#include "CellImport/documents/converters.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <optional>

#include "ForeignPrefs/foreign_settings.h"
#include "system/environment.h"
#include "system/files.h"

// ---- started with what they read of the environment

namespace {
// A variable that has another value for a while.
class Lent {
 public:
  Lent(const char* name, const std::string& value) : name(name) {
    if (const char* before = QORGetEnv(name)) old = before;
    QORPutEnv((this->name + "=" + value).c_str());
  }

  ~Lent() { QORPutEnv((name + "=" + old).c_str()); }

 private:
  std::string name, old;
};
}  // namespace

static std::string MakeReport(const std::string& folder, const char* subject) {
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
  auto report = std::filesystem::path(folder) / (std::filesystem::path(subject).filename().string() + ".txt");
  std::filesystem::remove(report, ignored);
  return report;
}

QORLibStatus RmxStartProcess(const char* program, char* const* arguments, int wait, int* process, int* exitStatus,
                             const char* subject) {
  std::optional<Lent> report;
  if (const char* folder = QORGetEnv("QORReport"); folder && *folder)
    report.emplace("NOVUXOUTPUT", MakeReport(folder, subject));
  return QORStartProcess(program, arguments, wait, process, exitStatus);
}

namespace converters {
Result Run(const std::vector<std::string>& arguments, const std::string& subject) {
  constexpr int killed = 128;  // and above
  std::vector<char*> pointers;
  for (const std::string& argument : arguments) pointers.push_back(const_cast<char*>(argument.c_str()));
  pointers.push_back(nullptr);
  int process = 0, status = 0;
  QORLibStatus started = RmxStartProcess(pointers[0], pointers.data(), 1, &process, &status, subject.c_str());
  return {started == QORLibSuccess && status < killed, status};
}

bool IsCacheActive() {
  int active = 0;
  QORSettingRepository::GetRepository("ZALVOGen8Cache")->ReadSetting("CacheActivation", &active, 1);
  return active == 1;
}

// ---- names

std::string PlainName(const std::string& path, const std::vector<std::string>& suffixes, const char* newSuffix) {
  std::filesystem::path name = std::filesystem::path(path).filename();
  auto isSuffix = [&] {
    std::string extension = name.extension().string();
    return !extension.empty() && std::ranges::find(suffixes, extension.substr(1)) != suffixes.end();
  };
  if (!isSuffix()) name.replace_extension();  // a version
  return name.replace_extension(newSuffix);
}

std::string TemporaryName(const std::string& path, const std::vector<std::string>& suffixes, const char* newSuffix) {
  auto made = std::filesystem::path(foreign::TemporaryFolder()) / PlainName(path, suffixes, newSuffix);
  std::error_code ignored;
  std::filesystem::remove(made, ignored);
  return made;
}
}  // namespace converters

// ---- whose file it is

static std::string FirstLetters(const char* path, int count) {
  std::ifstream file(path);
  std::string letters;
  for (char letter; int(letters.size()) < count && file >> letter;) letters += letter;
  return letters;
}

int IsProEFile(const char* path) { return FirstLetters(path, 4) == "#UGC"; }

int IsUGFile(const char* path) {
  std::string letters = FirstLetters(path, 5);
  return letters.size() == 5 && letters.substr(1) == "UGII";
}
