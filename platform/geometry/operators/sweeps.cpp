// Profiles drawn along a vector or turned about an axis.
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <optional>
#include <set>

#include "NumKit/QORMathLine.h"
#include "geometry/QORPrimitives.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/profile.h"

namespace qor {
using namespace kernel;

namespace {
enum Part { Side, Start, End };  // their numbers in the journal

template <class Maker>
void TellEnds(Origins& origins, Maker& maker, const TopoDS_Shape& swept, QORZRKCell* source) {
  origins.Tell(JournalCreation, source, maker.FirstShape(swept), Start);
  origins.Tell(JournalCreation, source, maker.LastShape(swept), End);
}

// A full turn has no ends. The kernel does not tell which edge a flat side comes from: it lies between the rims that
// the ends of the edge made.
void TellFlatSides(Origins& origins, BRepPrimAPI_MakeRevol& maker, const QORZRKBody& profile,
                   const QORZRKBody& result) {
  using Rims = std::set<const QORZRKCell*>;
  for (auto& edge : profile.Table()[1]) {
    if (!maker.Generated(edge->shape).IsEmpty()) continue;
    Rims rims;
    for (auto& end : static_cast<QORZRKEdge&>(*edge).ends)
      for (auto& rim : maker.Generated(end->shape))
        if (auto* cell = result.container->FindCell(rim); cell && result.Holds(cell)) rims.insert(cell);
    if (rims.empty()) continue;
    for (auto& use : result.UsesOf(*rims.begin())) {
      Rims around;
      for (auto& border : use.by->borders) around.insert(border.cell);
      if (around == rims) origins.Tell(JournalCreation, edge, use.by->shape, Side);
    }
  }
}

template <class Maker>
void PlaceSides(Maker& maker, const TopoDS_Shape& swept, bool hasEnds, const QORMathPlane& about) {
  TopTools_MapOfShape ends;
  if (hasEnds)
    for (auto& face : PartsOf(swept, TopAbs_FACE)) {
      ends.Add(maker.FirstShape(face));
      ends.Add(maker.LastShape(face));
    }
  for (auto& face : PartsOf(maker.Shape(), TopAbs_FACE))
    if (!ends.Contains(face)) PlaceFlatFace(TopoDS::Face(face), about);
}

template <class Maker>
QORBody_var Sweep(const QORGeoFactory_var& factory, Maker& maker, const TopoDS_Shape& swept, const QORZRKBody& profile,
                  bool hasEnds, QORZRKJournalList* journal, const SweptSketch* sketch) {
  if (sketch) PlaceSides(maker, swept, hasEnds, sketch->sides);
  QORBody_var result = MakeResult(factory, maker.Shape());
  if (!journal) return result;
  Origins origins;
  for (int dimension : {1, 0})
    for (auto& cell : profile.Table()[dimension]) {
      for (auto& side : maker.Generated(cell->shape)) origins.Tell(JournalCreation, cell, side, Side);
      if (hasEnds && dimension == 1) TellEnds(origins, maker, cell->shape, cell);
    }
  if (hasEnds)
    for (auto& face : PartsOf(swept, TopAbs_FACE)) TellEnds(origins, maker, face, nullptr);
  if constexpr (std::is_same_v<Maker, BRepPrimAPI_MakeRevol>)
    if (!hasEnds) TellFlatSides(origins, maker, profile, OperandOf(result));
  origins.Write(*journal, OperandOf(result));
  return result;
}
}  // namespace

QORBody_var CreatePrism(const QORGeoFactory_var& factory, const QORBody_var& profile, const QORMathVector& along,
                        QORZRKJournalList* journal, const SweptSketch* sketch) {
  auto& operand = OperandOf(profile);
  RequireLength(along.Norm());
  return Run([&] {
    TopoDS_Shape swept = SweptShapeOf(operand, sketch ? &sketch->profile : nullptr);
    std::optional<BRepPrimAPI_MakePrism> maker;
    Shielded([&] { maker.emplace(swept, Kernel(along), true); });
    return Sweep(factory, *maker, swept, operand, true, JournalOr(journal), sketch);
  });
}

QORBody_var CreateRevolution(const QORGeoFactory_var& factory, const QORBody_var& profile, const QORMathLine& line,
                             double angle, QORZRKJournalList* journal, const SweptSketch* sketch) {
  auto& operand = OperandOf(profile);
  if (!(std::abs(angle) > Precision::Angular())) RaiseInput("No angle to turn a profile by");
  if (!(std::abs(angle) < QOR2PI + Precision::Angular())) RaiseInput("A profile turns once at most");
  if (QORMathVector(line.GetDirection()).Norm() < Precision::Confusion()) RaiseInput("An axis without a direction");
  return Run([&] {
    gp_Ax1 axis(Kernel(line.GetOrigin()), gp_Dir(Kernel(QORMathVector(line.GetDirection()))));
    if (angle < 0) axis.Reverse();
    TopoDS_Shape swept = SweptShapeOf(operand, sketch ? &sketch->profile : nullptr);
    bool isFullTurn = std::abs(angle) > QOR2PI - Precision::Angular();
    std::optional<BRepPrimAPI_MakeRevol> maker;
    Shielded(
        [&] { isFullTurn ? maker.emplace(swept, axis, true) : maker.emplace(swept, axis, std::abs(angle), true); });
    return Sweep(factory, *maker, swept, operand, !isFullTurn, JournalOr(journal), sketch);
  });
}
}  // namespace qor
