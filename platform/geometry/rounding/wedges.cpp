#include "geometry/rounding/wedges.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepAlgoAPI_Splitter.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepClass3d_SolidClassifier.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepTools_History.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>

#include "geometry/kernel/original.h"
#include "geometry/kernel/patience.h"
#include "geometry/rounding/dressed_edge.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/rounding/rims.h"

namespace qor::kernel {
// From before the edge to behind it, without what lies beyond the borders of its sides.
std::optional<Wedge> DressedEdge::FindFoot(const Edges& others, bool fadesOut) {
  if (!IsFoot() || std::max(ReachOf(0), ReachOf(1)) > 1 + Precision::Confusion() || !MeetsSides()) return {};
  const bool isLine = curve.GetType() == GeomAbs_Line;
  const double beyond = isLine ? 3 * width : M_PI * curve.Circle().Radius() - Length() / 2;  // then all round
  const Wedge foot = Make(beyond, beyond, fadesOut);
  TopTools_ListOfShape whole, limits;
  whole.Append(foot.solid);
  for (auto& side : sides)
    if (IsFlat(side.face) && !isLine) {
      const gp_Vec room = 2 * width * gp_Vec(OutwardsOf(side.face));
      const TopoDS_Shape above = BRepPrimAPI_MakePrism(side.face, room);
      whole.First() = BRepAlgoAPI_Common(whole.First(), above).Shape();
    } else {
      for (auto& border : PartsOf(side.face, TopAbs_EDGE))
        if (!border.IsSame(edge) && (isLine || IsAcross(border))) limits.Append(LimitAt(border, side.face, others));
    }
  TopoDS_Shape parts = whole.First();
  if (!limits.IsEmpty()) {
    BRepAlgoAPI_Splitter splitter;
    splitter.SetArguments(whole);
    splitter.SetTools(limits);
    splitter.Build();
    parts = splitter.Shape();
  }
  Edges own = PartsOf(parts, TopAbs_SOLID);
  std::erase_if(own, [&](auto& part) { return !Reaches(part); });
  if (own.size() != 1) return {};
  Edges shown = PartsOf(own.front(), TopAbs_FACE);
  std::erase_if(shown, [&](auto& face) { return SurfaceOf(face) != SurfaceOf(foot.cut); });
  if (shown.empty()) return {};
  Wedge found{edge, own.front(), shown.front()};
  for (std::size_t i = 1; i < shown.size(); ++i) found.others.push_back({edge, shown[i]});
  return found;
}

// Whether a border of a round wall runs straight up from the edge.
bool DressedEdge::IsAcross(const TopoDS_Shape& border) const {
  const BRepAdaptor_Curve other(TopoDS::Edge(border));
  return other.GetType() == GeomAbs_Line && curve.GetType() == GeomAbs_Circle &&
         other.Line().Direction().IsParallel(curve.Circle().Axis().Direction(), Precision::Angular());
}

// Whether the cut meets each flat face somewhere, or what stands on it, and a round one all along.
bool DressedEdge::MeetsSides() const {
  const auto endsWithin = [&](int side, double part) {
    return BRepClass3d_SolidClassifier(all.solid, At(part, side), Precision::Confusion()).State() == TopAbs_IN;
  };
  return std::ranges::all_of(std::array{0, 1}, [&](int side) {
    const auto meets = [&](double part) { return Meets(side, part); };
    if (!IsFlat(sides[std::size_t(side)].face)) return std::ranges::all_of(Samples, meets);
    return std::ranges::any_of(Samples, meets) ||
           std::ranges::any_of(Samples, [&](double part) { return endsWithin(side, part); });
  });
}

// How far a wall reaches beyond a place on another one.
static double ReachBeyond(const gp_Pnt& place, const gp_Dir& outwards, const TopoDS_Face& wall) {
  const BRepAdaptor_Surface surface(wall);
  if (surface.GetType() != GeomAbs_Cylinder) return HUGE_VAL;
  return gp_Vec(place, surface.Cylinder().Location()) * gp_Vec(outwards) + surface.Cylinder().Radius();
}

// The face that stands upon this one there, or else how the next one would go on. Round an outer corner, where a foot
// goes on, each of both takes its half.
TopoDS_Shape DressedEdge::LimitAt(const TopoDS_Shape& border, const TopoDS_Face& face, const Edges& others) const {
  const BRepAdaptor_Curve along(TopoDS::Edge(border));
  const double middle = (along.FirstParameter() + along.LastParameter()) / 2;
  const gp_Dir inside = Side(face, border).InwardsAt(along, middle), outwards = Side(face, border).NormalAt(middle);
  gp_Vec way = outwards;
  for (auto& other : all.facesOf.FindFromKey(border)) {
    if (other.IsSame(face)) continue;
    const gp_Dir next = Side(other, border).NormalAt(middle);
    const auto goesOn = [&] {
      return std::ranges::any_of(others, [&](auto& one) { return GoesRoundTo(one, border, other); });
    };
    if (next * inside > std::sin(SmoothAngle)) {
      if (ReachBeyond(along.Value(middle), outwards, TopoDS::Face(other)) > width || !goesOn()) return other;
      break;  // else this came out behind a small boss, whose own foot takes the rest
    }
    const double turn = outwards * next;
    if (IsFlat(other) && !next.IsParallel(outwards, SmoothAngle))
      way = (gp_Vec(outwards) - turn * gp_Vec(next)) / (1 - turn * turn);
    const bool isSharp = turn < -0.5;  // there both would meet far away
    if (!isSharp && goesOn()) way = (gp_Vec(outwards) + gp_Vec(next)) / (1 + turn);
  }
  return BRepPrimAPI_MakePrism(border, 2 * width * way).Shape();
}

// Whether the other edge begins at the same end of that border, as the foot of that face.
bool DressedEdge::GoesRoundTo(const TopoDS_Shape& other, const TopoDS_Shape& border, const TopoDS_Shape& face) const {
  if (other.IsSame(edge) || !Has(PartsOf(face, TopAbs_EDGE), other) ||
      std::ranges::none_of(PartsOf(border, TopAbs_VERTEX), [&](auto& corner) {
        return Has(PartsOf(edge, TopAbs_VERTEX), corner) && Has(PartsOf(other, TopAbs_VERTEX), corner);
      }))
    return false;
  return DressedEdge(other, all, size, isRound).IsFoot();
}

// Whether one of the others leaves an end of it in the same direction: what is taken along that goes on over the foot.
bool DressedEdge::FadesOutAt(const Edges& others) const {
  return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
    return std::ranges::any_of(others, [&](auto& other) {
      return !other.IsSame(edge) && Has(PartsOf(other, TopAbs_VERTEX), corner) &&
             Along(edge, corner).Angle(Along(other, corner)) < SmoothAngle;
    });
  });
}

namespace {
std::optional<Wedge> FindAtRim(const TopoDS_Shape& edge, const Neighbours& all, double size, bool isRound) {
  std::vector<TopoDS_Shape> sides;
  for (auto& face : all.facesOf.FindFromKey(edge)) sides.push_back(face);
  auto othersAt = [&](const TopoDS_Shape& corner) {
    std::vector<TopoDS_Shape> others;
    for (auto& face : all.facesAt.FindFromKey(corner))
      if (std::ranges::none_of(sides, [&](auto& side) { return side.IsSame(face); })) others.push_back(face);
    return others;
  };
  const TopoDS_Edge rim = TopoDS::Edge(edge.Oriented(TopAbs_FORWARD));
  return FindRimWedge(rim, sides, {othersAt(TopExp::FirstVertex(rim)), othersAt(TopExp::LastVertex(rim))}, size,
                      isRound);
}

bool AreStraight(const TopoDS_Shape& one, const TopoDS_Shape& other) {
  return BRepAdaptor_Curve(TopoDS::Edge(one)).GetType() == GeomAbs_Line &&
         BRepAdaptor_Curve(TopoDS::Edge(other)).GetType() == GeomAbs_Line;
}

// Edges that reach others on their sides, or go on in each other with so slight a bend that the kernel takes it for
// none, and all that go on from there.
Edges FindHard(const Edges& edges, const Neighbours& all, double size, bool isRound) {
  Edges hard;
  auto forEachCorner = [&](auto&& visit) {
    for (auto& one : edges)
      for (auto& other : edges)
        if (TopoDS_Vertex corner;
            !one.IsSame(other) && TopExp::CommonVertex(TopoDS::Edge(one), TopoDS::Edge(other), corner))
          visit(one, other, corner);
  };
  for (auto& edge : edges)
    if (DressedEdge dressed(edge, all, size, isRound);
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

constexpr double SameAngle = 1e-5;  // parts of a cut are computed on their own

// Names its faces as they are now.
void Follow(Wedge& wedge, BRepTools_History& change) {
  auto now = [&](const TopoDS_Shape& face) {
    const TopTools_ListOfShape& made = change.Modified(face);
    return made.IsEmpty() ? face : made.First();
  };
  wedge.cut = now(wedge.cut);
  for (auto& cut : wedge.others) cut.face = now(cut.face);
  std::erase_if(wedge.sides, [&](auto& side) { return change.IsRemoved(side); });
  for (auto& side : wedge.sides) side = now(side);
}

// Whether cuts along different edges meet there.
bool LiesBetweenCuts(const TopoDS_Shape& border, const Wedge& wedge) {
  std::vector<Wedge::Cut> cuts = wedge.others;
  cuts.push_back({wedge.edge, wedge.cut});
  std::erase_if(cuts, [&](auto& cut) { return !Has(PartsOf(cut.face, TopAbs_EDGE), border); });
  return std::ranges::any_of(cuts, [&](auto& cut) { return !cut.edge.IsSame(cuts.front().edge); });
}

// The kernel never ends where a face touches itself.
bool IsMerged(ShapeUpgrade_UnifySameDomain& merging) {
  LessPatience enough(0.2);  // more than any cutter takes
  try {
    Shielded([&] { merging.Build(); });
    return BRepCheck_Analyzer(merging.Shape()).IsValid();
  } catch (const Standard_Failure&) {
    return false;
  }
}

// Both in one, so that each cut is one face where the kernel can make it so. Those along two parts of a rim stay apart.
Wedge Joined(const Wedge& one, const Wedge& other) {
  Wedge joined = one;
  joined.others.insert(joined.others.end(), other.others.begin(), other.others.end());
  joined.others.push_back({other.edge, other.cut});
  joined.rest.push_back(other.edge);
  joined.rest.insert(joined.rest.end(), other.rest.begin(), other.rest.end());
  joined.taken.insert(joined.taken.end(), other.taken.begin(), other.taken.end());
  joined.sides.insert(joined.sides.end(), other.sides.begin(), other.sides.end());

  BRepAlgoAPI_Fuse both(one.solid, other.solid);
  joined.solid = both.Shape();
  Follow(joined, *both.History());
  const Original original(joined.solid);
  auto merging = MakeAlgorithm<ShapeUpgrade_UnifySameDomain>(joined.solid);
  merging->SetAngularTolerance(SameAngle);
  for (auto& border : PartsOf(joined.solid, TopAbs_EDGE))
    if (LiesBetweenCuts(border, joined)) merging->KeepShape(border);
  if (IsMerged(*merging)) {
    joined.solid = merging->Shape();
    Follow(joined, *merging->History());
  } else {
    original.Restore();
  }
  return joined;
}

// Those that end at each other's cuts.
void Join(std::vector<Wedge>& wedges) {
  for (std::size_t i = 0; i < wedges.size(); ++i)
    for (std::size_t j = 0; j < wedges.size(); ++j)
      if (i != j && std::ranges::any_of(wedges[i].others, [&](auto& cut) { return wedges[j].Dresses(cut.edge); })) {
        wedges[i] = Joined(wedges[i], wedges[j]);
        wedges.erase(wedges.begin() + std::ptrdiff_t(j));
        return Join(wedges);
      }
}

// All or none.
std::vector<Wedge> FindTogether(Edges edges, const Neighbours& all, double size, bool isRound, bool needRoom) {
  std::erase_if(edges, [&](auto& edge) { return FadesOut(edge, all); });
  std::vector<Wedge> wedges;
  // Tight arcs come first: what is cut along the others ends at them. The other way round these may just touch it.
  Edges order = edges;
  std::ranges::stable_sort(order, {}, RadiusOf);
  // Saved parts refer to what the kernel made where cuts meet at inner corners. Elsewhere they know these cutters.
  const bool meetInside = std::ranges::any_of(
      edges, [&](auto& edge) { return DressedEdge(edge, all, size, isRound).TurnsIntoOther(edges); });
  for (auto& edge : edges) {
    if (std::ranges::any_of(wedges, [&](auto& wedge) { return wedge.Dresses(edge); })) continue;
    const Edges later(std::ranges::find_if(order, [&](auto& one) { return one.IsSame(edge); }) + 1, order.end());
    DressedEdge dressed(edge, all, size, isRound);
    if (meetInside) dressed.RunAsKernel();
    const auto wedge = dressed.FindAmong(edges, later, needRoom);
    if (!wedge) return {};
    wedges.push_back(*wedge);
    wedges.back().taken = dressed.Taken();
  }
  Join(wedges);
  return wedges;
}
}  // namespace

std::vector<Wedge> FindWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                              bool isRound) {
  const Neighbours all(solid);
  const Edges hard = FindHard(edges, all, size, isRound);
  const bool areSame = std::ranges::all_of(edges, [&](auto& edge) {
    DressedEdge dressed(edge, all, size, isRound);
    return FadesOut(edge, all) || (Has(hard, edge) && dressed.LiesBetweenStraightSides() && dressed.HasRoomAside());
  });
  if (areSame) return {};
  return FindTogether(edges, all, size, isRound, false);
}

static std::vector<Wedge> FeetAlong(const Edges& edges, const Neighbours& all, double size, bool isRound,
                                    bool fadeOut) {
  std::vector<Wedge> feet;
  Edges others;
  auto isDone = [&](const TopoDS_Shape& edge) {
    const DressedEdge dressed(edge, all, size, isRound);
    const auto own = std::ranges::find_if(
        feet, [&](auto& foot) { return dressed.GoesOnFrom(foot.edge) && dressed.Reaches(foot.solid); });
    if (own != feet.end()) own->rest.push_back(edge);
    return own != feet.end();
  };
  for (auto& edge : edges) {
    DressedEdge dressed(edge, all, size, isRound);
    if (dressed.LiesBetweenStraightSides() || isDone(edge)) continue;  // a foot may go on in an outer edge
    if (const auto foot = dressed.FindFoot(edges, fadeOut)) {
      feet.push_back(*foot);
      feet.back().taken = dressed.Taken();
    } else {
      others.push_back(edge);
    }
  }
  return std::ranges::all_of(others, isDone) ? feet : std::vector<Wedge>();
}

std::vector<Wedge> FindFeet(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                            bool isRound) {
  return FeetAlong(edges, Neighbours(solid), size, isRound, false);
}

std::vector<Wedge> FindFadingFeet(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                                  bool isRound) {
  const Neighbours all(solid);
  const bool areThere = isRound && std::ranges::any_of(edges, [&](auto& edge) {
                          DressedEdge dressed(edge, all, size, isRound);
                          return dressed.IsFoot() && dressed.FadesOutAt(edges);
                        });
  return areThere ? FeetAlong(edges, all, size, isRound, true) : std::vector<Wedge>();
}

std::vector<Wedge> FindNeededWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                                    bool isRound) {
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

std::vector<TopoDS_Shape> FeetAmong(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid) {
  const Neighbours all(solid);
  std::vector<TopoDS_Shape> feet;
  std::ranges::copy_if(edges, std::back_inserter(feet),
                       [&](auto& edge) { return DressedEdge(edge, all, 1, false).IsFoot(); });
  return feet;
}

bool EndWhereShapesTouch(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid) {
  const Neighbours all(solid);
  return std::ranges::any_of(edges, [&](auto& edge) {
    return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
      return std::ranges::any_of(all.edgesAt.FindFromKey(corner), [&](auto& other) {
        return !other.IsSame(edge) && Along(edge, corner).Angle(Along(other, corner)) < SmoothAngle;
      });
    });
  });
}

bool HaveRoomAside(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size, bool isRound) {
  const Neighbours all(solid);
  return std::ranges::all_of(edges, [&](auto& edge) { return DressedEdge(edge, all, size, isRound).HasRoom(); });
}
}  // namespace qor::kernel
