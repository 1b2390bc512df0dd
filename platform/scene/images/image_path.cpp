#include "scene/images/image_path.h"

#include <filesystem>

#include "system/places.h"

std::string qor::FindImageFile(const std::string& name) {
  std::string path = ResourceFolder() + "/" + name;
  std::error_code ignored;
  return std::filesystem::exists(path, ignored) ? path : "";
}
