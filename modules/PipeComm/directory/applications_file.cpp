#include "PipeComm/directory/applications_file.h"

#include <algorithm>
#include <cstddef>
#include <vector>

#include "PipeComm/directory/RecordFile.h"
#include "PipeComm/traces.h"
#include "system/environment.h"
#include "system/files.h"

namespace qor::xco {
namespace {
using shared_files::For;

constexpr RecordLayout Long{sizeof(fcorec), sizeof(NameBlock), offsetof(fcorec, host), offsetof(fcorec, port), true};
constexpr RecordLayout OlderLong{Long.size, Long.namesSize, Long.hostAt, Long.portAt, false};
constexpr RecordLayout OlderShort{sizeof(fcorec_416), 8, offsetof(fcorec_416, host), offsetof(fcorec_416, port), false};

// The user's file and, where there is one, the shared file of one generation.
class FilePair {
 public:
  FilePair(const char* suffix, RecordFile ofUser, const char* sharedVariable, const RecordLayout& sharedLayout,
           std::FILE* lockLog)
      : suffix(suffix), files{ofUser} {
    if (const char* path = QORGetEnv(sharedVariable))
      files.push_back({path, {sharedLayout, For::UsersOfFolder, false}, lockLog});
  }

  int Open(int& count);
  int Close(int mode);
  int Find(int& which, NameBlock&, std::string& host, int next, int& mark);
  int Write(int which, const NameBlock&, const std::string& host, int port, int mark);
  int Clean(int which, int port, const std::string& host);
  int Sweep(bool deleteEmpty);

 private:
  bool Takes(int which) const {
    return files[0].IsOpen() && which >= UserFile && which <= BothFiles && (which != SharedFile || files.size() == 2);
  }

  // Their numbers, from 1.
  std::vector<int> OpenFiles(int which) const {
    std::vector<int> chosen;
    for (int number = 1; number <= int(files.size()); ++number)
      if (which & number && files[number - 1].IsOpen()) chosen.push_back(number);
    return chosen;
  }

  std::string Message(const std::string& operation, const char* call) const {
    return operation + suffix + (operation == "fcoclnr" ? "-> " : " -> ") + call + "()";
  }

  int Fail(const char* operation, const char* call, int code) {
    SystemError(Message(operation, call));
    Close(AndClose);
    return code;
  }
  template <class Chooses, class Alive>
  int EraseStale(const char* operation, RecordFile&, Chooses, Alive);
  int SweepFile(int number, bool deleteEmpty);

  std::string suffix;
  std::vector<RecordFile> files;
  int nextSlot[2] = {0, 0};
};

int FilePair::Open(int& count) {
  count = int(files.size());
  for (RecordFile& file : files) {
    RecordFile::Locking outcome = file.OpenAndLock();
    if (outcome == RecordFile::Locked) continue;
    bool always = outcome == RecordFile::NotLocked && &file != &files[0] && suffix.empty();
    (always ? SystemErrorAlways : SystemError)(Message("fcoopn", outcome == RecordFile::NotOpened ? "open" : "fcntl"));
    return outcome;
  }
  return 0;
}

// Whatever is wrong with one file, the other is unlocked: else every other process would wait for ever.
int FilePair::Close(int mode) {
  if (mode != KeepOpen && mode != AndClose) return -1;
  int result = 0;
  for (RecordFile& file : files) {
    int status = !file.IsOpen() ? -1 : !file.Unlock() ? -2 : mode == AndClose && !file.Close() ? -3 : 0;
    if (status < -1) SystemError(Message("fcoclo", status == -2 ? "fcntl" : "close"));
    if (status == -2) file.Close();
    if (result == 0) result = status;
  }
  return result;
}

int FilePair::Find(int& which, NameBlock& names, std::string& host, int next, int& mark) {
  if (!Takes(which) || (next != 0 && next != 1)) return -1;
  if (!next) {
    nextSlot[0] = 0;
    nextSlot[1] = 0;
  }
  for (int number : OpenFiles(which)) {
    RecordFile& file = files[number - 1];
    StoredRecord record(file.Layout());
    for (int& slot = nextSlot[number - 1];; ++slot) {
      RecordFile::Reading reading = file.Read(slot, record);
      if (reading == RecordFile::Failed) return Fail("fcoli", "read", -2);
      if (reading == RecordFile::End) break;
      if (!record.HasName(names.name) || !record.IsOn(host) || record.Port() < 0) continue;
      if ((mark = file.FindMark(slot++)) < 0) return Fail("fcoli", "fcntl", -6);
      record.CopyNames(names);
      host = record.Host();
      which = number;
      return record.Port();
    }
  }
  return -4;
}

int FilePair::Write(int which, const NameBlock& names, const std::string& host, int port, int mark) {
  if (mark < 0 || mark > 2 || (which != UserFile && which != SharedFile) || OpenFiles(which).empty()) return -1;
  RecordFile& file = files[which - 1];
  int slot = 0;
  for (StoredRecord record(file.Layout());; ++slot) {
    RecordFile::Reading reading = file.Read(slot, record);
    if (reading == RecordFile::Failed) return Fail("fcowri", "read", -3);
    if (reading == RecordFile::End || record.IsFree()) break;
  }
  if (!file.Write(slot, {file.Layout(), names, host, port})) return Fail("fcowri", "write", -4);
  if (mark == 0 || file.SetMark(slot, mark)) return 0;
  Clean(which, port, host);
  return Fail("fcowri", "fcntl", -5);
}

// Of the records chosen, erases the stale ones and shows the slots of the others to "alive". -6 when there were such.
template <class Chooses, class Alive>
int FilePair::EraseStale(const char* operation, RecordFile& file, Chooses chooses, Alive alive) {
  int result = 0;
  StoredRecord record(file.Layout());
  for (int slot = 0;; ++slot) {
    RecordFile::Reading reading = file.Read(slot, record);
    if (reading == RecordFile::Failed) return Fail(operation, "read", -2);
    if (reading == RecordFile::End) return result;
    if (!chooses(record)) continue;
    int mark = file.FindMark(slot);
    if (mark < 0) return Fail(operation, "fcntl", -4);
    if (mark == 0 && !file.Write(slot, StoredRecord(file.Layout()))) return Fail(operation, "write", -3);
    if (mark > 0) {
      alive(slot);
      result = -6;
    }
  }
}

int FilePair::Clean(int which, int port, const std::string& host) {
  if (!Takes(which)) return -1;
  int result = 0;
  for (int number : OpenFiles(which)) {
    RecordFile& file = files[number - 1];
    int status = EraseStale(
        "fcocln", file, [&](const StoredRecord& record) { return record.Port() == port && record.IsOn(host); },
        [&](int slot) {
          if (number == UserFile && suffix.empty()) file.DropMarks(slot);
        });
    if (status != 0 && status != -6) return status;
    result = std::min(result, status);
  }
  return result;
}

void Tell(const char* format, const std::string& path = "") {
  if (format && TellsSystemErrors()) std::printf(format, path.c_str());
}

int FilePair::SweepFile(int number, bool deleteEmpty) {
  static constexpr struct {
    const char *erased, *alive, *untested, *empty;
  } textsOfFiles[] = {
      {nullptr, "Locked line \n", nullptr, "fcoclnr : please unlink %s! \n"},
      {"Already erased line \n", "Locked line ..\n", "Retour fcoclnr= -4\n", "fcoclnr : please unlink %s ! \n"}};

  const auto& texts = textsOfFiles[number - 1];
  RecordFile& file = files[number - 1];
  auto isUsed = [&](const StoredRecord& record) {
    if (record.Port() == 0) Tell(texts.erased);
    return record.Port() != 0;
  };
  int status = EraseStale("fcoclnr", file, isUsed, [&](int) { Tell(texts.alive); });
  if (status == -4 && number == SharedFile && !TellsSystemErrors()) SystemErrorAlways("fcoclnr-> fcntl()");
  if (status == -4) Tell(texts.untested);
  if (status == 0 && deleteEmpty) {
    Tell(texts.empty, file.Path());
    file.Delete();
  }
  return status;
}

int FilePair::Sweep(bool deleteEmpty) {
  int status = -1;
  for (int number : OpenFiles(BothFiles))
    if (status = SweepFile(number, deleteEmpty); status != 0 && status != -6) break;
  return status;
}

FilePair& Files() {
  static auto* files = [] {
    const char *given = QORGetEnv("zalvo_xc0_appli"), *home = QORGetEnv("HOME");
    std::string folder = home ? home : "/tmp", log = folder + "/FCO_LockDebug.dbg";
    std::FILE* lockLog =
        !given && QORFileAccess(log.c_str(), QORFileExists) == 0 ? OpenFile(log.c_str(), "a") : nullptr;
    RecordFile ofUser(given ? given : folder + "/.zalvo.appli", {Long, For::Owner, true}, lockLog);
    return new FilePair("", ofUser, "zalvo_xc0_multi", Long, lockLog);
  }();
  return *files;
}

FilePair& OlderFiles() {
  static auto* files = [] {
    const char* given = QORGetEnv("zalvo_xc0_appli_416");
    RecordFile ofUser(given ? given : "/tmp/.zalvo.appli", {OlderShort, For::Owner, false}, nullptr);
    return new FilePair("_416", ofUser, "zalvo_xc0_multi_416", OlderLong, nullptr);
  }();
  return *files;
}
}  // namespace

int fcoopn(int& count) { return Files().Open(count); }

int fcoclo(int mode) { return Files().Close(mode); }

int fcoli(int& which, NameBlock& names, std::string& host, int next, int& mark) {
  return Files().Find(which, names, host, next, mark);
}

int fcowri(int which, const NameBlock& names, const std::string& host, int port, int mark) {
  return Files().Write(which, names, host, port, mark);
}

int fcocln(int which, int port, const std::string& host) { return Files().Clean(which, port, host); }

int fcoclnr(int deleteEmpty) { return Files().Sweep(deleteEmpty == 1); }

int fcoopn_416(int& count) { return OlderFiles().Open(count); }

int fcoclo_416(int mode) { return OlderFiles().Close(mode); }

int fcoli_416(int& which, NameBlock& names, std::string& host, int next, int& mark) {
  return OlderFiles().Find(which, names, host, next, mark);
}

int fcowri_416(int which, const NameBlock& names, const std::string& host, int port, int mark) {
  return OlderFiles().Write(which, names, host, port, mark);
}

int fcocln_416(int which, int port, const std::string& host) { return OlderFiles().Clean(which, port, host); }
}  // namespace qor::xco
