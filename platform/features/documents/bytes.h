#pragma once
// How documents are written: little-endian numbers, texts behind their length, records that a reader can skip.
#include <bit>
#include <cstdint>
#include <string>
#include <string_view>

#include "features/CORBAAny.h"
#include "system/text.h"

namespace features {
static_assert(std::endian::native == std::endian::little);

// What is stored as the bytes that it has in memory.
template <class T>
concept Plain = std::is_arithmetic_v<T> || std::is_enum_v<T>;

class ByteWriter {
 public:
  template <Plain T>
  void Put(T value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
  }

  void Put(std::string_view text) {
    Put(std::uint32_t(text.size()));
    bytes.append(text);
  }

  // Content that readers who do not know the tag pass over.
  template <class Content>
  void Record(std::uint16_t tag, Content&& content) {
    Put(tag);
    size_t at = bytes.size();
    Put(std::uint64_t(0));
    content();
    std::uint64_t length = bytes.size() - at - sizeof length;
    bytes.replace(at, sizeof length, reinterpret_cast<const char*>(&length), sizeof length);
  }

  void Append(const std::string& written) { bytes += written; }

  std::string Take() { return std::move(bytes); }

 private:
  std::string bytes;
};

inline std::string_view AsBytes(const _SEQUENCE_octet& octets) {
  return {reinterpret_cast<const char*>(octets.data()), octets.size()};
}

// Why bytes could not be understood: a key of the catalog "QORDocuments" and what it is about.
struct Unreadable {
  const char* key = "Damaged";
  QORUnicodeString detail = {};
};

// Throws Unreadable instead of reading behind the end: no length in a file is believed.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes = {}) : rest(bytes) {}

  bool AtEnd() const { return rest.empty(); }

  template <Plain T>
  T Get() {
    if constexpr (std::is_same_v<T, bool>) {
      return Get<std::uint8_t>() != 0;
    } else {
      T value{};
      Take(sizeof value).copy(reinterpret_cast<char*>(&value), sizeof value);
      return value;
    }
  }

  std::string_view GetText() { return Take(Get<std::uint32_t>()); }

  // A number of things to come, each of which takes at least one byte.
  std::uint32_t GetCount() {
    auto count = Get<std::uint32_t>();
    if (count > rest.size()) throw Unreadable();
    return count;
  }

  // The next record; false at the end.
  bool Next(std::uint16_t& tag, ByteReader& content) {
    if (AtEnd()) return false;
    tag = Get<std::uint16_t>();
    content = ByteReader(Take(Get<std::uint64_t>()));
    return true;
  }

 private:
  std::string_view Take(std::uint64_t length) {
    if (length > rest.size()) throw Unreadable();
    auto taken = rest.substr(0, length);
    rest.remove_prefix(length);
    return taken;
  }

  std::string_view rest;
};
}  // namespace features
