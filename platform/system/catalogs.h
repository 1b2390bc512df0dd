#pragma once
// Message catalogs: resources/<catalog>.txt of every library, one "key = text" a line.
#include "system/text.h"

class QORMsgCatalog {
 public:
  // The message with its parameters in place of "/p1", "/p2" …; without such a message the default, even an empty one.
  static QORUnicodeString BuildMessage(const char* catalog, const char* key,
                                       const QORUnicodeString* parameters = nullptr, int count = 0,
                                       const char* defaultText = "");

  QORMsgCatalog() = default;
  int LoadMsgCatalog(const char* catalog);  // 1 when the catalog exists
  QORUnicodeString BuildMessage(const char* key, const QORUnicodeString* parameters = nullptr, int count = 0,
                                const char* defaultText = "") const;

 private:
  QORString catalog;
};

namespace qor {
// The text as the catalog has it, null when the key is missing.
const QORUnicodeString* FindMessage(const char* catalog, const char* key);
}  // namespace qor
