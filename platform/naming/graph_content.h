#pragma once
// What a naming graph holds, for the sources that implement it.
#include <map>
#include <unordered_map>

#include "features/QORINamingContext.h"
#include "naming/QORBrpGraph.h"

struct QORBrpGraph::Content {
  class Reader;  // of a saved graph

  // A scope changed as a whole: its state, or its lists as they were before they were edited.
  struct Record {
    QORBrpScope* scope;
    QORBrpScope::State from, to;
    std::unique_ptr<QORBrpScope::Lists> lists;
  };

  struct Transaction {
    std::vector<Record> records;
    bool isUndone = false;
  };

  QORINamingContext_var context;
  std::vector<QORBrpScope*> scopes;  // both in order of creation, none ever leaves
  std::vector<QORBrpObject*> nodes;
  unsigned long next = 1;  // element number
  QORBrpScope* current = nullptr;
  std::size_t full = 0;                          // nodes that know something
  std::size_t fullAtMost = 0;                    // when there are more, it is time to look for those that nobody needs
  std::unordered_map<int, QORBrpScope*> active;  // by feature
  std::unordered_map<int, std::vector<QORBrpRoot*>> standsFor;  // by the tag of a cell, body or geometry
  std::vector<QORBrpScope*> listed;                             // those not deleted, made when asked for
  std::map<int, Transaction> transactions;                      // by number, until they are forgotten
  int newest = 0, open = 0;                                     // numbers

  Transaction* Find(int number) {
    auto found = transactions.find(number);
    return found == transactions.end() ? nullptr : &found->second;
  }

  void FitToPresent(Record&);
};
