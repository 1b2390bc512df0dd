#include "CellImport/facets/QORNavInput.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <climits>
#include <cstdlib>
#include <cstring>

static constexpr char End = char(0xFF);

static int IsSpace(int ch) { return std::isspace(static_cast<unsigned char>(ch)); }

static int Same(int ch) { return ch; }

static int Upper(int ch) { return std::toupper(static_cast<unsigned char>(ch)); }

// ---- white space and lines

int QORNavCommonInput::SkipWhiteSpace() {
  char ch;
  while (Get(ch)) {
    if (!IsSpace(ch)) {
      PutBack(ch);
      return 1;
    }
    line += ch == '\n';
  }
  return 0;
}

std::string QORNavCommonInput::ReadRestOfLine() {
  std::string rest;
  char ch;
  while (Get(ch) && ch != '\n') rest += ch;
  if (!rest.empty() && rest.back() == '\r') rest.pop_back();
  if (!IsEof()) ++line;
  return rest;
}

int QORNavCommonInput::SkipLine() {
  char ch;
  while (Get(ch) && ch != '\n') continue;
  if (IsEof()) return 0;
  ++line;
  return 1;
}

// ---- words

int QORNavCommonInput::Read(char& ch) { return SkipWhiteSpace() && Get(ch); }

int QORNavCommonInput::ReadToken(char wanted) {
  char ch;
  if (!Read(ch)) return 0;
  if (ch == wanted) return 1;
  PutBack(ch);
  return 0;
}

int QORNavCommonInput::ReadToken(const char* keyword) { return Match(keyword, Same); }

int QORNavCommonInput::ReadTokenUpCase(const char* keyword) { return Match(keyword, Upper); }

int QORNavCommonInput::Match(const char* keyword, int (*change)(int)) {
  if (!SkipWhiteSpace()) return 0;
  std::string read;
  for (const char* wanted = keyword; *wanted; ++wanted) {
    char ch;
    bool isThere = Get(ch);
    if (isThere) read += ch;
    if (isThere && char(change(ch)) == *wanted) continue;
    for (; !read.empty(); read.pop_back()) PutBack(read.back());
    return 0;
  }
  return 1;
}

int QORNavCommonInput::Read(const char*& text) {
  text = nullptr;
  word.clear();
  char ch;
  if (!Read(ch)) return 0;
  if (ch != '"') {
    do word += ch;
    while (Get(ch) && !IsSpace(ch));
    PutBack(ch);
    text = word.c_str();
    return 1;
  }
  while (Get(ch)) {
    bool isEscaped = ch == '\\';
    char next = 0;
    if (isEscaped && Get(next) && next != '"') PutBack(next);
    if (ch == '"' || next == '"') {
      text = word.c_str();
      return 1;
    }
    line += ch == '\n';
    word += ch;
  }
  return 0;
}

int QORNavCommonInput::Read(int count, const char* const keywords[], const char*& text, int& index) {
  word.clear();
  text = nullptr;
  index = -1;
  for (char ch;;) {
    for (int i = 0; i < count && index < 0; ++i)
      if (ReadToken(keywords[i])) index = i;
    if (index >= 0 || !Get(ch)) break;
    do {
      word += ch;
      line += ch == '\n';
    } while (Get(ch) && IsSpace(ch));
    PutBack(ch);
  }
  text = word.c_str();
  return index >= 0 || IsEof();
}

// ---- numbers. A longer one than any that is written is refused.

static constexpr std::size_t LongestNumber = 31;

int QORNavCommonInput::Collect(std::string& out, int (*belongs)(int)) {
  char ch;
  int count = 0;
  for (; Get(ch); ++count) {
    if (!belongs(static_cast<unsigned char>(ch))) {
      PutBack(ch);
      break;
    }
    if (out.size() <= LongestNumber) out += ch;
  }
  return count;
}

int QORNavCommonInput::_readChar(std::string& out, char expected) {
  char ch;
  if (!Get(ch)) return 0;
  if (ch == expected) {
    out += ch;
    return 1;
  }
  PutBack(ch);
  return 0;
}

int QORNavCommonInput::_readDigits(std::string& out) { return Collect(out, std::isdigit); }

int QORNavCommonInput::_readHexDigits(std::string& out) { return Collect(out, std::isxdigit); }

int QORNavCommonInput::_readUnsignedIntegerString(std::string& out) {
  if (!_readChar(out, '0')) return _readDigits(out);
  if (_readChar(out, 'x')) return _readHexDigits(out);
  _readDigits(out);
  return 1;
}

int QORNavCommonInput::_readInteger(long& number) {
  std::string text;
  if (!_readChar(text, '-')) _readChar(text, '+');
  if (!_readUnsignedIntegerString(text) || text.size() > LongestNumber) return 0;
  number = std::strtol(text.c_str(), nullptr, 0);
  return 1;
}

int QORNavCommonInput::_readUnsignedInteger(unsigned long& number) {
  std::string text;
  if (!_readUnsignedIntegerString(text) || text.size() > LongestNumber) return 0;
  number = std::strtoul(text.c_str(), nullptr, 0);
  return 1;
}

// The decimal sign is a point in every locale.
int QORNavCommonInput::_readReal(double& number) {
  std::string text;
  if (!_readChar(text, '-')) _readChar(text, '+');
  int digits = _readDigits(text);
  if (_readChar(text, '.')) digits += _readDigits(text);
  if (!digits) return 0;
  if (_readChar(text, 'e') || _readChar(text, 'E')) {
    if (!_readChar(text, '-')) _readChar(text, '+');
    if (!_readDigits(text)) return 0;
  }
  if (text.size() > LongestNumber) return 0;
  const char* start = text.c_str() + (text[0] == '+');
  return std::from_chars(start, text.c_str() + text.size(), number).ec == std::errc();
}

int QORNavCommonInput::Read(int& number) {
  long read;
  if (!SkipWhiteSpace() || !_readInteger(read) || read < INT_MIN || read > INT_MAX) return 0;
  number = int(read);
  return 1;
}

int QORNavCommonInput::Read(unsigned int& number) {
  unsigned long read;
  if (!SkipWhiteSpace() || !_readUnsignedInteger(read) || read > UINT_MAX) return 0;
  number = static_cast<unsigned>(read);
  return 1;
}

int QORNavCommonInput::Read(double& number) { return SkipWhiteSpace() && _readReal(number); }

// ---- from a file

void QORNavFileInput::SetFileDescriptor(FILE* given) {
  stream = given;
  pushed.clear();
  unread.clear();
  StartLines();
}

int QORNavFileInput::Get(char& ch) {
  if (std::string& next = pushed.empty() ? unread : pushed; !next.empty()) {
    ch = next.back();
    next.pop_back();
    return 1;
  }
  ch = std::feof(stream) ? End : char(std::getc(stream));
  return ch != End;
}

void QORNavFileInput::PutBack(char ch) {
  if (ch != End) (pushed.empty() ? unread : pushed) += ch;
}

void QORNavFileInput::PutBack(const char* text) {
  pushed = text;
  std::ranges::reverse(pushed);
}

// ---- from memory

void QORNavStringInput::SetInputString(const char* given, int size) {
  text = given;
  length = size > 0 ? size : int(std::strlen(given));
  position = 0;
  StartLines();
}

int QORNavStringInput::Get(char& ch) {
  ch = position < length ? text[position] : End;
  return position < length ? ++position : 0;
}

void QORNavStringInput::PutBack(char ch) {
  if (ch != End && position > 0) --position;
}

void QORNavStringInput::PutBack(const char* returned) {
  int size = int(std::strlen(returned)) + 1;
  if (position >= size) position -= size;
}
