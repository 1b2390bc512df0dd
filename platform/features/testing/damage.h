#pragma once
// Random damage to what stands in a file, for those who see whether it is noticed or survived.
#include <algorithm>
#include <random>
#include <string>

namespace features {
// A few bytes, a number, a piece that is missing or there twice, an early end.
inline std::string Damage(std::string content, std::mt19937& random) {
  auto below = [&](size_t end) { return random() % end; };
  for (int changes = 1 + int(below(3)); changes--;) {
    size_t at = below(content.size());
    switch (below(6)) {
      case 0:
        content[at] = char(random());
        break;
      case 1:
        content[at] = char(content[at] + 1 - 2 * int(below(2)));
        break;
      case 2:
        content[at] = char(below(4));
        break;
      case 3:
        for (size_t i = at; i < std::min(at + 4, content.size()); ++i) content[i] = char(below(2) ? 0xff : 0x7f);
        break;
      case 4: {
        size_t from = below(content.size()),
               length = std::min({size_t(8) << below(6), content.size() - from, content.size() - at});
        content.replace(at, length, std::string(content, from, length));
        break;
      }
      case 5:
        if (!below(8)) content.resize(at + 1);
        break;
    }
  }
  return content;
}
}  // namespace features
