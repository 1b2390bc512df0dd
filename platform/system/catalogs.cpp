// Catalogs are read once, on their first use.
#include "system/catalogs.h"

#include <fstream>
#include <map>

#include "system/places.h"

using Messages = std::map<std::string, QORUnicodeString>;

static Messages Read(std::istream& file) {
  Messages out;
  for (std::string line; std::getline(file, line);) {
    if (!line.empty() && line.back() == '\r') line.pop_back();
    size_t equals = line.find('=');
    if (equals == line.npos || line[0] == '#') continue;
    size_t keyEnd = line.find_last_not_of(" \t", equals - 1), start = line.find_first_not_of(" \t", equals + 1);
    if (equals == 0 || keyEnd == line.npos) continue;
    QORUnicodeString text = start == line.npos ? "" : line.substr(start);
    text.ReplaceSubString("\\n", "\n");
    text.ReplaceSubString("\\ ", " ");  // keeps a blank at the beginning
    out.emplace(line.substr(0, keyEnd + 1), text);
  }
  return out;
}

// Null when no library brings this catalog.
static const Messages* Catalog(const std::string& name) {
  static auto* catalogs = new std::map<std::string, const Messages*>;
  auto [entry, isNew] = catalogs->try_emplace(name, nullptr);
  if (isNew && !name.empty() && name.find('/') == name.npos)
    if (std::ifstream file(qor::ResourceFolder() + "/" + name + ".txt"); file) entry->second = new Messages(Read(file));
  return entry->second;
}

const QORUnicodeString* qor::FindMessage(const char* catalog, const char* key) {
  const Messages* messages = catalog && key ? Catalog(catalog) : nullptr;
  if (!messages) return nullptr;
  auto found = messages->find(key);
  return found == messages->end() ? nullptr : &found->second;
}

// One pass, from the left: what a parameter brings is text, not another place for parameters.
static QORUnicodeString Insert(const std::string& text, const QORUnicodeString* parameters, int count) {
  std::string out;
  for (size_t i = 0; i < text.size();) {
    size_t end = i + 2;
    int number = 0;
    if (text.compare(i, 2, "/p") == 0)
      for (; end < text.size() && text[end] >= '0' && text[end] <= '9' && number <= count; ++end)
        number = number * 10 + text[end] - '0';
    if (number >= 1 && number <= count) {
      out += parameters[number - 1].ToUtf8();
      i = end;
    } else {
      out += text[i++];
    }
  }
  return out;
}

QORUnicodeString QORMsgCatalog::BuildMessage(const char* catalog, const char* key, const QORUnicodeString* parameters,
                                             int count, const char* defaultText) {
  const QORUnicodeString* message = qor::FindMessage(catalog, key);
  return message ? Insert(message->ToUtf8(), parameters, parameters ? count : 0) : QORUnicodeString(defaultText);
}

int QORMsgCatalog::LoadMsgCatalog(const char* name) {
  catalog = name;
  return Catalog(catalog.Characters()) != nullptr;
}

QORUnicodeString QORMsgCatalog::BuildMessage(const char* key, const QORUnicodeString* parameters, int count,
                                             const char* defaultText) const {
  return BuildMessage(catalog, key, parameters, count, defaultText);
}
