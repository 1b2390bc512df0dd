#pragma once
// One turn at the applications files: they are locked while it lives, and other processes wait.
#include <vector>

#include "PipeComm/Name.h"
#include "PipeComm/directory/applications_file.h"

namespace qor::xco {
enum class Generation { Current, Older };

struct LiveRecord {
  NameBlock names;
  std::string host;
  int port, file;
};

class Pass {
 public:
  explicit Pass(Generation = Generation::Current);

  ~Pass() { End(); }

  Pass(const Pass&) = delete;

  bool IsOpen() const { return open; }

  std::vector<LiveRecord> Find(const Name&, int which);  // in the order of the files
  bool Write(int which, const NameBlock&, const std::string& host, int port, int mark);
  void Erase(int which, int port, const std::string& host);
  bool End();

 private:
  struct Files;
  static Files& FilesOf(Generation);

  Files& files;
  bool open = false, ended = false;
};
}  // namespace qor::xco
