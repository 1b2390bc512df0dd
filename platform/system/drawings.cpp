#include "system/drawings.h"

#include <filesystem>
#include <fstream>
#include <map>

#include "system/places.h"

namespace qor {
static std::map<std::string, std::string> ReadDrawings() {
  std::map<std::string, std::string> drawings;
  std::error_code ignored;
  for (const auto& entry : std::filesystem::directory_iterator(ResourceFolder(), ignored)) {
    if (entry.path().extension() != ".icons") continue;
    std::ifstream file(entry.path());
    for (std::string line; std::getline(file, line);)
      if (size_t end = line.find(" = "); end != line.npos && line[0] != '#')
        drawings[line.substr(0, end)] = line.substr(end + 3);
  }
  return drawings;
}

const std::string* FindDrawing(const std::string& icon) {
  static const std::map<std::string, std::string> drawings = ReadDrawings();
  if (icon.find(' ') != icon.npos) return &icon;
  auto found = drawings.find(icon);
  return found == drawings.end() ? nullptr : &found->second;
}
}  // namespace qor
