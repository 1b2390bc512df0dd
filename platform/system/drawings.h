#pragma once
// The drawings of icons: what stands behind "I_Save = " in the files resources/*.icons of all libraries.
#include <string>

namespace qor {
const std::string* FindDrawing(const std::string& icon);  // null when no file has one
}
