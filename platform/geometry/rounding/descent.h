#pragma once
// Which cells of a body came from those of an earlier one, by a journal that may reach from one to the other in several
// steps.
#include "geometry/operators/QORZRKJournalList.h"

namespace qor::kernel {
bool IsListed(const QORListValQORGeometry_var&, const QORCell_var&);

// Appends what the cell is in the body.
void FollowCell(const QORCell_var&, const QORZRKJournalList&, const QORBody_var& body, QORListValQORCell_var& found);

// What the cell was in the earlier body.
QORCell_var SourceOf(const QORCell_var&, const QORZRKJournalList&, const QORBody_var& body);
}  // namespace qor::kernel
