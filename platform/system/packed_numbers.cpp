#include "system/packed_numbers.h"

#include <bit>
#include <ranges>

namespace qor {
// Seven bits in each byte, the sign in the lowest one.
void PackedNumbers::PutInteger(std::int64_t number) {
  std::uint64_t left = std::uint64_t(number) << 1 ^ std::uint64_t(number >> 63);
  for (; left >= 128; left >>= 7) bytes.push_back(char(left | 128));
  bytes.push_back(char(left));
}

std::int64_t PackedNumbers::Reader::GetInteger() {
  std::uint64_t number = 0;
  for (int shift = 0;; shift += 7) {
    auto byte = static_cast<unsigned char>(numbers.bytes[at++]);
    number |= std::uint64_t(byte & 127) << shift;
    if (byte < 128) return std::int64_t(number >> 1 ^ -(number & 1));
  }
}

void PackedNumbers::Put(double measure) {
  auto [place, isNew] = places.emplace(std::bit_cast<std::uint64_t>(measure), measures.size());
  if (isNew) measures.push_back(measure);
  Put(place->second);
}

void PackedNumbers::Close() {
  decltype(places)().swap(places);
  bytes.shrink_to_fit();
  measures.shrink_to_fit();
}

void PackedNumbers::TurnAround(std::vector<std::size_t>&& parts) {
  std::string turned;
  turned.reserve(bytes.size());
  std::size_t end = bytes.size();
  for (std::size_t begin : parts | std::views::reverse) {
    turned.append(bytes, begin, end - begin);
    end = begin;
  }
  bytes = std::move(turned);
}
}  // namespace qor
