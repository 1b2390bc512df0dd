#pragma once
#include "PartKernel/interfaces/QORICst.h"

class QORDocument;

namespace qor {
// Whether the constraint has lost what it held, and waits for people. What it holds may also lie in a file that is
// missing: then it comes back with that, and people are told of the file.
bool HoldsNothing(const QORICst_var& constraint);
// "Coincidence.1, Coincidence.1 of Stand": each assembly numbers its own. Those of the document that people look at
// come first. Whoever tells of the same ones tells the same text.
QORUnicodeString NameConstraints(const QORListValQORBaseUnknown_var& constraints, const QORDocument* shown);
}  // namespace qor
