#pragma once
// How the text forms of all values write their numbers.
#include <initializer_list>
#include <ostream>

namespace qor {
std::ostream& StreamOrOutput(std::ostream*);  // null: the standard output

// Numbers right-aligned in fields of one width, between texts. The stream's format stays as it was.
void DumpRow(std::ostream&, std::streamsize field, const char* open, const char* between, const char* close,
             std::initializer_list<double> numbers);
}  // namespace qor
