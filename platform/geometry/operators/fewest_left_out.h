#pragma once
#include <cstddef>

namespace qor::kernel {
// The kernel gets whole bodies unless a tool is far from so many of their faces: below, there is little to gain. Tests
// compare both ways.
inline std::size_t fewestLeftOut = 40;
}  // namespace qor::kernel
