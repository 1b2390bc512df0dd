#include "geometry/operators/QORZRKJournalList.h"

#include <algorithm>
#include <ostream>
#include <string>
#include <unordered_set>

#include "geometry/QORDomain.h"

static QORZRKJournalList* current = nullptr;

QORZRKJournalList::~QORZRKJournalList() {
  if (current == this) current = nullptr;
}

QORZRKJournalList* QORZRKJournalList::SetJournal(QORZRKJournalList* journal) { return std::exchange(current, journal); }

QORZRKJournalList* QORZRKJournalList::currentJournal() { return current; }

void QORZRKJournalList::Report(int type, const QORListValQORGeometry_var& before,
                               const QORListValQORGeometry_var& after, const QORZRKJournalInfo* info) {
  items.push_back({type, before, after, info ? std::optional(*info) : std::nullopt});
}

void QORZRKJournalList::ReportDeletion(const QORListValQORGeometry_var& gone) { Report(JournalDeletion, gone, {}); }

void QORZRKJournalList::InsertJournal(const QORZRKJournalList* other) {
  if (!other || other == this) return;
  items.insert(items.end(), other->items.begin(), other->items.end());
  intermediates.insert(intermediates.end(), other->intermediates.begin(), other->intermediates.end());
}

void QORZRKJournalList::forget(const QORCellTable& cells) {
  std::unordered_set<const QORBaseUnknown*> gone;
  for (auto& cell : cells) gone.insert(cell->GetImpl());
  auto lose = [&](QORListValQORGeometry_var& side) {
    QORListValQORGeometry_var left;
    for (auto& object : side)
      if (!gone.count(object->GetImpl())) left.Append(object);
    bool whole = side.Size() && !left.Size();
    side = left;
    return whole;
  };
  std::erase_if(items, [&](auto& item) {
    bool noSource = lose(item.before), noResult = lose(item.after);
    return noSource || noResult;
  });
}

void QORZRKJournalList::keep(const QORBody_var& intermediate) {
  intermediates.emplace_back(new QORBody_var(intermediate), [](const QORBody_var* body) {
    if (*body) (*body)->remove();
    delete body;
  });
}

bool QORZRKJournalList::isOnTheWay(const QORCell_var& cell) const {
  for (auto& intermediate : intermediates)
    for (int i = 1; *intermediate && i <= (*intermediate)->GetNbDomains(); ++i)
      if ((*intermediate)->domain(i)->contains(cell)) return true;
  return false;
}

// One line for each item: "21 creation (0) : 12 13 -> 25", with the tags of what it speaks of.
void QORZRKJournalList::print(std::ostream& stream, int indentation) const {
  auto name = [](int type) {
    return type == JournalCreation ? "creation" : type == JournalModification ? "modification" : "deletion";
  };
  for (auto& item : items) {
    stream << std::string(std::size_t(indentation), ' ') << item.type << " " << name(item.type);
    if (item.info) stream << " (" << item.info->number << ")";
    stream << " :";
    for (auto& object : item.before) stream << " " << object->tag();
    stream << " ->";
    for (auto& object : item.after) stream << " " << object->tag();
    stream << "\n";
  }
}
