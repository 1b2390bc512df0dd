#pragma once
// From labels to cells and back.
#include <vector>

#include "naming/index.h"
#include "naming/label.h"

namespace qor::naming {
// A cell that a label names, with a node for each face, border or wire edge in the label.
struct Match {
  int cell;
  std::vector<QORBrpObject*> nodes;
  bool isEitherWay = false;  // an edge whose faces could change places: it has no first face to run along
};

// What there is to be known of the last result.
struct Last {
  Label::List names{};  // of the parts
  QORBody_var place{};  // where they were
};

// What the label names in the scope; throws QORReportConnexityError when that is gone or cannot be decided. A piece
// that has lost an end since is what bears the last names. Once others have moved over it until it would end before it
// begins, what begins or ends there may be any other one: then only what lies where it was is meant.
std::vector<Match> Resolve(const ScopeIndex& index, const Label* label, const Last& last = {});

// Others may part a piece of an edge, and then take away an end by which it is known: the label does not tell how far
// it went there. So these are the names of all its parts, for who asks again in the next result. None when the label is
// enough.
Label::List NamesOfParts(const ScopeIndex& index, const Label* label, const Last& last = {});

// Seams of round faces divide their rims, where nobody sees it and who cuts or rounds an edge goes on. So this is the
// same edge with all that it goes over into. What is left of a ring in one piece stays meant as long as that is so.
const Label* Undivided(const ScopeIndex& index, const Label* edge);

// The edge that ends a round face at a flat one, all that these have in common, is known by them or by its corners.
// Once the round face runs another way it may break out of the flat one, and meet it all along. So this is the same
// edge as the end that it is.
const Label* AtRoundEnd(const ScopeIndex& index, const Label* edge);

// The label of a cell. When it names other cells too, a piece gets what tells it from these; a vertex always does,
// since it is no piece of anything larger. Faces that were merged from several, also those beside an edge, go by the
// given ones of their names.
const Label* LabelOf(const ScopeIndex& index, int cell, bool isPiece, const std::vector<QORBrpObject*>& as = {});
}  // namespace qor::naming
