#include "NumKit/services/QORProcessingLog.h"

#include <fstream>
#include <iostream>
#include <memory>
#include <vector>

#include "system/environment.h"

namespace {
struct Tag {
  const char* name;
  int depth;
};

// By number. Those behind have neither name nor depth.
constexpr Tag tags[30] = {{"Gen7Gen8Migration", 1},
                          {"References", 2},
                          {"ModelName", 3},
                          {"ReleaseLevel", 3},
                          {"Date", 3},
                          {"OS", 3},
                          {"CreateQORPart", 2},
                          {"OpenQORPart", 2},
                          {"OpenGen7Model", 2},
                          {"GetGen7Solid", 2},
                          {"CheckSolid", 2},
                          {"SpecTransfer", 2},
                          {"SpecSource", 3},
                          {"SpecTarget", 3},
                          {"ResultTransfer", 2},
                          {"SaveQORPartBeforeUpdate", 2},
                          {"Update", 2},
                          {"Build", 3},
                          {"SaveQORPartAfterUpdate", 2},
                          {"CompareVolumee", 2},
                          {"CompareArea", 2},
                          {"CompareGravityCenter", 2},
                          {"CloseGen7Model", 2},
                          {"CloseQORPart", 2},
                          {"End Session", 2},
                          {"Error", 3}};

struct Record {
  int tag;
  bool closing;
  std::vector<std::string> lines;
};

class Log : public QORProcessingLog {
 public:
  explicit Log(const std::string& path) : file(path), out(file ? static_cast<std::ostream&>(file) : std::cout) {}

  ~Log() override { PrintLast(); }

  void OpenTag(int tag, const char* text) override { BeginRecord(tag, false, text); }

  void CloseTag(int tag, const char* text) override { BeginRecord(tag, true, text); }

  void WriteElement(int tag, const QORString& message) override {
    OpenTag(tag, nullptr);
    AddMessage(message);
    CloseTag(tag, nullptr);
  }

  void AddMessage(const QORString& message) override {
    if (!records.empty()) records.back().lines.push_back(message.Characters());
  }

  void PrintAll() override {
    for (const Record& record : records) {
      Print(record);
      out << std::endl;
    }
    out << std::endl;
  }

 private:
  void BeginRecord(int tag, bool closing, const char* text) {
    if (tag < 0 || tag >= 30) return;
    PrintLast();
    records.push_back({tag, closing, {}});
    if (text) records.back().lines.push_back(text);
  }

  void PrintLast() {
    if (!records.empty()) Print(records.back());
  }

  void Print(const Record& record) {
    const Tag& tag = tags[record.tag];
    std::string indent(4 * std::max(tag.depth, 1), ' ');
    std::string mark = !tag.name ? "" : std::string(record.closing ? "</" : "<") + tag.name + ">";
    if (!record.closing) out << "\n" << indent << mark << "\n";
    for (const std::string& line : record.lines) out << "    " << indent << line << "\n";
    if (record.closing) out << indent << mark << "\n";
    out.flush();
  }

  std::ofstream file;
  std::ostream& out;
  std::vector<Record> records;
};

std::unique_ptr<Log>& Current() {
  static std::unique_ptr<Log> log;
  return log;
}
}  // namespace

QORProcessingLog* CreateProcessingLog(const char*, const char* fileName) {
  RemoveProcessingLog();
  const char* folder = QORGetEnv("BXL_TSR_OUT");
  Current() = std::make_unique<Log>((folder ? folder + std::string("/") : "") + (fileName ? fileName : ""));
  return GetProcessingLog();
}

QORProcessingLog* GetProcessingLog() { return Current().get(); }

void RemoveProcessingLog() { Current().reset(); }
