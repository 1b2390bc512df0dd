#include "geometry/rounding/descent.h"

#include <algorithm>

#include "geometry/operators/origins.h"

namespace qor::kernel {
bool IsListed(const QORListValQORGeometry_var& list, const QORCell_var& cell) {
  return std::ranges::any_of(list, [&](auto& one) { return one->GetImpl() == cell->GetImpl(); });
}

static bool IsIn(const QORBody_var& body, const QORCell_var& cell) {
  return OperandOf(body).Holds(Behind<QORZRKCell>(cell));
}

void FollowCell(const QORCell_var& cell, const QORZRKJournalList& journal, const QORBody_var& body,
                QORListValQORCell_var& found) {
  if (IsIn(body, cell)) {
    found.Append(cell);
    return;
  }
  for (auto& item : journal.items)
    if (item.type == JournalModification && IsListed(item.before, cell))
      for (auto& next : item.after) FollowCell(next, journal, body, found);
}

QORCell_var SourceOf(const QORCell_var& cell, const QORZRKJournalList& journal, const QORBody_var& body) {
  if (IsIn(body, cell)) return cell;
  for (auto& item : journal.items)
    if (item.type == JournalModification && IsListed(item.after, cell))
      return SourceOf(item.before.begin()[0], journal, body);
  return cell;
}
}  // namespace qor::kernel
