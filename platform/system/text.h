#pragma once
// Texts: QORUnicodeString holds UTF-16 and speaks UTF-8 towards 8-bit texts, QORString holds 8-bit characters.
#include <compare>
#include <string>
#include <string_view>
#include <type_traits>

class QORUnicodeString {
 public:
  QORUnicodeString() = default;
  QORUnicodeString(const char* utf8);
  QORUnicodeString(const std::string& utf8);

  explicit QORUnicodeString(std::u16string text) : text(std::move(text)) {}

  explicit QORUnicodeString(const char16_t* characters, int length = -1);

  explicit QORUnicodeString(char character) : text(1, char16_t(static_cast<unsigned char>(character))) {}

  int GetLengthInChar() const { return int(text.size()); }

  bool IsEmpty() const { return text.empty(); }

  const std::u16string& Characters() const { return text; }

  // The text in UTF-8; the pointer lives until the next change of this object.
  const char* ConvertToChar() const;

  operator const char*() const { return ConvertToChar(); }

  std::string ToUtf8() const;

  void BuildFromNum(int value, const char* format = "%d");
  void BuildFromNum(long value, const char* format = "%ld");
  void BuildFromNum(double value, const char* format = "%g");
  int ConvertToNum(int* value) const;     // 1 when the whole text is a number
  int ConvertToNum(double* value) const;  // 1 when the whole text is a number

  void Append(const QORUnicodeString& other) { text += other.text; }

  QORUnicodeString& operator+=(const QORUnicodeString& other) {
    text += other.text;
    return *this;
  }

  friend QORUnicodeString operator+(QORUnicodeString a, const QORUnicodeString& b) { return a += b; }

  friend QORUnicodeString operator+(QORUnicodeString a, const char* b) { return a += QORUnicodeString(b); }

  friend QORUnicodeString operator+(const char* a, const QORUnicodeString& b) { return QORUnicodeString(a) += b; }

  friend bool operator==(const QORUnicodeString& a, const QORUnicodeString& b) { return a.text == b.text; }

  friend bool operator==(const QORUnicodeString& a, const char* b) { return a == QORUnicodeString(b); }

  friend std::strong_ordering operator<=>(const QORUnicodeString& a, const QORUnicodeString& b) {
    return a.text <=> b.text;
  }

  // Positions of characters count from 0 here; -1 when nothing is found.
  int SearchSubString(const QORUnicodeString& part, int start = 0) const;
  int SearchSubStringFromEnd(const QORUnicodeString& part) const;
  QORUnicodeString SubString(int start, int length) const;

  char16_t operator[](int position) const { return text[position]; }

  void Insert(int position, const QORUnicodeString& part) { text.insert(position, part.text); }

  void Remove(int start, int length) { text.erase(start, length); }

  int ReplaceSubString(const QORUnicodeString& part, const QORUnicodeString& by);  // how many were replaced

  void ReplaceSubString(int start, int length, const QORUnicodeString& by) { text.replace(start, length, by.text); }

  void ToLower();
  QORUnicodeString Strip() const;  // without blanks at both ends

 private:
  std::u16string text;
  mutable std::string utf8;
};

class QORString {
 public:
  QORString() = default;

  QORString(const char* characters) : text(characters ? characters : "") {}

  QORString(const std::string& characters) : text(characters) {}

  QORString(const QORUnicodeString& other) : text(other.ToUtf8()) {}

  int GetLength() const { return int(text.size()); }

  int IsNull() const { return text.empty(); }  // no characters

  const char* CastToCharPtr() const { return text.c_str(); }

  operator const char*() const { return text.c_str(); }

  const std::string& Characters() const { return text; }

  QORString& operator+=(const QORString& other) {
    text += other.text;
    return *this;
  }

  friend QORString operator+(QORString a, const QORString& b) { return a += b; }

  friend QORString operator+(QORString a, const char* b) { return a += QORString(b); }

  friend bool operator==(const QORString& a, const QORString& b) { return a.text == b.text; }

  friend bool operator==(const QORString& a, const char* b) { return a == QORString(b); }

  friend std::strong_ordering operator<=>(const QORString& a, const QORString& b) { return a.text <=> b.text; }

  int FindPosition(const QORString& part, int start = 0) const;  // -1 when nothing is found
  QORString SubString(int start, int length) const;
  int Replace(const QORString& part, const QORString& by);  // how many were replaced

 private:
  std::string text;
};

namespace qor {
// A list as people read it grows by one: "Pad.1, Pocket.2".
template <class Text>
void AddToList(Text& list, const std::type_identity_t<Text>& one) {
  if (!(list == Text())) list += ", ";
  list += one;
}
}  // namespace qor
