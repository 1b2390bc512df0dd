#include "ReelCore/paths.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <vector>

#include "commands/frame/QORApplication.h"
#include "system/files.h"

QORString GetExtensionFromFile(const QORString& path) {
  QORString directory, name;
  QORSplitPath(path, directory, name);
  std::size_t dot = name.Characters().rfind('.');
  return dot == 0 || dot == std::string::npos ? "." : name.Characters().substr(dot);
}

QORUnicodeString GetFileWithoutExtension(const QORString& path, char separator) {
  std::size_t last = path.Characters().rfind(separator);
  return path.Characters().substr(0, last == 0 ? std::string::npos : last);
}

namespace {
using Text = std::u16string;
constexpr int LongestPath = 260, UsualLength = 40;

bool IsSeparator(char16_t letter) { return letter == '\\' || letter == '/'; }

class Buffer {
 public:
  const char* Keep(const Text& text) {
    bytes[QORUnicodeString(text).ToUtf8().copy(bytes, sizeof bytes - 1)] = 0;
    return bytes;
  }

 private:
  char bytes[3 * LongestPath + 2];  // a character takes up to three; then a backslash and the end
};

// Of the places that fit, the one with the least distance; the first of equal ones.
template <class Fits, class Distance>
std::optional<int> Nearest(const std::vector<int>& places, Fits fits, Distance distance) {
  std::optional<int> best;
  for (int place : places)
    if (fits(place) && (!best || std::abs(distance(place)) < std::abs(distance(*best)))) best = place;
  return best;
}

// About a third for the head and two for the tail, both cut at separators where that fits.
Text WithoutMiddle(const Text& path, int most) {
  int length = int(path.size()), third = most / 3;
  std::vector<int> cuts;
  for (int i = 0; i < length; ++i)
    if (IsSeparator(path[i])) cuts.push_back(i);

  auto headEnd = Nearest(
      cuts, [&](int at) { return at <= most; }, [&](int at) { return at - third; });
  int head = headEnd && *headEnd != cuts.front() ? *headEnd + 1 : third;
  auto fits = [&](int at) { return head + length - at < most; };
  int tail = Nearest({cuts.rbegin(), cuts.rend() - 1}, fits, [&](int at) {
               return length - at - 2 * third;
             }).value_or(2 * third);
  if (!fits(tail)) {  // the last name is too long: only its end is shown
    if (head > 2 * third) head = third;
    tail = length - std::max(most - head - 3, 0);
  }
  return path.substr(0, head) + Text(most - head - (length - tail), '.') + path.substr(tail);
}
}  // namespace

const char* QORGetValidDirectory(const char* directory) {
  static Buffer buffer;
  if (!directory) return nullptr;
  Text text = QORUnicodeString(directory).Characters().substr(0, LongestPath);
  return buffer.Keep(text.size() > 1 && !IsSeparator(text.back()) ? text + u'\\' : text);
}

const char* QORGetCurrentDirectory() {
  static Buffer buffer;
  std::error_code unknown;
  Text text = QORUnicodeString(std::filesystem::current_path(unknown).string()).Characters();
  if (text.size() > LongestPath) text.clear();
  return buffer.Keep(text.size() > 1 ? text + u'\\' : text);
}

const char* resizePath(const char* path, int most) {
  static Buffer buffer;
  if (!path || !*path) return nullptr;
  if (most <= 0 || most > LongestPath) most = UsualLength;
  Text text = QORUnicodeString(path).Characters();
  if (int(text.size()) < most) return buffer.Keep(text);
  if (std::ranges::any_of(text, IsSeparator)) return buffer.Keep(WithoutMiddle(text, most));
  int dots = std::min(most, 5);
  return buffer.Keep(text.substr(0, most - dots) + Text(dots, '.'));
}

int GetTimeInMilliSeconds() {
  auto* application = QORApplication::MainApplication();
  long time = application ? application->GetTime() + 1
                          : std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
  return int(time) ? int(time) : 1;
}
