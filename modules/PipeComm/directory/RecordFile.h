#pragma once
// One applications file: its records, its lock and its marks.
#include <array>
#include <cstdio>
#include <string>

#include "PipeComm/directory/records.h"
#include "system/shared_files.h"

namespace qor::xco {
struct RecordLayout {
  int size, namesSize, hostAt, portAt;
  bool bigEndian;
};

class StoredRecord {
 public:
  explicit StoredRecord(const RecordLayout& layout) : layout(layout) {}  // free

  StoredRecord(const RecordLayout&, const NameBlock&, const std::string& host, int port);

  bool IsFree() const { return bytes == decltype(bytes){}; }

  bool HasName(const char* name) const;

  bool IsOn(const std::string& host) const { return host.empty() || host == Host(); }

  void CopyNames(NameBlock&) const;  // as much as it has
  std::string Host() const;
  int Port() const;

 private:
  friend class RecordFile;
  RecordLayout layout;
  std::array<char, sizeof(fcorec)> bytes{};
};

class RecordFile {
 public:
  struct Kind {
    RecordLayout layout;
    shared_files::For users;
    bool sharedMarks;
  };

  RecordFile(std::string path, const Kind& kind, std::FILE* lockLog) : path(path), kind(kind), lockLog(lockLog) {}

  const std::string& Path() const { return path; }

  const RecordLayout& Layout() const { return kind.layout; }

  bool IsOpen() const { return descriptor >= 0; }

  enum Locking { Locked = 0, NotOpened = -2, NotLocked = -3 };

  Locking OpenAndLock();
  bool Unlock();
  bool Close();
  void Delete();  // while it is locked

  // Slots count from 0. A record that its writer did not finish is the end of the file, and gets overwritten.
  enum Reading { Failed, End, Found };

  Reading Read(int slot, StoredRecord&) const;
  bool Write(int slot, const StoredRecord&);

  int FindMark(int slot) const;  // 1, 2, 0 none, -1 failure
  bool SetMark(int slot, int mark);
  void DropMarks(int slot);

 private:
  int MarkAt(int slot, int mark) const { return slot * kind.layout.size + 2 * mark; }

  void Log(const char* format) const;

  std::string path;
  Kind kind;
  std::FILE* lockLog;
  int descriptor = -1;
  bool deleted = false;
};
}  // namespace qor::xco
