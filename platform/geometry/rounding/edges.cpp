// Rounding and cutting edges of bodies, in the way that leads there: by the kernel's own maker, by wedges that are
// taken away or added, or with edges that do not meet one after another.
#include <TopTools_MapOfShape.hxx>
#include <algorithm>
#include <climits>
#include <cstdio>

#include "geometry/kernel/kernel.h"
#include "geometry/kernel/original.h"
#include "geometry/rounding/Dresser.h"
#include "geometry/rounding/apply_wedges.h"
#include "geometry/rounding/by_kernel.h"
#include "geometry/rounding/descent.h"
#include "geometry/rounding/nearby.h"
#include "geometry/rounding/wedges.h"
#include "system/traces.h"

namespace qor {
using namespace kernel;

// By what is removed or added. Empty when more would have to go or come, or nothing of that kind.
template <Combination combination, auto find>
static QORBody_var DressByWedges(const DressOrder& order, QORZRKJournalList& journal) {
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
  return DressByKernel(order.For(rest, others, journal), journal);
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

namespace {
struct Way {
  enum Kind { Usual, OfKernel, AgainstGoingOn };

  const char* name;
  QORBody_var (*dress)(const DressOrder&, QORZRKJournalList&);  // empty when it is none for these edges
  Kind kind = Usual;
};

// They are tried in this order until one leads to a result.
constexpr Way Ways[] = {
    {"Cutters where the kernel fails", DressByWedges<Combination::Remove, FindNeededWedges>},
    {"The kernel", DressByKernel, Way::OfKernel},
    {"Cutters along all edges", DressByWedges<Combination::Remove, FindWedges>},
    {"Feet of walls", DressByWedges<Combination::Add, FindFeet>},
    {"Feet that fade out", DressByWedges<Combination::Add, FindFadingFeet>},
    {"Group after group", DressGroups},
    {"Feet after the others", DressFeetLast, Way::AgainstGoingOn},
};

// With QORTraces=ROUNDING each result tells which way led there.
QORTrace waysTold("ROUNDING", "which way led to a rounding or chamfer");
}  // namespace

static void Tell(const DressOrder& order, const Way& way) {
  if (!waysTold.IsActive()) return;
  char text[100];
  const int count = order.edges.Size();
  std::snprintf(text, sizeof text, "%s %.3f, %d edge%s: %s\n", order.isRound ? "Rounding" : "Chamfer", order.size,
                count, count == 1 ? "" : "s", way.name);
  waysTold.Put(text);
}

static bool WouldGoOn(const QORError* error) { return dynamic_cast<const QORGoingOnError*>(error); }

static QORBody_var Dress(const DressOrder& order, QORZRKJournalList* given) {
  if (!order.edges.Size()) RaiseInput("Nothing to round or to cut");
  RequireLength(order.size);
  order.Edges();
  const Original original(order.Operand().shape);
  QORError* reason = nullptr;  // the kernel's, unless the edges would go on in others
  for (auto& way : Ways) {
    if (way.kind == Way::AgainstGoingOn && !WouldGoOn(reason)) continue;
    QORBody_var result;
    QORZRKJournalList journal;  // what fails leaves no trace
    QORError* error = Guard([&] { result = Run([&] { return way.dress(order, journal); }); });
    original.Restore(result ? OperandOf(result).shape : TopoDS_Shape());
    if (result) {
      if (auto* wanted = JournalOr(given)) wanted->InsertJournal(&journal);
      Tell(order, way);
      Flush(reason);
      return result;
    }
    if (!WouldGoOn(reason) && (way.kind == Way::OfKernel || WouldGoOn(error))) std::swap(reason, error);
    Flush(error);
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
