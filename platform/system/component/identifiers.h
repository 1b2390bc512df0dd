#pragma once
// The small types of calls: results, identifiers of interfaces, and arguments that scripts can pass too.
#include <cstddef>
#include <cstdint>

using HRESULT = std::int32_t;  // negative for a failure
inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1;
inline constexpr HRESULT E_NOTIMPL = HRESULT(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = HRESULT(0x80004002);
inline constexpr HRESULT E_FAIL = HRESULT(0x80004005);
inline constexpr HRESULT E_INVALIDARG = HRESULT(0x80070057);

struct GUID {
  std::uint32_t a;
  std::uint16_t b, c;
  std::uint8_t d[8];
  auto operator<=>(const GUID&) const = default;
};

// "9a150cce-facc-54de-953a-334e8141eaa4"_id, in small letters.
consteval GUID operator""_id(const char* s, std::size_t) {
  auto hex = [&](int at, int n) {
    std::uint32_t v = 0;
    for (; n--; ++at) v = v * 16 + (s[at] <= '9' ? s[at] - '0' : s[at] - 'a' + 10);
    return v;
  };
  GUID g{hex(0, 8), std::uint16_t(hex(9, 4)), std::uint16_t(hex(14, 4)), {}};
  for (int i = 0; i < 8; ++i) g.d[i] = std::uint8_t(hex(19 + 2 * i + (i > 1), 2));
  return g;
}

// What they hold is known to platform/scripting.
using BSTR = char16_t*;
struct VARIANT;
struct SAFEARRAY;
class QORBaseDispatch;
