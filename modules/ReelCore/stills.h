#pragma once
// The names of a series of still images: the movie "shot.jpg" is written as "shot_0.jpg", "shot_1.jpg" and so on.
#include <string>

namespace reel {
inline constexpr const char* StillSuffix = ".jpg";

std::string StillToWrite(const std::string& movie, int index);

// A series is read by the name of its movie or of any of its files. Numbers below 10 may have a leading 0.
std::string StillToRead(const std::string& identifier, int index);
bool HasStills(const std::string& identifier);  // with any number
}  // namespace reel
