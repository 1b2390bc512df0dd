#include "features/records/Names.h"

#include <deque>
#include <unordered_map>

namespace features {
namespace {
struct Table {
  std::unordered_map<std::u16string, Name> numbers;
  std::deque<QORUnicodeString> texts;

  Table() {
    for (const char* reserved : {"", " reference", " session inputs", " external inputs"}) Add(reserved);
  }

  Name Add(const QORUnicodeString& text) {
    auto [at, fresh] = numbers.emplace(text.Characters(), Name(texts.size()));
    if (fresh) texts.push_back(text);
    return at->second;
  }
};

Table& Names() {
  static auto* table = new Table;  // keys outlive everything
  return *table;
}
}  // namespace

Name NameOf(const QORUnicodeString& text) { return Names().Add(text); }

const QORUnicodeString& TextOf(Name name) { return Names().texts[name]; }
}  // namespace features
