#pragma once
// A number of 32 bits as it travels and is stored, the most significant byte first.
#include <cstdint>
#include <string_view>

namespace qor::xco {
class BigEndian {
 public:
  BigEndian() = default;

  constexpr BigEndian(std::int32_t value)
      : bytes{char(value >> 24), char(value >> 16), char(value >> 8), char(value)} {}

  constexpr operator std::int32_t() const {
    std::uint32_t value = 0;
    for (unsigned char byte : bytes) value = value << 8 | byte;
    return std::int32_t(value);
  }

 private:
  char bytes[4];
};

template <class Plain>
std::string_view BytesOf(const Plain& value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}
}  // namespace qor::xco
