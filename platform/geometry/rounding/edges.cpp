// Rounding and cutting edges of bodies, in the way that leads there: by the kernel's own maker, by wedges that are
// taken away or added, or with edges that do not meet one after another.
#include <BRepBndLib.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <Geom_Plane.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <climits>
#include <functional>

#include "geometry/QORBodyOperations.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/original.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/seams.h"
#include "geometry/operators/soundness.h"
#include "geometry/rounding/Dresser.h"
#include "geometry/rounding/apply_wedges.h"
#include "geometry/rounding/descent.h"
#include "geometry/rounding/nearby.h"

namespace qor {
using namespace kernel;

namespace {
// Edges of a body, and how they are to be dressed.
struct DressOrder {
  // The same for edges of another body, to which the journal leads from this one.
  DressOrder For(const QORBody_var& next, const QORListValQORCell_var& its, const QORZRKJournalList& way) const {
    PlaneOfSource planeOfNext;
    if (planeOf) planeOfNext = [&](const QORCell_var& cell) { return planeOf(SourceOf(cell, way, body)); };
    auto wasLeftAlone = [&](const QORCell_var& cell) { return LeavesAlone(SourceOf(cell, way, body)); };
    return {factory, next, its, size, isRound, planeOfNext, wasLeftAlone};
  }

  // Whether it was there from the beginning, and is neither selected nor goes along with those that are.
  bool LeavesAlone(const QORCell_var& edge) const {
    if (leavesAlone) return leavesAlone(edge);
    auto* own = Behind<QORZRKEdge>(edge);
    return own && Operand().Holds(own) && !Has(AllEdges(), own->Shape());
  }

  QORZRKBody& Operand() const { return OperandOf(body); }

  Shapes Edges() const {  // raises an error when one is not of the body
    Shapes shapes;
    for (auto& handle : edges) {
      auto* edge = Behind<QORZRKEdge>(handle);
      if (!edge || !Operand().Holds(edge)) RaiseForeignCell();
      shapes.push_back(edge->Shape());
    }
    return shapes;
  }

  // With those that go along.
  Shapes WithOthers(const Shapes& some) const { return Dresser(Operand(), some, size, isRound).AllEdges(); }

  // Without those that were left alone before.
  const Shapes& AllEdges() const {
    if (!all.empty()) return all;
    all = WithOthers(Edges());
    if (leavesAlone) wouldGoOn = std::erase_if(all, [&](auto& edge) { return leavesAlone(CellOf(factory, edge)); }) > 0;
    return all;
  }

  // Into such: what was dressed first may lead there, as the foot of a wall leads the edge of the plate up the wall.
  bool WouldGoOn() const {
    AllEdges();
    return wouldGoOn;
  }

  QORGeoFactory_var factory;
  QORBody_var body;
  QORListValQORCell_var edges;
  double size;
  bool isRound;
  PlaneOfSource planeOf;
  std::function<bool(const QORCell_var&)> leavesAlone{};  // of the order that this one is a part of
  mutable Shapes all{};                                   // once somebody has asked
  mutable bool wouldGoOn = false;
};

// The faces that are there in place of edges and corners, and for each its edge or corner.
struct Dressing {
  Shapes faces;
  std::vector<QORCell_var> sources;
};
}  // namespace

static Dressing MadeBy(Dresser& dresser, const QORZRKBody& operand) {
  Dressing made;
  for (int dimension : {1, 0})
    for (auto& cell : operand.Table()[dimension])
      for (auto& face : dresser.Generated(cell->shape)) {
        if (face.ShapeType() != TopAbs_FACE) continue;
        made.faces.push_back(face);
        made.sources.push_back(HandleOf<QORCell>(+cell));
      }
  return made;
}

// What goes or comes lies between an edge and the face in its place. The kernel may fill half of the part, too.
static void RequireReason(const Dressing& made, double growth) {
  double room = 0;
  for (std::size_t i = 0; i < made.faces.size(); ++i) {
    Bnd_Box box;
    BRepBndLib::Add(made.faces[i], box, false);
    BRepBndLib::Add(ShapeOf(made.sources[i]), box, false);
    const gp_XYZ size = box.CornerMax().XYZ() - box.CornerMin().XYZ();
    room += size.X() * size.Y() * size.Z();
  }
  if (std::abs(growth) > room) RaiseOperator("More than the edges would change");
}

static void PlaceFlatFaces(const TopoDS_Shape& solid, const Dressing& made, const PlaneOfSource& planeOf) {
  for (auto& face : PartsOf(solid, TopAbs_FACE)) {  // turned as they lie in the solid
    bool isFlat = BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane));
    auto own = std::ranges::find_if(made.faces, [&](auto& one) { return one.IsSame(face); });
    if (isFlat && own != made.faces.end())
      PlaceFlatFace(TopoDS::Face(face), planeOf(made.sources[std::size_t(own - made.faces.begin())]));
  }
}

static constexpr const char* EndInTouch = "The edges end where shapes only touch";

static constexpr const char* GoOn = "Together they would go on in edges that are not selected";

static bool WouldGoOn(const QORError* error) { return error && error->GetMessageText().ToUtf8() == std::string(GoOn); }

static QORBody_var DressOnce(const DressOrder& order, QORZRKJournalList& journal) {
  auto& operand = order.Operand();
  return Run([&] {
    if (order.WouldGoOn()) RaiseOperator(GoOn);
    Dresser dresser(operand, order.Edges(), order.size, order.isRound);
    try {
      dresser.Dress(order.AllEdges());
    } catch (const Standard_Failure&) {
      if (EndWhereShapesTouch(order.Edges(), operand.shape)) RaiseOperator(EndInTouch);
      throw;
    }
    const Dressing made = MadeBy(dresser, operand);
    RequireRoom(dresser.Shape(), made.faces);
    const double growth = Growth(operand.shape, dresser.Shape()), volume = VolumeOf(operand) + growth;
    RequireReason(made, growth);
    if (!operand.Table()[3].empty() && !(volume > 0)) RaiseOperator("Nothing would be left of the body");
    if (order.planeOf) PlaceFlatFaces(dresser.Shape(), made, order.planeOf);
    QORBody_var result = MakeResult(order.factory, dresser.Shape());
    OperandOf(result).volume = volume;
    Origins origins;
    origins.Ask(dresser, operand);
    origins.Write(journal, OperandOf(result));
    return result;
  });
}

// With round faces in pieces beside all that is dressed while the kernel works.
static QORBody_var DressParted(const DressOrder& order, const Shapes& all, QORZRKJournalList& journal) {
  QORZRKJournalList parting;
  QORBody_var parted = PartedBeside(all, 2 * order.size, order.factory, order.body, parting);
  if (parted != order.body) parting.keep(parted);
  QORListValQORCell_var pieces;
  for (auto& edge : order.edges) FollowCell(edge, parting, parted, pieces);
  journal.InsertJournal(&parting);
  QORBody_var dressed = DressOnce(order.For(parted, pieces, parting), journal);
  return MergePieces(order.factory, dressed, order.body, journal);
}

// Where an edge ends on the line where a round face begins, the kernel finds nothing, or a wrong solid. Where it ends
// beside that line, the kernel mostly does well, and else finds nothing.
static QORBody_var DressBesideSeams(const DressOrder& order, QORZRKJournalList& journal) {
  const Shapes& all = order.AllEdges();
  auto endWithin = [&](double distance) {
    return Run([&] { return EndAtSeams(all, order.Operand().shape, distance); });
  };
  if (endWithin(Resolution)) return DressParted(order, all, journal);
  QORBody_var result;
  QORError* error = Guard([&] { result = DressOnce(order, journal); });
  if (!error) return result;
  if (error->IsAKindOf(QOROperatorError::ClassName()) && endWithin(2 * order.size))
    Flush(Guard([&] { result = DressParted(order, all, journal); }));
  if (!result) Raise(error);
  Flush(error);
  return result;
}

using WedgeSearch = decltype(FindWedges);

// By what is removed or added. Empty when more would have to go or come, or nothing of that kind.
static QORBody_var DressByWedges(const DressOrder& order, QORZRKJournalList& journal, Combination combination,
                                 const WedgeSearch& find) {
  const std::vector<Wedge> wedges = find(order.AllEdges(), order.Operand().shape, order.size, order.isRound);
  if (wedges.empty()) return {};
  const PlaneOfSource planeOf = order.isRound ? PlaneOfSource() : order.planeOf;
  const QORBody_var rest = ApplyWedges(order.factory, combination, order.body, wedges, journal, planeOf);
  if (!rest) return {};
  QORListValQORCell_var others;
  for (auto& edge : order.edges)
    if (std::ranges::none_of(wedges, [&](auto& wedge) { return wedge.Dresses(ShapeOf(edge)); }))
      FollowCell(edge, journal, rest, others);
  if (!others.Size()) return rest;
  journal.keep(rest);
  return DressBesideSeams(order.For(rest, others, journal), journal);
}

// Those that share a corner, or an edge that goes along with them, belong together.
static std::vector<QORListValQORCell_var> GroupsOf(const DressOrder& order) {
  struct Group {
    QORListValQORCell_var edges;
    TopTools_MapOfShape parts;
  };

  std::vector<Group> groups;
  for (auto& edge : order.edges) {
    Group group{{edge}, {}};
    for (auto& corner : PartsOf(ShapeOf(edge), TopAbs_VERTEX)) group.parts.Add(corner);
    for (auto& one : order.WithOthers({ShapeOf(edge)})) group.parts.Add(one);
    std::erase_if(groups, [&](auto& other) {
      if (!other.parts.HasIntersection(group.parts)) return false;
      for (auto& one : other.edges) group.edges.Append(one);
      group.parts.Unite(other.parts);
      return true;
    });
    groups.push_back(group);
  }
  std::vector<QORListValQORCell_var> found;
  for (auto& group : groups) found.push_back(group.edges);
  return found;
}

// What is left of the edge between what is left of the faces beside it. Where one of these is gone, another edge may
// have come in its place.
static QORListValQORCell_var LeftOf(const QORCell_var& edge, const DressOrder& order, const QORBody_var& rest,
                                    const QORZRKJournalList& journal) {
  QORListValQORCell_var sides, left;
  for (auto& face : FacesAt(order.Operand().shape, ShapeOf(edge)))
    FollowCell(CellOf(order.factory, face), journal, rest, sides);
  FollowCell(edge, journal, rest, left);
  const bool isThere = std::ranges::all_of(left, [&](auto& now) {
    return std::ranges::all_of(FacesAt(OperandOf(rest).shape, ShapeOf(now)),
                               [&](auto& face) { return sides.Locate(CellOf(order.factory, face)) != 0; });
  });
  return isThere ? left : QORListValQORCell_var();
}

static QORBody_var Dress(const DressOrder& order, QORZRKJournalList* given);

// Groups of edges one after another. Empty when there is only one group, or one leaves nothing of an edge of another,
// or more pieces than these.
static QORBody_var DressInTurn(const DressOrder& order, const std::vector<QORListValQORCell_var>& groups,
                               int mostPieces, QORZRKJournalList& journal) {
  if (groups.size() < 2) return {};
  QORBody_var rest = order.body;
  for (auto& group : groups) {
    if (rest != order.body) journal.keep(rest);
    QORListValQORCell_var pieces;
    for (auto& edge : group) {
      const auto left = LeftOf(edge, order, rest, journal);
      if (!left.Size() || left.Size() > mostPieces) return {};
      for (auto& piece : left) pieces.Append(piece);
    }
    rest = Dress(order.For(rest, pieces, journal), &journal);
  }
  return rest;
}

// The kernel cannot make cuts that meet at once, and groups without common corners may need other ways.
static QORBody_var DressGroups(const DressOrder& order, QORZRKJournalList& journal) {
  return DressInTurn(order, GroupsOf(order), INT_MAX, journal);
}

// Feet that are made after the others lead none of them on. These may not take the middle of a foot.
static QORBody_var DressFeetLast(const DressOrder& order, QORZRKJournalList& journal) {
  QORListValQORCell_var feet, others;
  const Shapes known = FeetAmong(order.Edges(), order.Operand().shape);
  for (auto& edge : order.edges) (Has(known, ShapeOf(edge)) ? feet : others).Append(edge);
  if (!feet.Size() || !others.Size()) return {};
  return DressInTurn(order, {others, feet}, 1, journal);
}

static QORBody_var Dress(const DressOrder& order, QORZRKJournalList* given) {
  if (!order.edges.Size()) RaiseInput("Nothing to round or to cut");
  RequireLength(order.size);
  order.Edges();
  const Original original(order.Operand().shape);
  QORBody_var result;
  QORError* reason = nullptr;  // the kernel's, unless the edges would go on in others
  // What fails leaves no trace.
  auto attempt = [&](auto&& dress, bool isOfKernel = false) {
    if (result) return;
    QORZRKJournalList journal;
    QORError* error = Guard([&] { result = Run([&] { return dress(journal); }); });
    original.Restore(result ? OperandOf(result).shape : TopoDS_Shape());
    if (auto* wanted = JournalOr(given); result && wanted) wanted->InsertJournal(&journal);
    if (!WouldGoOn(reason) && (isOfKernel || WouldGoOn(error))) std::swap(reason, error);
    Flush(error);
  };
  auto byWedges = [&](Combination combination, const WedgeSearch& find) {
    attempt([&](auto& journal) { return DressByWedges(order, journal, combination, find); });
  };
  byWedges(Combination::Remove, FindNeededWedges);
  attempt([&](auto& journal) { return DressBesideSeams(order, journal); }, true);
  byWedges(Combination::Remove, FindWedges);
  byWedges(Combination::Add, FindFeet);
  byWedges(Combination::Add, FindFadingFeet);
  attempt([&](auto& journal) { return DressGroups(order, journal); });
  if (WouldGoOn(reason)) attempt([&](auto& journal) { return DressFeetLast(order, journal); });
  if (result) {
    Flush(reason);
    return result;
  }
  const TopoDS_Shape& solid = order.Operand().shape;
  if (Run([&] {
        return EndWhereShapesTouch(order.Edges(), solid) &&
               HaveRoomAside(order.Edges(), solid, order.size, order.isRound);
      })) {
    Flush(reason);
    RaiseOperator(EndInTouch);
  }
  Raise(reason);
}

QORBody_var FilletEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                        double radius, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  return DressNearby(factory, body, edges, radius, journal, [&](const QORBody_var& part, QORZRKJournalList* own) {
    return Dress({factory, part, edges, radius, true, planeOf}, own);
  });
}

QORBody_var ChamferEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double length, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  return DressNearby(factory, body, edges, length, journal, [&](const QORBody_var& part, QORZRKJournalList* own) {
    return Dress({factory, part, edges, length, false, planeOf}, own);
  });
}
}  // namespace qor
