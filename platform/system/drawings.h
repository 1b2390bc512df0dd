#pragma once
// The drawings of icons: what stands behind "I_Save = " in the files resources/*.icons of all libraries.
#include <string>

namespace qor {
// Null when no file has one. What has blanks is no name but a drawing itself.
const std::string* FindDrawing(const std::string& icon);
}  // namespace qor
