#pragma once
// A block of bytes with its length, as containers are saved; or a text that is handed on, such as a file name.
#include <string>

#include "system/text.h"

class QORStreamArea {
 public:
  QORStreamArea() = default;

  QORStreamArea(const void* block, long length) : block(static_cast<const char*>(block), length) {}

  explicit QORStreamArea(std::string bytes) : block(std::move(bytes)) {}

  explicit QORStreamArea(const QORUnicodeString& text) : block(text.ToUtf8()) {}

  const char* GetBlock() const { return block.data(); }

  long GetLength() const { return long(block.size()); }

  QORUnicodeString Get() const { return block; }

 private:
  std::string block;
};
