#pragma once
// Files that people would miss are replaced as a whole: a full disk or a sudden end leaves the old one.
#include <initializer_list>
#include <string>
#include <string_view>

namespace qor {
bool IsReadOnlyFile(const std::string& path);  // it is there and cannot be written
// Writes beside the old file and replaces it in one step: whatever happens, one of both is there, and whole. False when
// the new one cannot be written.
bool ReplaceFile(const std::string& path, std::initializer_list<std::string_view> pieces);
}  // namespace qor
