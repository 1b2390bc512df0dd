#include "geometry/rounding/wedges.h"

#include "geometry/rounding/EdgeAmongOthers.h"
#include "geometry/rounding/Foot.h"
#include "geometry/rounding/join_wedges.h"
#include "geometry/rounding/rims.h"

namespace qor::kernel {
namespace {
std::optional<Wedge> FindAtRim(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound) {
  const TopTools_ListOfShape& sides = all.facesOf.FindFromKey(edge);
  const TopoDS_Edge rim = TopoDS::Edge(edge.Oriented(TopAbs_FORWARD));
  return FindRimWedge(rim, {sides.begin(), sides.end()},
                      {all.EndsAt(rim, TopExp::FirstVertex(rim)), all.EndsAt(rim, TopExp::LastVertex(rim))}, size,
                      isRound);
}

// Edges that reach others on their sides, or go on in each other with so slight a bend that the kernel takes it for
// none, and all that go on from there.
Shapes FindHard(const Shapes& edges, const Neighbours& all, double size, bool isRound) {
  Shapes hard;
  auto forEachCorner = [&](auto&& visit) {
    for (auto& one : edges)
      for (auto& other : edges)
        if (TopoDS_Vertex corner;
            !one.IsSame(other) && TopExp::CommonVertex(TopoDS::Edge(one), TopoDS::Edge(other), corner))
          visit(one, other, corner);
  };
  for (auto& edge : edges)
    if (const EdgeAmongOthers dressed(edge, all, size, isRound);
        dressed.ReachesOthers() || dressed.ReachesBeyond(edges) || dressed.TurnsIntoOther(edges))
      hard.push_back(edge);
  forEachCorner([&](auto& one, auto& other, auto& corner) {
    if (Has(hard, one) || !AreStraight(one, other)) return;
    const double bend = M_PI - Along(one, corner).Angle(Along(other, corner));
    if (bend > SmoothAngle && bend < MostBlunt) hard.push_back(one);
  });
  for (std::size_t before = 0; std::exchange(before, hard.size()) != hard.size();)
    forEachCorner([&](auto& one, auto& other, auto&) {
      if (Has(hard, one) && !Has(hard, other)) hard.push_back(other);
    });
  return hard;
}

// As where the roundings of a rim meet: the cutter runs straight on there.
bool FadesOut(const TopoDS_Shape& edge, const Neighbours& all) {
  std::vector<Side> sides;
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.emplace_back(face, edge);
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  return sides.size() == 2 &&
         std::ranges::any_of(std::array{curve.FirstParameter(), curve.LastParameter()}, [&](double end) {
           return sides[0].NormalAt(end).Angle(sides[1].NormalAt(end)) < SmoothAngle;
         });
}

// All or none.
std::vector<Wedge> FindTogether(Shapes edges, const Neighbours& all, double size, bool isRound, bool needRoom) {
  std::erase_if(edges, [&](auto& edge) { return FadesOut(edge, all); });
  std::vector<Wedge> wedges;
  // Tight arcs come first: what is cut along the others ends at them. The other way round these may just touch it.
  Shapes order = edges;
  std::ranges::stable_sort(order, {}, RadiusOf);
  // Saved parts refer to what the kernel made where cuts meet at inner corners. Elsewhere they know these cutters.
  const bool meetInside = std::ranges::any_of(
      edges, [&](auto& edge) { return EdgeAmongOthers(edge, all, size, isRound).TurnsIntoOther(edges); });
  for (auto& edge : edges) {
    if (std::ranges::any_of(wedges, [&](auto& wedge) { return wedge.Dresses(edge); })) continue;
    const Shapes later(std::ranges::find_if(order, [&](auto& one) { return one.IsSame(edge); }) + 1, order.end());
    const EdgeAmongOthers dressed(edge, all, size, isRound, meetInside);
    const auto wedge = dressed.Find(edges, later, needRoom);
    if (!wedge) return {};
    wedges.push_back(*wedge);
    wedges.back().taken = dressed.Taken();
  }
  JoinWedges(wedges);
  return wedges;
}
}  // namespace

std::vector<Wedge> FindWedges(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound) {
  const Neighbours all(solid);
  const Shapes hard = FindHard(edges, all, size, isRound);
  const bool areSame = std::ranges::all_of(edges, [&](auto& edge) {
    const DressedEdge dressed(edge, all, size, isRound);
    return FadesOut(edge, all) || (Has(hard, edge) && dressed.LiesBetweenStraightSides() && dressed.HasRoomAside());
  });
  if (areSame) return {};
  return FindTogether(edges, all, size, isRound, false);
}

static std::vector<Wedge> FeetAlong(const Shapes& edges, const Neighbours& all, double size, bool isRound,
                                    bool fadeOut) {
  std::vector<Wedge> feet;
  Shapes others;
  auto isDone = [&](const TopoDS_Shape& edge) {
    const DressedEdge dressed(edge, all, size, isRound);
    const auto own = std::ranges::find_if(
        feet, [&](auto& foot) { return dressed.GoesOnFrom(foot.edge) && dressed.Reaches(foot.solid); });
    if (own != feet.end()) own->rest.push_back(edge);
    return own != feet.end();
  };
  for (auto& edge : edges) {
    const Foot dressed(edge, all, size, isRound);
    if (dressed.LiesBetweenStraightSides() || isDone(edge)) continue;  // a foot may go on in an outer edge
    if (const auto foot = dressed.Find(edges, fadeOut)) {
      feet.push_back(*foot);
      feet.back().taken = dressed.Taken();
    } else {
      others.push_back(edge);
    }
  }
  return std::ranges::all_of(others, isDone) ? feet : std::vector<Wedge>();
}

std::vector<Wedge> FindFeet(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound) {
  return FeetAlong(edges, Neighbours(solid), size, isRound, false);
}

std::vector<Wedge> FindFadingFeet(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound) {
  const Neighbours all(solid);
  const bool areThere = isRound && std::ranges::any_of(edges, [&](auto& edge) {
                          const Foot dressed(edge, all, size, isRound);
                          return dressed.IsFoot() && dressed.FadesOutAt(edges);
                        });
  return areThere ? FeetAlong(edges, all, size, isRound, true) : std::vector<Wedge>();
}

std::vector<Wedge> FindNeededWedges(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound) {
  const Neighbours neighbours(solid);
  std::vector<Wedge> wedges = FindTogether(FindHard(edges, neighbours, size, isRound), neighbours, size, isRound, true);
  for (auto& edge : edges) {
    if (std::ranges::any_of(wedges, [&](auto& wedge) { return wedge.Dresses(edge); })) continue;
    auto wedge = DressedEdge(edge, neighbours, size, isRound).Find();
    if (!wedge) wedge = FindAtRim(edge, neighbours, size, isRound);
    if (wedge) wedges.push_back(*wedge);
  }
  return wedges;
}

Shapes FeetAmong(const Shapes& edges, const TopoDS_Shape& solid) {
  const Neighbours all(solid);
  Shapes feet;
  std::ranges::copy_if(edges, std::back_inserter(feet),
                       [&](auto& edge) { return DressedEdge(edge, all, 1, false).IsFoot(); });
  return feet;
}

bool EndWhereShapesTouch(const Shapes& edges, const TopoDS_Shape& solid) {
  const Neighbours all(solid);
  return std::ranges::any_of(edges, [&](auto& edge) {
    return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
      return std::ranges::any_of(all.edgesAt.FindFromKey(corner), [&](auto& other) {
        return !other.IsSame(edge) && Along(edge, corner).Angle(Along(other, corner)) < SmoothAngle;
      });
    });
  });
}

bool HaveRoomAside(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound) {
  const Neighbours all(solid);
  return std::ranges::all_of(edges, [&](auto& edge) { return DressedEdge(edge, all, size, isRound).HasRoom(); });
}
}  // namespace qor::kernel
