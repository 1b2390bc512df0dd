#pragma once
// The report of one modeling operation: from what went in, what came out and the journal between them it makes the
// scope that names the result.
#include <memory>

#include "naming/QORReportAppliElt.h"
class QORZRKJournalList;

namespace qor::naming {
enum class Naming;
}

class QORProcReport {
 public:
  // Operands stay their owner's. Everything may be missing and follow later.
  explicit QORProcReport(QORBrpGraph* graph = nullptr, QORReportAppliElt** operands = nullptr, int count = 0);
  ~QORProcReport();
  QORProcReport(const QORProcReport&) = delete;
  QORProcReport& operator=(const QORProcReport&) = delete;

  void SetGraph(QORBrpGraph* graph);
  void SetOperands(QORReportAppliElt** operands, int count);

  QORZRKJournalList* GetZRKJournal() const { return journal.get(); }  // stays with the report, never null

  // Names the result and makes its scope the active one of its feature. When it throws, the graph is as before.
  void Store(QORReportAppliElt* result, QORReportAppliElt** operands = nullptr, int count = 0);

  enum CopyType { NewNames = 0, SameNames = 1, NewNamesOfMoved = 2, NewNamesOfImport = 3 };

  // The same for a copy, named after its source: every face keeps its very name, or the copy has names of its own.
  void StoreInCopy(QORReportAppliElt* result, QORBrpGraph* graph, int type);

 private:
  void Record(QORReportAppliElt& result, QORBrpGraph* target, QORReportAppliElt** more, int count,
              qor::naming::Naming naming);

  QORBrpGraph* graph;
  std::vector<QORReportAppliElt*> operands;
  std::unique_ptr<QORZRKJournalList> journal;
};
