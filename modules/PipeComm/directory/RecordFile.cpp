#include "PipeComm/directory/RecordFile.h"

#include <algorithm>
#include <cstring>
#include <ctime>
#include <utility>

#include "PipeComm/Name.h"
#include "PipeComm/traces.h"
#include "system/files.h"
#include "system/locks.h"

namespace qor::xco {
StoredRecord::StoredRecord(const RecordLayout& layout, const NameBlock& names, const std::string& host, int port)
    : layout(layout) {
  std::memcpy(bytes.data(), &names, layout.namesSize);
  host.copy(&bytes[layout.hostAt], sizeof(HostBlock) - 1);
  char* number = &bytes[layout.portAt];
  BytesOf(BigEndian(port)).copy(number, 4);
  if (!layout.bigEndian) std::reverse(number, number + 4);
}

bool StoredRecord::HasName(const char* name) const {
  if (layout.namesSize == Name::Size) return Name(name) == Name(bytes.data());
  return TextIn(name, Name::Size) == TextIn(bytes.data(), Name::Size);
}

void StoredRecord::CopyNames(NameBlock& names) const { std::memcpy(&names, bytes.data(), layout.namesSize); }

std::string StoredRecord::Host() const { return std::string(TextIn(&bytes[layout.hostAt], sizeof(HostBlock))); }

int StoredRecord::Port() const {
  BigEndian port;
  char* number = reinterpret_cast<char*>(&port);
  std::copy_n(&bytes[layout.portAt], 4, number);
  if (!layout.bigEndian) std::reverse(number, number + 4);
  return port;
}

static bool LockByte(int descriptor, slmflock::Command command, slmflock::Type type, int offset) {
  slmflock request{type, 0, offset, 1};
  return slmfcntl(descriptor, command, &request) == 0;
}

RecordFile::Locking RecordFile::OpenAndLock() {
  // The one before may have deleted the file while this process waited: what is written there nobody would find.
  for (;; Close()) {
    if (!IsOpen()) descriptor = shared_files::Open(path.c_str(), kind.users);
    if (!IsOpen()) return NotOpened;
    if (!LockByte(descriptor, slmflock::SetWaiting, slmflock::Exclusive, 0)) {
      Log("%d-Lock failure[%d-%s] /%s");
      Close();
      return NotLocked;
    }
    if (shared_files::IsAt(descriptor, path.c_str())) {
      Log("%d-Locked[%d-%s] /%s");
      return Locked;
    }
  }
}

bool RecordFile::Unlock() {
  Log("%d-Unlocked[%d-%s] /%s");
  return LockByte(descriptor, slmflock::Set, slmflock::Unlocked, 0);
}

bool RecordFile::Close() {
  if (std::exchange(deleted, false)) Trace("[%d]fcoclo -> destroy file %s\n", ProcessNumber(), path.c_str());
  return !IsOpen() || shared_files::Close(std::exchange(descriptor, -1)) == 0;
}

// Once is enough, and a second time, after the lock is gone, might hit the new file of another process.
void RecordFile::Delete() {
  if (!deleted) deleted = QORDeleteFile(path.c_str()) == 0;
}

RecordFile::Reading RecordFile::Read(int slot, StoredRecord& record) const {
  long count = shared_files::Read(descriptor, long(slot) * kind.layout.size, record.bytes.data(), kind.layout.size);
  return count < 0 ? Failed : count < kind.layout.size ? End : Found;
}

bool RecordFile::Write(int slot, const StoredRecord& record) {
  return shared_files::Write(descriptor, long(slot) * kind.layout.size, record.bytes.data(), kind.layout.size) == 0;
}

int RecordFile::FindMark(int slot) const {
  for (int mark : {1, 2}) {
    slmflock request{slmflock::Exclusive, 0, MarkAt(slot, mark), 1};
    if (slmfcntl(descriptor, slmflock::Test, &request) != 0) return -1;
    if (request.l_type != slmflock::Unlocked) return mark;
  }
  return 0;
}

bool RecordFile::SetMark(int slot, int mark) {
  return LockByte(descriptor, slmflock::Set, kind.sharedMarks ? slmflock::Shared : slmflock::Exclusive,
                  MarkAt(slot, mark));
}

void RecordFile::DropMarks(int slot) {
  for (int mark : {1, 2}) LockByte(descriptor, slmflock::Set, slmflock::Unlocked, MarkAt(slot, mark));
}

void RecordFile::Log(const char* format) const {
  if (!lockLog) return;
  std::time_t now = std::time(nullptr);
  std::fprintf(lockLog, format, ProcessNumber(), descriptor, path.c_str(), std::ctime(&now));
  std::fflush(lockLog);
}
}  // namespace qor::xco
