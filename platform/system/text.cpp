#include "system/text.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "system/processes.h"

static std::u16string FromUtf8(std::string_view bytes) {
  std::u16string out;
  out.reserve(bytes.size());
  for (size_t i = 0; i < bytes.size();) {
    unsigned char first = bytes[i++];
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    char32_t code = more ? first & (0x3F >> more) : first;
    for (; more && i < bytes.size() && (bytes[i] & 0xC0) == 0x80; --more) code = code << 6 | (bytes[i++] & 0x3F);
    if (more || (first >= 0x80 && first < 0xC0)) code = 0xFFFD;  // not UTF-8
    if (code < 0x10000) {
      out += char16_t(code);
    } else {
      out += char16_t(0xD7C0 + (code >> 10));
      out += char16_t(0xDC00 + (code & 0x3FF));
    }
  }
  return out;
}

static std::string ToBytes(const std::u16string& text) {
  std::string out;
  out.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    char32_t code = text[i];
    if (code >= 0xD800 && code < 0xDC00 && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] < 0xE000)
      code = 0x10000 + ((code - 0xD800) << 10) + (text[++i] - 0xDC00);
    if (code < 0x80) {
      out += char(code);
      continue;
    }
    int more = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
    out += char((0xF00 >> (more + 1) & 0xFF) | (code >> 6 * more));
    while (more--) out += char(0x80 | (code >> 6 * more & 0x3F));
  }
  return out;
}

template <class Number>
static std::string Format(const char* format, Number value) {
  qor::EnglishNumbers decimalPoint;
  char out[400];
  std::snprintf(out, sizeof out, format, value);
  return out;
}

// Replaces every occurrence, going on behind each replacement.
template <class Text>
static int ReplaceAll(Text& text, const Text& part, const Text& by) {
  int count = 0;
  if (part.empty()) return count;
  for (size_t at = text.find(part); at != Text::npos; at = text.find(part, at + by.size()), ++count)
    text.replace(at, part.size(), by);
  return count;
}

QORUnicodeString::QORUnicodeString(const char* bytes) : text(FromUtf8(bytes ? bytes : "")) {}

QORUnicodeString::QORUnicodeString(const std::string& bytes) : text(FromUtf8(bytes)) {}

QORUnicodeString::QORUnicodeString(const char16_t* characters, int length) {
  if (characters) text = length < 0 ? std::u16string(characters) : std::u16string(characters, length);
}

const char* QORUnicodeString::ConvertToChar() const {
  utf8 = ToBytes(text);
  return utf8.c_str();
}

std::string QORUnicodeString::ToUtf8() const { return ToBytes(text); }

void QORUnicodeString::BuildFromNum(int value, const char* format) { *this = Format(format, value); }

void QORUnicodeString::BuildFromNum(long value, const char* format) { *this = Format(format, value); }

void QORUnicodeString::BuildFromNum(double value, const char* format) { *this = Format(format, value); }

int QORUnicodeString::ConvertToNum(int* value) const {
  std::string bytes = ToUtf8();
  char* end = nullptr;
  long number = std::strtol(bytes.c_str(), &end, 10);
  if (bytes.empty() || *end) return 0;
  *value = int(number);
  return 1;
}

int QORUnicodeString::ConvertToNum(double* value) const {
  qor::EnglishNumbers decimalPoint;
  std::string bytes = ToUtf8();
  char* end = nullptr;
  double number = std::strtod(bytes.c_str(), &end);
  if (bytes.empty() || *end) return 0;
  *value = number;
  return 1;
}

int QORUnicodeString::SearchSubString(const QORUnicodeString& part, int start) const {
  return int(text.find(part.text, start));
}

int QORUnicodeString::SearchSubStringFromEnd(const QORUnicodeString& part) const { return int(text.rfind(part.text)); }

QORUnicodeString QORUnicodeString::SubString(int start, int length) const {
  return start < GetLengthInChar() ? QORUnicodeString(text.substr(start, length)) : QORUnicodeString();
}

int QORUnicodeString::ReplaceSubString(const QORUnicodeString& part, const QORUnicodeString& by) {
  return ReplaceAll(text, part.text, by.text);
}

void QORUnicodeString::ToLower() {
  for (char16_t& c : text)
    if (c >= 'A' && c <= 'Z') c += 32;
}

QORUnicodeString QORUnicodeString::Strip() const {
  size_t first = text.find_first_not_of(u" \t\r\n"), last = text.find_last_not_of(u" \t\r\n");
  return first == text.npos ? QORUnicodeString() : QORUnicodeString(text.substr(first, last - first + 1));
}

int QORString::FindPosition(const QORString& part, int start) const { return int(text.find(part.text, start)); }

QORString QORString::SubString(int start, int length) const {
  return start < GetLength() ? QORString(text.substr(start, length)) : QORString();
}

int QORString::Replace(const QORString& part, const QORString& by) { return ReplaceAll(text, part.text, by.text); }
