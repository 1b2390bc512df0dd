#pragma once
// Where images stand that a program brings along, such as "normal/Collapse.bmp".
#include <string>

namespace qor {
std::string FindImageFile(const std::string& name);  // empty when there is none
}
