#pragma once
// Makes the content of a new library from a text table. Each row is "number | family | material | density | #rrggbb",
// lines that begin with "#" are comments.
//
// A link from a part holds the place of a material in the file, which comes from the number of its row: rows may come,
// go and move, as long as a number always means the same material.
#include <istream>

class QORDocument;

void FillLibrary(QORDocument* library, std::istream& table);  // an error for a row that cannot be understood
