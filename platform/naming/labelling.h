#pragma once
// The labels of cells. Faces that were merged from several go by those of their names that are wanted, if possible.
#include "naming/search.h"

namespace qor::naming {
[[noreturn]] void NotThere(const QORBaseUnknown_var& cell = {});
// Of these the wanted name, else the smallest one.
const Label* NameAmong(const Nodes& nodes, const Nodes& as);
// The names of the faces that meet in an edge, as they are wanted if that is possible, else the smallest ones.
Label::List SidesOf(const ScopeIndex& index, int edge, const Nodes& as);
Nodes NodesIn(const ScopeIndex& index, const Label& edge);  // the names of its faces
// Null when the cell cannot be named.
const Label* FindLabel(const ScopeIndex& index, int cell, bool isPiece, const Nodes& as = {});
// Corners are told with their order. A corner that is selected itself is not, unless faces of other shapes meet there:
// the shape that takes it out of a body has it too, and there the order is the other way round.
const Label* FindLimit(const ScopeIndex& index, int cell, const Nodes& as);
// Whether an edge that is alone may have been one of several, which come back when something goes that has taken them
// away. Curved faces meet more than once, and so do flat ones of two features, whose borders may have any form; those
// of one feature do when another one parted their edge.
bool MayHaveOthers(const ScopeIndex& index, int at);
// The corners between which an edge lies, over all its divisions. None where it is a ring.
std::vector<int> EndsOfDivided(const ScopeIndex& index, int division);
}  // namespace qor::naming
