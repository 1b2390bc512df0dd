#pragma once
// Where the program finds its libraries and texts, and where a user's own files lie.
#include <string>

namespace qor {
const std::string& LibraryFolder();   // of this library and all others
const std::string& ResourceFolder();  // "resources" beside it
// A folder of the user, made when missing: "settings", "cache". The variable "QORUserPath" moves all of them.
std::string UserFolder(const char* purpose);
}  // namespace qor
