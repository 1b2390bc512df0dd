#include "naming/QORProcReport.h"

#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORReportErrors.h"
#include "naming/QORReportNamingStructure.h"
#include "naming/check.h"
#include "naming/recorder.h"

using qor::naming::Naming, qor::naming::Recorder;

QORReportAppliElt::QORReportAppliElt(long number, const QORBaseUnknown_var& object, int)
    : number(int(number)), object(object), scope(nullptr) {}

QORReportAppliElt::QORReportAppliElt(QORBrpScope* scope, int)
    : number(scope ? scope->GetAssociatedFeature() : 0),
      object(scope ? scope->GetAssociatedObject(1) : NULL_var),
      scope(scope) {}

QORString* QORReportAppliElt::GetExternalName(const QORBaseUnknown_var& cell) {
  return new QORString(std::to_string(Recorder::PositionOf(cell)));
}

void QORReportAppliElt::CreateNodes(QORBrpGraph* graph) { QORProcReport(graph).Store(this); }

void QORReportAppliElt::Check(QORBrpGraph* graph) {
  auto* named = scope ? scope : graph->FindScope(number);
  if (!named || named->IsDeleted()) qor::Raise(new QORReportGNGraphError);
  auto fault = qor::naming::FaultOf(*named);
  if (fault.empty()) return;
  qor::naming::Tell("*** " + fault + " ***");
  qor::Raise(new QORReportInternalError(fault.c_str()));
}

void QORReportNamingStructure::SetAssociatedObject(const QORUnicodeString& key, const QORBaseUnknown_var& cell) {
  roles.emplace_back(key, cell);
}

QORString QORReportNamingStructure::GetReportName(QORUnicodeString key) { return QORString(key); }

const QORUnicodeString* QORReportNamingStructure::FindKey(const QORBaseUnknown_var& cell) const {
  for (auto& [key, player] : roles)
    if (player == cell) return &key;
  return nullptr;
}

QORProcReport::QORProcReport(QORBrpGraph* graph, QORReportAppliElt** operands, int count)
    : graph(graph), operands(operands, operands + count), journal(new QORZRKJournalList) {}

QORProcReport::~QORProcReport() = default;

void QORProcReport::SetGraph(QORBrpGraph* newGraph) { graph = newGraph; }

void QORProcReport::SetOperands(QORReportAppliElt** newOperands, int count) {
  operands.assign(newOperands, newOperands + count);
}

void QORProcReport::Record(QORReportAppliElt& result, QORBrpGraph* target, QORReportAppliElt** more, int count,
                           Naming naming) {
  if (!target) qor::Raise(new QORReportGNGraphError);
  auto all = operands;
  all.insert(all.end(), more, more + count);
  qor::naming::Inputs inputs(graph ? *graph : *target, std::move(all));
  qor::naming::Journal items(*journal);
  Recorder(*target, result, inputs, items, naming).Record();
}

void QORProcReport::Store(QORReportAppliElt* result, QORReportAppliElt** more, int count) {
  Record(*result, graph, more, count, Naming::AsMade);
}

void QORProcReport::StoreInCopy(QORReportAppliElt* result, QORBrpGraph* copyGraph, int type) {
  bool isAbroad = graph && graph != copyGraph;
  Record(*result, copyGraph, nullptr, 0,
         isAbroad            ? Naming::Abroad
         : type == SameNames ? Naming::AsBefore
                             : Naming::AsCopies);
}
