#pragma once
// Whether a journal tells where everything in a result comes from.
#include <string>
#include <unordered_set>

#include "geometry/QORBody.h"

class QORZRKJournalList;

class QORTopCheckJournal {
 public:
  QORTopCheckJournal(const QORZRKJournalList* journal, const QORBody_var& result) : journal(journal), result(result) {}

  // What went into the operation, as a copy (1) or itself (0).
  void AddInputBody(const QORBody_var& body, int kind = 1);
  void AddInputObject(const QORGeometry_var& object, int kind = 1);

  void SetThrowOnError(int level) { throws = level > 0; }

  // Every face and border of the result is one of an input or reached by an item, and no item leads to a cell that
  // neither the result holds nor another item goes on from, unless it was made on the way. Answers the number of
  // errors; raises QOROperatorError for them when errors throw.
  int Check();

  const std::string& faults() const { return found; }  // one line each

 private:
  void Tell(const char* fault, const QORGeometry_var& object);

  const QORZRKJournalList* journal;
  QORBody_var result;
  std::unordered_set<const QORBaseUnknown*> inputs;
  std::string found;
  int count = 0;
  bool throws = false;
};
