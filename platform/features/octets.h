#pragma once
// Numbers and texts in the octet sequences that identify objects.
#include "features/CORBAAny.h"
#include "system/text.h"

// Numbers in identifiers are little-endian, as this machine has them.
inline int WindowsFormat(int number) { return number; }

inline _SEQUENCE_octet UnicodeToSequence(const QORUnicodeString& text) {
  std::string bytes = text.ToUtf8();
  return {bytes.begin(), bytes.end()};
}

inline QORUnicodeString SequenceToUnicode(const _SEQUENCE_octet& octets) {
  return std::string(octets.begin(), octets.end());
}
