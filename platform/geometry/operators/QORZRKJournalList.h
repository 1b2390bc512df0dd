#pragma once
// What an operation on geometry made of what. Names of faces, edges and vertices are told from it.
#include <iosfwd>
#include <memory>
#include <optional>
#include <vector>

#include "geometry/QORBody.h"
#include "geometry/QORCell.h"

// Which of the things was made that one operation makes of one source, such as the start or the end of a sweep.
class QORZRKJournalInfo {
 public:
  explicit QORZRKJournalInfo(int number = 0) : number(number) {}

  int number;
};

enum QORZRKJournalType { JournalCreation = 21, JournalDeletion = 22, JournalModification = 23 };

struct QORZRKJournalItem {
  int type;
  QORListValQORGeometry_var before, after;  // creations may have nothing before, deletions have nothing after
  std::optional<QORZRKJournalInfo> info;
};

class QORZRKJournalList {
 public:
  QORZRKJournalList() = default;
  QORZRKJournalList(const QORZRKJournalList&) = delete;
  ~QORZRKJournalList();

  // The lists and the info are copied.
  void Report(int type, const QORListValQORGeometry_var& before, const QORListValQORGeometry_var& after,
              const QORZRKJournalInfo* info = nullptr);
  void ReportDeletion(const QORListValQORGeometry_var& gone);
  void InsertJournal(const QORZRKJournalList* other);  // null does nothing
  void forget(const QORCellTable& cells);  // takes the cells out of all items, and items that lose one side whole

  // An operation in two steps makes cells that its result no longer has, yet names are traced through them: the body
  // that holds them is removed when the last journal that speaks of it goes.
  void keep(const QORBody_var& intermediate);
  bool isOnTheWay(const QORCell_var& cell) const;  // in such a body

  void print(std::ostream& stream, int indentation = 0) const;

  // Operations without a journal of their own report here; null ends that. Answers the journal that was set before.
  static QORZRKJournalList* SetJournal(QORZRKJournalList* journal);
  static QORZRKJournalList* currentJournal();

  std::vector<QORZRKJournalItem> items;  // may be read and retyped

 private:
  std::vector<std::shared_ptr<const QORBody_var>> intermediates;
};

namespace qor {
// While it lives, operators without a journal of their own report nowhere: for work that tells by itself what came from
// what, and removes what it made on the way.
class JournalPause {
 public:
  JournalPause() = default;
  JournalPause(const JournalPause&) = delete;

  ~JournalPause() { QORZRKJournalList::SetJournal(before); }

 private:
  QORZRKJournalList* before = QORZRKJournalList::SetJournal(nullptr);
};
}  // namespace qor
