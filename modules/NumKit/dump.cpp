#include "NumKit/dump.h"

#include <iostream>

namespace qor {
std::ostream& StreamOrOutput(std::ostream* stream) { return stream ? *stream : std::cout; }

void DumpRow(std::ostream& s, std::streamsize field, const char* open, const char* between, const char* close,
             std::initializer_list<double> numbers) {
  s.width(0);  // else it would pad the opening text
  auto flags = s.setf(std::ios::right, std::ios::adjustfield);
  const char* before = open;
  for (double number : numbers) {
    s << before;
    s.width(field);
    s << number;
    before = between;
  }
  s << close << '\n';
  s.flags(flags);
}
}  // namespace qor
