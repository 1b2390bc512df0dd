#include "NumKit/services/QORMathStream.h"

#include <algorithm>
#include <cstring>

#include "NumKit/services/QORMathStreamTrace.h"
#include "NumKit/services/QORZRKOutput.h"

static constexpr unsigned step = 50000;

template <class T>
static void Turn(T& value) {
  char* bytes = reinterpret_cast<char*>(&value);
  std::reverse(bytes, bytes + sizeof value);
}

void QORMathStream::ConvertDouble(double& value) { Turn(value); }

void QORMathStream::ConvertFloat(float& value) { Turn(value); }

void QORMathStream::ConvertLong(std::int32_t& value) { Turn(value); }

void QORMathStream::ConvertULong(std::uint32_t& value) { Turn(value); }

void QORMathStream::ConvertShort(std::int16_t& value) { Turn(value); }

// ---- life

QORMathStream::QORMathStream(unsigned size) : owned(new char[size]), buffer(owned.get()), capacity(size) {
  if (_ZRKStreamTracesOn) new QORMathStreamTrace(this);
}

QORMathStream::QORMathStream(void* data, unsigned bytes, int copy)
    : buffer(static_cast<char*>(data)), length(bytes), capacity(bytes) {
  if (copy) {
    owned.reset(new char[bytes]);
    buffer = std::copy_n(buffer, bytes, owned.get()) - bytes;
  }
  if (_ZRKStreamTracesOn) new QORMathStreamTrace(this);
}

QORMathStream::QORMathStream(const QORMathStream& other) : QORMathStream(other.capacity) { *this = other; }

QORMathStream& QORMathStream::operator=(const QORMathStream& other) {
  if (this == &other) return *this;
  owned.reset(new char[other.capacity]);
  std::copy_n(other.buffer, other.length, buffer = owned.get());
  length = other.length;
  capacity = other.capacity;
  position = other.position;
  conversion = other.conversion;
  checkLinks = other.checkLinks;
  linkCount = other.linkCount;
  linkMode = other.linkMode;
  version = other.version;
  return *this;
}

QORMathStream::~QORMathStream() { delete QORMathStreamTrace::Get(this); }

// Grows by whole steps; bytes of the caller are left behind as they are.
void QORMathStream::Reallocate(unsigned needed) {
  unsigned size = capacity + (needed > capacity ? (needed - capacity) / step * step : 0) + step;
  std::unique_ptr<char[]> bigger(new char[size]);
  std::copy_n(buffer, length, bigger.get());
  bigger[size - 1] = 0;
  owned = std::move(bigger);
  buffer = owned.get();
  capacity = size;
}

// ---- links and traces

int QORMathStream::TemporaryCheckLinks(int on) {
  int before = checkLinks;
  checkLinks = on != 0;
  return before;
}

void QORMathStream::CheckLinksWritten() {
  if (linkCount && linkMode != 2 && checkLinks) CheckLinksWrittenError();
}

void QORMathStream::CheckLinksRead() {
  if (linkCount && linkMode != 2 && checkLinks) CheckLinksReadError();
}

void QORMathStream::Trace(const char* type, long count, bool single) const {
  QORZRKOutput* file = QORMathStreamTrace::GetFile(this);
  if (!file) return;
  *file << type;
  if (!single) *file << "[" << count << "]";
  *file << "\n";
}

// ---- writing

void QORMathStream::Append(const void* bytes, unsigned count) {
  if (count > capacity - length) Reallocate(length + count);
  if (count) std::memcpy(buffer + length, bytes, count);
  length += count;
}

template <class T>
void QORMathStream::Put(const char* type, const T* values, long count, bool single) {
  Trace(type, count, single);
  if (count > 0) Append(values, unsigned(count * sizeof(T)));
}

void QORMathStream::WriteUChar(unsigned char value) {
  CheckLinksWritten();
  Put("uchar", &value, 1, true);
}

void QORMathStream::WriteShort(std::int16_t value) {
  CheckLinksWritten();
  Put("short", &value, 1, true);
}

void QORMathStream::WriteLong(std::int32_t value) {
  CheckLinksWritten();
  Put("long", &value, 1, true);
}

void QORMathStream::WriteULong(std::uint32_t value) { Put("ulong", &value, 1, true); }  // links are written with it

void QORMathStream::WriteDouble(double value) {
  CheckLinksWritten();
  Put("double", &value, 1, true);
}

void QORMathStream::WriteFloat(float value) {
  CheckLinksWritten();
  Put("float", &value, 1, true);
}

void QORMathStream::WriteUChar(const unsigned char* values, long count) {
  CheckLinksWritten();
  Put("uchar", values, count, false);
}

void QORMathStream::WriteShort(const std::int16_t* values, long count) {
  CheckLinksWritten();
  Put("short", values, count, false);
}

void QORMathStream::WriteLong(const std::int32_t* values, long count) {
  CheckLinksWritten();
  Put("long", values, count, false);
}

void QORMathStream::WriteULong(const std::uint32_t* values, long count) {
  CheckLinksWritten();
  Put("ulong", values, count, false);
}

void QORMathStream::WriteDouble(const double* values, long count) {
  CheckLinksWritten();
  Put("double", values, count, false);
}

void QORMathStream::WriteFloat(const float* values, long count) {
  CheckLinksWritten();
  Put("float", values, count, false);
}

void QORMathStream::WriteULongAt(unsigned offset, std::uint32_t value) {
  CheckLinksWritten();
  Trace("*** ulong at ***", 1, true);
  if (offset <= length && length - offset >= sizeof value) std::memcpy(buffer + offset, &value, sizeof value);
}

void QORMathStream::WriteString(const char* text) {
  if (!text) return;
  CheckLinksWritten();
  Trace("string", 1, true);
  std::uint32_t size = std::uint32_t(std::strlen(text));
  Append(&size, sizeof size);
  Append(text, size);
}

void QORMathStream::WriteBox(const QORMathBox& box) {
  CheckLinksWritten();
  Trace("catmathbox", 1, true);
  unsigned char filled = !box.IsEmpty();
  Append(&filled, 1);
  if (!filled) return;
  double ends[6];
  box.GetExtremities(ends[0], ends[1], ends[2], ends[3], ends[4], ends[5]);
  float limits[6];
  std::copy_n(ends, 6, limits);
  Append(limits, sizeof limits);
}

void QORMathStream::WriteStream(const QORMathStream& other) {
  Trace("stream", other.length, false);
  if (&other == this) return WriteStream(QORMathStream(other));  // growing would move the source
  Append(other.buffer, other.length);
}

// ---- reading

bool QORMathStream::Has(unsigned long bytes, const char* error) const {
  if (position <= length && bytes <= length - position) return true;
  QORZRKOutput::_std_err << "QORMathStream::" << error << "\n";
  return false;
}

template <class T>
void QORMathStream::Take(const char* type, const char* error, T* values, long count, bool single) {
  CheckLinksRead();
  Trace(type, count, single);
  if (count < 0 || !Has(count * sizeof(T), error)) return;
  if (count) std::memcpy(values, buffer + position, count * sizeof(T));
  if (conversion) std::for_each_n(values, count, Turn<T>);
  position += unsigned(count * sizeof(T));
}

void QORMathStream::ReadUChar(unsigned char& value) { Take("uchar", "ReadUChar ERROR", &value, 1, true); }

void QORMathStream::ReadShort(std::int16_t& value) { Take("short", "ReadInt ERROR", &value, 1, true); }

void QORMathStream::ReadUShort(std::uint16_t& value) { Take("ushort", "ReadInt ERROR", &value, 1, true); }

void QORMathStream::ReadLong(std::int32_t& value) { Take("long", "ReadInt ERROR", &value, 1, true); }

void QORMathStream::ReadULong(std::uint32_t& value) { Take("ulong", "ReadULong ERROR", &value, 1, true); }

void QORMathStream::ReadDouble(double& value) { Take("double", "ReaDouble ERROR", &value, 1, true); }

void QORMathStream::ReadFloat(float& value) { Take("float", "ReaFloat ERROR", &value, 1, true); }

void QORMathStream::ReadUChar(unsigned char* values, long count) {
  Take("uchar", "ReadUChar (Table) ERROR", values, count, false);
}

void QORMathStream::ReadShort(std::int16_t* values, long count) {
  Take("short", "ReadShort ERROR", values, count, false);
}

void QORMathStream::ReadLong(std::int32_t* values, long count) { Take("long", "ReadLong ERROR", values, count, false); }

void QORMathStream::ReadULong(std::uint32_t* values, long count) {
  Take("ulong", "ReadUlong ERROR", values, count, false);
}

void QORMathStream::ReadDouble(double* values, long count) { Take("double", "ReaDouble ERROR", values, count, false); }

void QORMathStream::ReadFloat(float* values, long count) { Take("float", "ReadFloat ERROR", values, count, false); }

void QORMathStream::ReadString(char*& text) {
  CheckLinksRead();
  Trace("string", 1, true);
  std::uint32_t size = 0;
  if (!Has(sizeof size, "ReadString ERROR")) return;
  std::memcpy(&size, buffer + position, sizeof size);
  if (conversion) Turn(size);
  position += sizeof size;
  if (!Has(size, "ReadString ERROR")) return;
  text = new char[size + 1ul];
  *std::copy_n(buffer + position, size, text) = 0;
  position += size;
}

void QORMathStream::ReadBox(QORMathBox& box) {
  CheckLinksRead();
  Trace("catmathbox", 1, true);
  if (!Has(1, "ReadBox ERROR")) return;
  unsigned char filled = static_cast<unsigned char>(buffer[position++]);
  if (!filled) return box.SetToEmpty();
  float ends[6];
  if (!Has(filled == 1 ? sizeof ends : -1ul, "ReadBox ERROR (2)")) return;  // any other flag is no box
  std::memcpy(ends, buffer + position, sizeof ends);
  if (conversion) std::for_each_n(ends, 6, Turn<float>);
  box.SetExtremities(ends[0], ends[1], ends[2], ends[3], ends[4], ends[5]);
  position += sizeof ends;
}

void QORMathStream::ReadStream(QORMathStream& target, unsigned bytes) {
  Trace("stream", bytes, false);
  if (!Has(bytes, "ReadStream ERROR")) return;
  target.position = 0;
  target.length = 0;
  target.Append(buffer + position, bytes);
  position += bytes;
}
