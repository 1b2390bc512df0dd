// Adding, removing and intersecting bodies.
#include <BOPAlgo_Alerts.hxx>
#include <BRepAlgoAPI_BooleanOperation.hxx>
#include <BRepCheck_Wire.hxx>
#include <BRepTools_History.hxx>
#include <Message_Report.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <unordered_set>

#include "geometry/QORBodyOperations.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/mass.h"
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

// The kernel may fail to intersect two faces and answer the body uncut, with no more than a warning. Only these warn of
// nothing bad.
static bool HasFailed(BRepAlgoAPI_BooleanOperation& operation) {
  const Handle(Standard_Type)
      harmless[] = {STANDARD_TYPE(BOPAlgo_AlertUnableToOrientTheShape), STANDARD_TYPE(BOPAlgo_AlertTooSmallEdge),
                    STANDARD_TYPE(BOPAlgo_AlertNotSplittableEdge), STANDARD_TYPE(BOPAlgo_AlertBadPositioning)};
  if (operation.HasErrors()) return true;
  for (auto& alert : operation.GetReport()->GetAlerts(Message_Warning))
    if (std::find(std::begin(harmless), std::end(harmless), alert->DynamicType()) == std::end(harmless)) return true;
  return false;
}

// Solids that only touch along a line make the kernel turn one of them inside out, without any warning.
static bool IsPossible(Combination how, double body, double tool, double result) {
  double slack = 1e-3 * (body + tool);
  auto isBetween = [&](double low, double high) { return result > low - slack && result < high + slack; };
  switch (how) {
    case Combination::Add:
      return isBetween(std::max(body, tool), body + tool);
    case Combination::Remove:
      return isBetween(body - tool, body);
    default:
      return isBetween(0, std::min(body, tool));
  }
}

static void Combine(BRepAlgoAPI_BooleanOperation& operation, Combination how, QORZRKBody& body, QORZRKBody& tool) {
  TopTools_ListOfShape bodies, tools;
  bodies.Append(body.shape);
  tools.Append(tool.shape);
  operation.SetArguments(bodies);
  operation.SetTools(tools);
  operation.SetOperation(OperationFor(how));
  operation.SetNonDestructive(true);  // the cells of the operands stay as they are
  operation.Build();
  if (HasFailed(operation)) RaiseOperator("The bodies could not be combined");
  if (PartsOf(operation.Shape(), TopAbs_VERTEX).empty()) RaiseOperator("Nothing is left of the body");
  bool areSolids = !body.table[3].empty() && !tool.table[3].empty();
  if (areSolids && !IsPossible(how, MassOf(body).volume, MassOf(tool).volume, VolumeOf(operation.Shape())))
    RaiseOperator("The bodies could not be combined");
}

// Faces that continue each other become one. What the kernel spoils on the way stays unmerged.
class Merging {
 public:
  explicit Merging(const TopoDS_Shape& whole) : shape(whole) {
    ShapeUpgrade_UnifySameDomain unification(whole);
    unification.AllowInternalEdges(false);
    try {
      unification.Build();
    } catch (const Standard_Failure&) {
      return;
    }
    if (!unification.History()->HasModified() || !IsSound(whole, unification.Shape())) return;
    shape = unification.Shape();
    history = unification.History();
  }

  TopoDS_Shape shape;
  Handle(BRepTools_History) history;  // null when nothing was merged

 private:
  static bool IsSound(const TopoDS_Shape& before, const TopoDS_Shape& after) {
    double volume = VolumeOf(before);
    if (std::abs(VolumeOf(after) - volume) > 1e-3 * volume) return false;
    TopTools_MapOfShape old;
    TopExp::MapShapes(before, old);
    for (auto& face : PartsOf(after, TopAbs_FACE)) {
      if (old.Contains(face)) continue;
      TopoDS_Edge one, other;
      for (auto& wire : PartsOf(face, TopAbs_WIRE))
        if (BRepCheck_Wire(TopoDS::Wire(wire)).SelfIntersect(TopoDS::Face(face), one, other) != BRepCheck_NoError)
          return false;
    }
    return true;
  }
};

QORBody_var CombineBodies(const QORGeoFactory_var& factory, Combination how, const QORBody_var& body,
                          const QORBody_var& tool, QORZRKJournalList* given) {
  auto &first = OperandOf(body), &second = OperandOf(tool);
  return Run([&] {
    BRepAlgoAPI_BooleanOperation operation;
    Combine(operation, how, first, second);
    Merging merging(operation.Shape());
    auto* journal = JournalOr(given);
    if (!journal) return MakeBody(factory, merging.shape);

    Origins combined;
    combined.Ask(operation, first);
    combined.Ask(operation, second);
    QORBody_var between = MakeBody(factory, operation.Shape());
    if (merging.history.IsNull()) {
      combined.Write(*journal, OperandOf(between));
      return between;
    }

    QORBody_var result = MakeBody(factory, merging.shape);
    auto& last = OperandOf(result);
    Origins merged;
    merged.Ask(*merging.history, OperandOf(between));
    QORZRKJournalList merges;
    merged.Write(merges, last);
    std::unordered_set<const QORBaseUnknown*> goingOn;
    for (auto& item : merges.items)
      for (auto& object : item.before) goingOn.insert(object->GetImpl());
    combined.Write(*journal, OperandOf(between),
                   [&](auto& cell) { return last.Holds(&cell) || goingOn.count(cell.GetImpl()); });
    journal->InsertJournal(&merges);
    journal->keep(between);
    return result;
  });
}
}  // namespace qor
