#pragma once
// The name of an application, an operation or a user: eight bytes, padded with blanks and compared whole.
#include <algorithm>
#include <array>
#include <compare>
#include <string_view>

namespace qor::xco {
class Name {
 public:
  static constexpr int Size = 8;

  constexpr Name() { std::fill_n(bytes.begin(), Size, ' '); }

  constexpr Name(const char* eightBytes) : Name() {  // null is blank
    if (eightBytes) std::copy_n(eightBytes, Size, bytes.begin());
  }

  // From a text that may end sooner, or later.
  static constexpr Name Padded(const char* text) {
    Name name;
    for (int i = 0; text && i < Size && text[i]; ++i) name.bytes[i] = text[i];
    return name;
  }

  constexpr const char* Text() const { return bytes.data(); }  // a NUL follows the eight bytes

  constexpr std::string_view Bytes() const { return {bytes.data(), Size}; }

  void CopyTo(char* eightBytes) const { std::copy_n(bytes.begin(), Size, eightBytes); }

  bool IsBlank() const { return Bytes().find_first_not_of({" \0", 2}) == std::string_view::npos; }

  auto operator<=>(const Name&) const = default;

 private:
  std::array<char, Size + 1> bytes{};
};

inline constexpr Name ParentName = "XCO_0000";     // by which a started program knows its starter
inline constexpr Name DirectoryName = "XC0XC0X0";  // of the program that searches on another host

// The text in a field of fixed size, which need not hold a NUL.
inline std::string_view TextIn(const char* field, std::size_t size) {
  std::size_t length = 0;
  while (field && length < size && field[length]) ++length;
  return {field, length};
}
}  // namespace qor::xco
