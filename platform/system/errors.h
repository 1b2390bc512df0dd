#pragma once
// Errors are heap objects, thrown by pointer: throw with qor::Raise, catch with qor::Guard.
#include <algorithm>
#include <atomic>
#include <new>
#include <source_location>
#include <string>
#include <vector>

#include "system/component.h"
#include "system/text.h"

struct QORErrTxt {  // literal text and its pieces: 0x80 + length for a literal run, kind << 4 | number for a parameter
  const char* literal;
  int pieceCount;
  unsigned char pieces[32];
};

struct QORErrDsc {
  unsigned number;
  const char* key;
  QORErrTxt title, message;
};

namespace qor {
template <int N>
struct MarkedText {
  char text[N];

  consteval MarkedText(const char (&characters)[N]) { std::copy_n(characters, N, text); }
};

// The literal text and the pieces of a text with marks for its parameters: {i1} an integer, {r2} a real, {s3} a text.
template <int N>
struct ComposedText {
  char literal[N] = {};
  int count = 0;
  unsigned char pieces[32] = {};

  consteval explicit ComposedText(const MarkedText<N>& marked) {
    const char* in = marked.text;
    char* out = literal;
    for (int run = 0; *in; run = 0) {
      for (; *in && *in != '{' && run < 127; ++run) *out++ = *in++;
      if (run) pieces[count++] = static_cast<unsigned char>(0x80 + run);
      if (*in != '{') continue;
      int kind = in[1] == 'i' ? 1 : in[1] == 'r' ? 2 : 3;
      pieces[count++] = static_cast<unsigned char>(kind << 4 | (in[2] - '0'));
      in += 4;
    }
  }
};

template <MarkedText Marked>
inline constexpr ComposedText composed{Marked};

template <MarkedText Marked>
consteval QORErrTxt ErrorText() {
  QORErrTxt out{composed<Marked>.literal, composed<Marked>.count, {}};
  std::copy_n(composed<Marked>.pieces, 32, out.pieces);
  return out;
}
}  // namespace qor

class QORError : public qor::Object {
  QOR_CLASS(QORError, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

 public:
  explicit QORError(unsigned id = 0) : id(id) { ++live; }

  QORError(unsigned id, const char* key, const char* catalog) : id(id), key(key), catalog(catalog) { ++live; }

  QORError(const char* key, const char* catalog) : QORError(0, key, catalog) {}

  QORError(const QORError&);
  QORError& operator=(const QORError&);

  ~QORError() override { --live; }

  // Throws this object; the source position is kept when it was thrown before.
  [[noreturn]] virtual void Throw(const char* file, int line, int code);
  QORError* Setup(const char* file, int line);

  const char* GetName() const { return IsA(); }

  unsigned GetId() const { return id; }

  const char* GetKey() const { return key.c_str(); }

  const char* GetCatalog() const { return catalog.c_str(); }

  const char* GetFile() const { return file.c_str(); }

  int GetLine() const { return line; }

  // Parameters of the descriptor texts: a count, then that many integers or texts.
  template <class... Value>
  void SetParameters(int, Value... values) {
    for (auto& ofKind : parameters) ofKind.clear();
    (AddParameter(values), ...);
  }

  // Parameters of the catalog message: a count, then that many pointers to texts.
  template <class... Text>
  void SetNLSParameters(int, const Text*... texts) {
    nlsParameters = {*texts...};
  }

  QORUnicodeString GetTitleText() const;    // first text of the descriptor
  QORUnicodeString GetMessageText() const;  // second text of the descriptor
  QORUnicodeString GetNLSMessage() const;   // text of the catalog, else GetMessageText; never empty

  virtual QORError* CloneSelf() { return new QORError(*this); }

  virtual void GetErrorTable(unsigned* count, const QORErrDsc** table);

  static long LiveErrors() { return live; }

 private:
  void AddParameter(long value) { parameters[0].push_back(std::to_string(value)); }

  void AddParameter(int value) { AddParameter(long(value)); }

  void AddParameter(double value);

  void AddParameter(const char* value) { parameters[2].push_back(value ? value : ""); }

  void AddParameter(const QORUnicodeString* value) { parameters[2].push_back(value->ToUtf8()); }

  const QORErrDsc* Descriptor() const;
  QORUnicodeString Compose(const QORErrTxt&) const;

  static std::atomic<long> live;
  unsigned id;
  std::string key, catalog, file;
  int line = 0;
  std::vector<std::string> parameters[3];  // integers, reals, texts: each kind has numbers of its own
  std::vector<QORUnicodeString> nlsParameters;
};

class QORInputError : public QORError {
  QOR_CLASS(QORInputError, QORError)
  using QORError::QORError;

  QORError* CloneSelf() override { return new QORInputError(*this); }
};

class QORInternalError : public QORError {
  QOR_CLASS(QORInternalError, QORError)
  using QORError::QORError;

  QORError* CloneSelf() override { return new QORInternalError(*this); }
};

// Ends an error that is not passed on.
void Flush(QORError*);

namespace qor {
// Throws a new error from the place of the call: qor::Raise(new QORInputError("Key", "Catalog")). An error that was
// caught is thrown on in the same way and keeps its first place.
[[noreturn]] inline void Raise(QORError* error, std::source_location at = std::source_location::current()) {
  error->Throw(at.file_name(), int(at.line()), 0);
  __builtin_unreachable();  // the compiler forgets that of a virtual call that it resolves itself
}

// Runs the work; answers the error that it threw, null when all went well. Other exceptions pass.
template <class Work>
QORError* Guard(Work&& work) {
  try {
    work();
    return nullptr;
  } catch (QORError* error) {
    return error;
  }
}
}  // namespace qor

// What every error class has besides its constructors, from its own name, its base and its table:
//   class E : public Base { QOR_ERROR(E, Base) … };        in the header
//   QOR_ERROR_TABLE(E, "Framework", QOR_ERROR_TEXT(0x20001, "Key", "Title", "Message of {s1}"), …)   in the source
#define QOR_ERROR(E, BASE)                                                \
  QOR_CLASS(E, BASE)                                                      \
  static const QORErrDsc errorTable[];                                    \
  static const unsigned errorTableLength;                                 \
  E* Self() { return this; }                                              \
  E* Setup(const char* file, int line) {                                  \
    QORError::Setup(file, line);                                          \
    return this;                                                          \
  }                                                                       \
  QORError* CloneSelf() override { return new (std::nothrow) E(*this); }  \
  void GetErrorTable(unsigned* count, const QORErrDsc** table) override { \
    *count = errorTableLength;                                            \
    *table = errorTable;                                                  \
  }

#define QOR_ERROR_TEXT(NUMBER, KEY, TITLE, MESSAGE) \
  { NUMBER, KEY, qor::ErrorText<TITLE>(), qor::ErrorText<MESSAGE>() }
#define QOR_ERROR_TABLE(E, FRAMEWORK, ...)                   \
  QOR_REGISTER(E, Implementation, FRAMEWORK)                 \
  constinit const QORErrDsc E::errorTable[] = {__VA_ARGS__}; \
  const unsigned E::errorTableLength = std::size(errorTable);
