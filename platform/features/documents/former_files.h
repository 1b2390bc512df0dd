#pragma once
// Documents move, and are copied and saved anew, by people and by other programs. Each remembers where it stood, and
// what it had in it then: that tells where a file is by now, and which files were one once.
#include <string>
#include <vector>

#include "features/records/Document.h"

class QORDocument;

namespace features {
bool IsThere(const std::string& file);  // or open
// Where the file would be if it had moved from that folder together with the document.
std::string MoveAlong(const std::string& file, const std::string& from, const QORDocument&);
// The file remembers that it was saved at that place, under the same name.
bool WasSavedAt(const std::string& file, const std::string& place);

// One of the two files was copied or saved anew from the other, or both from a third.
bool AreCopies(const QORDocument&, const QORDocument&);
// The document was copied to its folder since it was saved, but not this file, which lay beside it or in a folder below
// that came along. What lay elsewhere, such as a library, is not forgotten.
bool WasForgotten(const QORDocument& copy, const std::string& file);
// The same feature in such another document; null when it was made later.
Feature* FindTwin(const Feature&, const QORDocument& other);
// The feature of a copy was in that assembly as well, in which the document follows others.
bool WasIn(const std::string& assembly, const Feature& ofCopy, const Document&);
// Open copies of the assembly that show the document.
std::vector<QORDocument*> ListCopiesAround(const QORDocument&, const std::string& assembly);
}  // namespace features
