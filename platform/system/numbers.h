#pragma once
// Numbers as files have them, whatever language the user reads.
#include <charconv>
#include <locale>
#include <string>
#include <string_view>
#include <utility>

namespace qor {
// False when the text is anything else than one number.
template <class Number>
bool ReadNumber(std::string_view text, Number& number) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

// The shortest text that reads as the same number.
template <class Number>
std::string WriteNumber(Number number) {
  char text[40];
  return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

// A stream that reads and writes numbers so, whatever locale the program gives its streams.
template <class Stream>
struct EnglishStream : Stream {
  template <class... Arguments>
  explicit EnglishStream(Arguments&&... arguments) : Stream(std::forward<Arguments>(arguments)...) {
    this->imbue(std::locale::classic());
  }
};
}  // namespace qor
