#include "PipeComm/directory/Pass.h"

#include <utility>

namespace qor::xco {
struct Pass::Files {
  decltype(fcoopn)* open;
  decltype(fcoclo)* close;
  decltype(fcoli)* find;
  decltype(fcowri)* write;
  decltype(fcocln)* clean;
  bool marked = false;  // closing them would end the declarations of this process
};

Pass::Files& Pass::FilesOf(Generation generation) {
  static Files current{fcoopn, fcoclo, fcoli, fcowri, fcocln};
  static Files older{fcoopn_416, fcoclo_416, fcoli_416, fcowri_416, fcocln_416};
  return generation == Generation::Current ? current : older;
}

Pass::Pass(Generation generation) : files(FilesOf(generation)) {
  int count = 0;
  open = files.open(count) == 0;
}

std::vector<LiveRecord> Pass::Find(const Name& name, int which) {
  std::vector<LiveRecord> found;
  for (int next = 0, mark = 0; open; next = 1) {
    LiveRecord record{{}, "", 0, which};
    name.CopyTo(record.names.name);
    record.port = files.find(record.file, record.names, record.host, next, mark);
    if (record.port < 0) break;
    if (mark) found.push_back(record);
  }
  return found;
}

bool Pass::Write(int which, const NameBlock& names, const std::string& host, int port, int mark) {
  if (!open || files.write(which, names, host, port, mark) != 0) return false;
  return files.marked = true;
}

void Pass::Erase(int which, int port, const std::string& host) {
  if (open) files.clean(which, port, host);
}

// Also after a failed opening, which may have locked the first file.
bool Pass::End() {
  open = false;
  return std::exchange(ended, true) || files.close(files.marked ? KeepOpen : AndClose) == 0;
}
}  // namespace qor::xco
