#include "ReelCore/stills.h"

#include <algorithm>

#include "ReelCore/paths.h"
#include "system/files.h"

namespace reel {
namespace {
// What stands before and behind the number.
struct Series {
  std::string head, extension;

  std::string Name(const std::string& number) const { return head + number + extension; }
};

bool Exists(const std::string& path) { return qor::FileSize(path.c_str()) >= 0; }

// Dots and underscores of directories do not count.
std::string WithoutEnd(const std::string& path, char separator) {
  QORString directory, name;
  QORSplitPath(path.c_str(), directory, name);
  return path.substr(0, path.size() - name.Characters().size()) + GetFileWithoutExtension(name, separator).ToUtf8();
}

Series OfMovie(const std::string& movie) { return {WithoutEnd(movie, '.') + "_", StillSuffix}; }

// "take_2.jpg" is a movie when its first frame is there, else a frame of "take.jpg".
Series Find(const std::string& identifier) {
  if (Series own = OfMovie(identifier); Exists(own.Name("0"))) return own;
  std::string extension = GetExtensionFromFile(identifier).Characters();
  return {WithoutEnd(WithoutEnd(identifier, '.'), '_') + "_", extension.size() < 2 ? StillSuffix : extension};
}
}  // namespace

std::string StillToWrite(const std::string& movie, int index) { return OfMovie(movie).Name(std::to_string(index)); }

std::string StillToRead(const std::string& identifier, int index) {
  Series series = Find(identifier);
  QORUnicodeString padded;
  padded.BuildFromNum(index, "%.2d");
  std::string name = series.Name(padded.ToUtf8());
  return Exists(name) ? name : series.Name(std::to_string(index));
}

bool HasStills(const std::string& identifier) {
  Series series = Find(identifier);
  QORString directory, head;
  QORSplitPath(series.head.c_str(), directory, head);
  return std::ranges::any_of(qor::ListDirectory(directory.IsNull() ? "." : directory), [&](const std::string& name) {
    std::size_t from = head.Characters().size(), to = name.find_first_not_of("0123456789", from);
    return name.starts_with(head.Characters()) && to > from && to != name.npos && name.substr(to) == series.extension;
  });
}
}  // namespace reel
