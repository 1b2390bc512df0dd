#pragma once
// Base of all operators. They are made for one task, run, read and deleted; reading runs one that was not run yet. What
// they make belongs to the container, their owner is the caller. Creation functions answer null for missing inputs.
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"

class QORZRKJournalList;

class QORGeoOperator {
 public:
  QORGeoOperator() = default;
  QORGeoOperator(const QORGeoOperator&) = delete;
  virtual ~QORGeoOperator() = default;

  void Run();  // once, however often it is called; raises QOROperatorError when there is no sound result

  void Remove() { delete this; }

 protected:
  virtual void perform() = 0;

 private:
  bool done = false;
};

// Makes a body. What it made of what goes into the journal; null stands for the one set for all operators.
class QORTopOperator : public QORGeoOperator {
 public:
  QORBody_var GetResult() {
    Run();
    return result;
  }

 protected:
  QORTopOperator(const QORGeoFactory_var& factory, QORZRKJournalList* journal) : factory(factory), journal(journal) {}

  QORGeoFactory_var factory;
  QORZRKJournalList* journal;
  QORBody_var result;
};
