#pragma once
// Typed values one after another in a block of bytes, read back in the same order. Nothing tells their types: writer
// and reader agree. Values have the byte order of the machine that wrote them; a reader of the other kind sets the
// conversion. Reading past the end, or what is no box or text, leaves the value alone and is told on the error output.
#include <cstdint>
#include <memory>

#include "NumKit/QORMathBox.h"

class QORMathStream {
 public:
  explicit QORMathStream(unsigned capacity = 50000);
  // Holds bytes to be read: a copy, or the caller's own.
  QORMathStream(void* data, unsigned length, int copy);
  QORMathStream(const QORMathStream&);  // with bytes of its own
  QORMathStream& operator=(const QORMathStream&);
  virtual ~QORMathStream();

  void Reset() { position = 0; }

  void Advance(unsigned bytes) { position += bytes; }

  unsigned GetCurrentPosition() const { return position; }

  const char* GetBuffer() const { return buffer; }

  unsigned GetLength() const { return length; }

  unsigned GetCapacity() const { return capacity; }

  void SetConversion(unsigned char on) { conversion = on; }

  unsigned char GetConversion() const { return conversion; }

  void SetVersionNumber(int number) { version = number; }

  int IsOlderThanJWR4GAFormat() const { return 1; }

  int TemporaryCheckLinks(int on);  // 1 when they were checked before

  void WriteUChar(unsigned char value);
  void WriteShort(std::int16_t value);
  void WriteLong(std::int32_t value);
  void WriteULong(std::uint32_t value);
  void WriteDouble(double value);
  void WriteFloat(float value);
  // The count is not written.
  void WriteUChar(const unsigned char* values, long count);
  void WriteShort(const std::int16_t* values, long count);
  void WriteLong(const std::int32_t* values, long count);
  void WriteULong(const std::uint32_t* values, long count);
  void WriteDouble(const double* values, long count);
  void WriteFloat(const float* values, long count);
  void WriteString(const char* text);  // nothing for a null text
  void WriteBox(const QORMathBox& box);
  void WriteStream(const QORMathStream& other);

  void ReadUChar(unsigned char& value);
  void ReadShort(std::int16_t& value);
  void ReadUShort(std::uint16_t& value);
  void ReadLong(std::int32_t& value);
  void ReadULong(std::uint32_t& value);
  void ReadDouble(double& value);
  void ReadFloat(float& value);
  void ReadUChar(unsigned char* values, long count);
  void ReadShort(std::int16_t* values, long count);
  void ReadLong(std::int32_t* values, long count);
  void ReadULong(std::uint32_t* values, long count);
  void ReadDouble(double* values, long count);
  void ReadFloat(float* values, long count);
  void ReadString(char*& text);  // a new text, freed by the caller with delete[]
  void ReadBox(QORMathBox& box);
  void ReadStream(QORMathStream& target, unsigned bytes);

  // Turn the bytes of a value round.
  static void ConvertDouble(double& value);
  static void ConvertFloat(float& value);
  static void ConvertLong(std::int32_t& value);
  static void ConvertULong(std::uint32_t& value);
  static void ConvertShort(std::int16_t& value);

 protected:
  // Of derived streams, which keep links between objects.
  virtual void CheckLinksWrittenError() {}

  virtual void CheckLinksReadError() {}

  void CheckLinksWritten();
  void CheckLinksRead();
  void WriteULongAt(unsigned offset, std::uint32_t value);  // over bytes that are written already
  void Reallocate(unsigned needed);

  int linkCount = 0;
  int linkMode = 0;  // 2: links are not checked
  int version = -1;

 private:
  template <class T>
  void Put(const char* type, const T* values, long count, bool single);
  template <class T>
  void Take(const char* type, const char* error, T* values, long count, bool single);
  void Append(const void* bytes, unsigned count);
  bool Has(unsigned long bytes, const char* error) const;  // tells the error when there are fewer
  void Trace(const char* type, long count, bool single) const;

  std::unique_ptr<char[]> owned;
  char* buffer = nullptr;
  unsigned length = 0, capacity = 0, position = 0;
  unsigned char conversion = 0, checkLinks = 1;
};
