#pragma once
// Where the kernel writes its diagnostics: a stream, a file, a text in memory, or nowhere.
#include <concepts>
#include <memory>
#include <ostream>
#include <string>

#include "system/lists.h"
#include "system/text.h"

// Sets the width of the next item.
struct ZRKMANIP {
  int width;
};

inline ZRKMANIP zrksetw(int width) { return {width}; }

// What standard streams write, except texts, which the output writes in its own way.
template <class Value>
concept StreamedValue = !std::convertible_to<Value, const char*> && requires(std::ostream & s, const Value& v) {
  s << v;
};

class QORZRKOutput {
 public:
  enum Mode { StandardOutput, StandardError, File, Memory, Format };

  enum FileOpen { Create, Append = 2 };

  explicit QORZRKOutput(std::ostream* stream) : stream(stream) {}  // null: silent

  explicit QORZRKOutput(Mode mode, const char* fileName = nullptr, FileOpen = Create);

  // Only a stream that nobody owns is shared; the copy of a file or a text is silent.
  QORZRKOutput(const QORZRKOutput& other) { *this = other; }

  QORZRKOutput& operator=(const QORZRKOutput&);
  virtual ~QORZRKOutput() = default;

  operator std::ostream*() const { return stream; }

  void precision(int digits);
  void close();
  void flush();
  const char* str();  // the text in memory, until the next call; null for other outputs

  // These take the text out of the memory.
  void Get(QORUnicodeString& out) { out = QORUnicodeString(Take()); }

  void Get(QORString& out) { out = QORString(Take()); }

  QORZRKOutput& operator<<(const char* text);

  // Numbers, standard manipulators and every value with a text form of its own.
  template <StreamedValue Value>
  QORZRKOutput& operator<<(const Value& value) {
    if (stream) *stream << value;
    return *this;
  }

  QORZRKOutput& operator<<(ZRKMANIP manipulator) {
    SetSetwFormat(manipulator.width);
    return *this;
  }

  QORZRKOutput& operator<<(const QORZRKOutput& format);  // takes the width of a format
  void SetSetwFormat(int width);

  static QORZRKOutput& SetFormat(unsigned long width);  // written into an output, it sets the width there
  static void SetTraceMode(short on);
  static const char* PrintLine(const char* file, int line);

  static QORZRKOutput _std_out, _std_err, _std_format;

 private:
  std::string Take();

  std::unique_ptr<std::ostream> owned;
  std::ostream* stream = nullptr;
  short width = 0;
  bool isFormat = false;
  std::string text;  // what str() answered last
};

// Lists of numbers and texts: "(1 2 3)"
template <class T>
const QORZRKOutput& operator<<(const QORZRKOutput& output, const QORListVal<T>& list) {
  if (std::ostream* s = output) {
    *s << "(";
    for (int i = 1; i <= list.Size(); ++i) *s << (i > 1 ? " " : "") << list[i];
    *s << ")";
  }
  return output;
}
