// Adding, removing and intersecting bodies.
#include <BOPAlgo_Alerts.hxx>
#include <BRepAlgoAPI_BooleanOperation.hxx>
#include <BRepTools_History.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <unordered_set>

#include "geometry/QORBodyOperations.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/origins.h"

namespace qor {
using namespace kernel;

static BOPAlgo_Operation OperationFor(Combination how) {
  switch (how) {
    case Combination::Add:
      return BOPAlgo_FUSE;
    case Combination::Remove:
      return BOPAlgo_CUT;
    default:
      return BOPAlgo_COMMON;
  }
}

static void Combine(BRepAlgoAPI_BooleanOperation& operation, Combination how, const TopoDS_Shape& body,
                    const TopoDS_Shape& tool) {
  TopTools_ListOfShape bodies, tools;
  bodies.Append(body);
  tools.Append(tool);
  operation.SetArguments(bodies);
  operation.SetTools(tools);
  operation.SetOperation(OperationFor(how));
  operation.SetNonDestructive(true);  // the cells of the operands stay as they are
  operation.Build();
  // The kernel may fail to intersect two faces, warn of it and answer the body uncut.
  if (operation.HasErrors() || operation.HasWarnings()) {
    operation.DumpWarnings(std::cerr);
    RaiseOperator("The bodies could not be combined");
  }
}

QORBody_var CombineBodies(const QORGeoFactory_var& factory, Combination how, const QORBody_var& body,
                          const QORBody_var& tool, QORZRKJournalList* given) {
  auto &first = OperandOf(body), &second = OperandOf(tool);
  return Run([&] {
    BRepAlgoAPI_BooleanOperation operation;
    Combine(operation, how, first.shape, second.shape);
    if (PartsOf(operation.Shape(), TopAbs_VERTEX).empty()) RaiseOperator("Nothing is left of the body");

    // Faces that continue each other become one in a second step.
    ShapeUpgrade_UnifySameDomain merging(operation.Shape());
    merging.AllowInternalEdges(false);
    merging.Build();
    QORBody_var result = MakeBody(factory, merging.Shape());
    auto* journal = JournalOr(given);
    if (!journal) return result;

    auto& last = OperandOf(result);
    Origins combined;
    combined.Ask(operation, first);
    combined.Ask(operation, second);
    if (!merging.History()->HasModified()) {
      combined.Write(*journal, last);
      return result;
    }
    QORBody_var between = MakeBody(factory, operation.Shape());
    Origins merged;
    merged.Ask(*merging.History(), OperandOf(between));
    QORZRKJournalList second;
    merged.Write(second, last);
    std::unordered_set<const QORBaseUnknown*> goingOn;
    for (auto& item : second.items)
      for (auto& object : item.before) goingOn.insert(object->GetImpl());
    combined.Write(*journal, OperandOf(between),
                   [&](auto& cell) { return last.Holds(&cell) || goingOn.count(cell.GetImpl()); });
    journal->InsertJournal(&second);
    journal->keep(between);
    return result;
  });
}
}  // namespace qor
