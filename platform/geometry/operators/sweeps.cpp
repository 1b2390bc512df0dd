// Profiles drawn along a vector or turned about an axis.
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <optional>
#include <set>

#include "NumKit/QORMathLine.h"
#include "geometry/QORBodyOperations.h"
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
void TellFlatSide(Origins& origins, BRepPrimAPI_MakeRevol& maker, const TopoDS_Shape& edge, QORZRKCell* source,
                  const QORZRKBody& result) {
  if (!maker.Generated(edge).IsEmpty()) return;
  using Rims = std::set<const QORZRKCell*>;
  Rims rims;
  for (auto& end : PartsOf(edge, TopAbs_VERTEX))
    for (auto& rim : maker.Generated(end))
      if (auto* cell = result.container->FindCell(rim); cell && result.Holds(cell)) rims.insert(cell);
  if (rims.empty()) return;
  for (auto& use : result.UsesOf(*rims.begin())) {
    Rims around;
    for (auto& border : use.by->borders) around.insert(border.cell);
    if (around == rims) origins.Tell(JournalCreation, source, use.by->shape, Side);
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
void Tell(QORZRKJournalList& journal, Maker& maker, const SweptProfile& swept, const QORZRKBody& profile, bool hasEnds,
          const QORZRKBody& result) {
  Origins origins;
  for (int dimension : {1, 0})
    for (auto& cell : profile.Table()[dimension])
      for (auto& piece : swept.PiecesOf(*cell)) {
        for (auto& side : maker.Generated(piece)) origins.Tell(JournalCreation, cell, side, Side);
        if (hasEnds && dimension == 1) TellEnds(origins, maker, piece, cell);
        if constexpr (std::is_same_v<Maker, BRepPrimAPI_MakeRevol>)
          if (!hasEnds && dimension == 1) TellFlatSide(origins, maker, piece, cell, result);
      }
  if (hasEnds)
    for (auto& face : PartsOf(swept.shape, TopAbs_FACE)) TellEnds(origins, maker, face, nullptr);
  origins.Write(journal, result);
}

template <class Maker>
QORBody_var Sweep(const QORGeoFactory_var& factory, Maker& maker, const SweptProfile& swept, const QORZRKBody& profile,
                  bool hasEnds, QORZRKJournalList* journal, const SweptSketch* sketch) {
  if (sketch) PlaceSides(maker, swept.shape, hasEnds, sketch->sides);
  QORBody_var result = MakeResult(factory, maker.Shape());
  if (journal) Tell(*journal, maker, swept, profile, hasEnds, OperandOf(result));
  return swept.isJoined ? MergeFaces(factory, result, journal) : result;
}

// The profile, or its halves when it has faces on both sides of the axis.
std::vector<TopoDS_Shape> HalvesOf(const TopoDS_Shape& swept, const gp_Ax1& axis) {
  std::vector<TopoDS_Shape> halves[2];
  for (TopoDS_Iterator part(swept); part.More(); part.Next()) {
    if (part.Value().ShapeType() != TopAbs_FACE) return {swept};
    halves[SideOf(part.Value(), axis) < 0].push_back(part.Value());
  }
  if (halves[0].empty() || halves[1].empty()) return {swept};
  return {Together(halves[0]), Together(halves[1])};
}
}  // namespace

QORBody_var CreatePrism(const QORGeoFactory_var& factory, const QORBody_var& profile, const QORMathVector& along,
                        QORZRKJournalList* journal, const SweptSketch* sketch, const QORBody_var& beside) {
  auto& operand = OperandOf(profile);
  RequireLength(along.Norm());
  return Run([&] {
    std::optional<Walls> walls;
    if (beside) walls.emplace(OperandOf(beside), Kernel(along), sketch ? &sketch->profile : nullptr);
    SweptProfile swept = SweptShapeOf(operand, sketch ? &sketch->profile : nullptr, nullptr, walls ? &*walls : nullptr);
    std::optional<BRepPrimAPI_MakePrism> maker;
    Shielded([&] { maker.emplace(swept.shape, Kernel(along), true); });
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
    SweptProfile swept = SweptShapeOf(operand, sketch ? &sketch->profile : nullptr, &axis);
    bool isFullTurn = std::abs(angle) > QOR2PI - Precision::Angular();
    auto turn = [&](const TopoDS_Shape& part, QORZRKJournalList* told) {
      std::optional<BRepPrimAPI_MakeRevol> maker;
      Shielded(
          [&] { isFullTurn ? maker.emplace(part, axis, true) : maker.emplace(part, axis, std::abs(angle), true); });
      return Sweep(factory, *maker, {part, swept.changes, swept.isJoined}, operand, !isFullTurn, told, sketch);
    };
    auto halves = HalvesOf(swept.shape, axis);
    if (halves.size() == 1 || std::abs(angle) < QORPI - Precision::Angular())
      return turn(swept.shape, JournalOr(journal));

    // From half a turn on, both sides meet or even fill the same place.
    QORZRKJournalList own;
    QORZRKJournalList& told = JournalOr(journal) ? *JournalOr(journal) : own;
    QORBody_var first = turn(halves[0], &told);
    told.keep(first);
    QORBody_var second = turn(halves[1], &told);
    told.keep(second);
    return CombineBodies(factory, Combination::Add, first, second, &told);
  });
}
}  // namespace qor
