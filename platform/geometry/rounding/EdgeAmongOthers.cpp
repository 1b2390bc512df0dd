#include "geometry/rounding/EdgeAmongOthers.h"

#include <BRepAlgoAPI_Common.hxx>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepAlgoAPI_Section.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <Bnd_Box.hxx>
#include <ShapeFix_ShapeTolerance.hxx>
#include <TopTools_MapOfShape.hxx>

#include "geometry/operators/flat_faces.h"
#include "geometry/operators/soundness.h"

namespace qor::kernel {
// Roundings that end on the same flat face touch each other there. To find where they cross, the kernel mostly needs
// some leeway, but now and then it makes a faulty solid with that, and a right one without.
template <class Operation>
static Algorithm<Operation> Combine(const TopoDS_Shape& cutter, const TopoDS_Shape& other) {
  TopTools_ListOfShape cutters, others;
  cutters.Append(cutter);
  others.Append(other);
  for (double leeway : {3e-4, 0.}) {
    auto operation = MakeAlgorithm<Operation>();
    operation->SetArguments(cutters);
    operation->SetTools(others);
    operation->SetFuzzyValue(leeway);
    operation->SetNonDestructive(true);
    Shielded([&] { operation->Build(); });
    if (OutcomeOf(*operation) != Outcome::Failed && BRepCheck_Analyzer(operation->Shape()).IsValid()) return operation;
  }
  RaiseOperator("The cutters could not be combined");
}

// Its normal leads away from the edge.
std::optional<gp_Pln> EdgeAmongOthers::EndAt(const TopoDS_Shape& corner, const Shapes& others) const {
  constexpr double Sharpest = M_PI / 3;
  const gp_Dir inside = Along(edge, corner);
  std::optional<gp_Dir> normal;
  for (auto& other : others)
    if (!other.IsSame(edge) && Has(PartsOf(other, TopAbs_VERTEX), corner)) {
      if (normal) return {};
      normal = gp_Vec(Along(other, corner)) - gp_Vec(inside);
    }
  if (!normal) {
    const Shapes faces = all.EndsAt(edge, corner);
    if (faces.size() != 1 || !IsFlat(faces.front()) || IsNarrowSlope(TopoDS::Face(faces.front()), corner))
      return WayOut(corner);
    normal = OutwardsOf(TopoDS::Face(faces.front()));
    if (*normal * inside > 0) normal->Reverse();
  }
  if (normal->Angle(-inside) > Sharpest) return {};
  return gp_Pln(PointOf(corner), *normal);
}

// Whether the cutter reaches beyond a face that leads inwards from the end of the edge.
bool EdgeAmongOthers::IsNarrowSlope(const TopoDS_Face& face, const TopoDS_Shape& corner) const {
  const gp_Dir inside = Along(edge, corner), normal = OutwardsOf(face);
  if (normal * inside >= 0 || normal.IsParallel(inside, Precision::Angular())) return false;
  return std::ranges::any_of(std::array{0, 1}, [&](int side) {
    const gp_Pnt aside = At(corner.Orientation() == TopAbs_REVERSED, side);
    const double height = gp_Vec(aside, PointOf(corner)).Dot(normal) / gp_Vec(inside).Dot(normal);
    const gp_Pnt place = aside.Translated(height * gp_Vec(inside));
    return BRepClass_FaceClassifier(face, place, Precision::Confusion()).State() == TopAbs_OUT;
  });
}

// Where the edge ends at a rim that was cut or rounded before, the cutter runs on until it has left that.
gp_Pln EdgeAmongOthers::WayOut(const TopoDS_Shape& corner) const {
  constexpr double Clear = 10 * Resolution;  // what ends closer to a face is taken to end on it
  const gp_Dir outwards = -Along(edge, corner);
  gp_Trsf upright;
  upright.SetTransformation(gp_Ax3(PointOf(corner), outwards));
  Bnd_Box room;
  for (auto& face : all.EndsAt(edge, corner)) BRepBndLib::Add(face.Moved(upright), room, false);
  return gp_Pln(PointOf(corner).Translated((room.CornerMax().Z() + Clear) * gp_Vec(outwards)), outwards);
}

// Only what is near the end, as an edge may come round to it again.
TopoDS_Shape EdgeAmongOthers::RoomBehind(const gp_Pln& end) const {
  const double reach = 5 * width;
  const gp_Ax3& place = end.Position();
  const gp_Pnt corner = place.Location().Translated(-reach * (gp_Vec(place.XDirection()) + gp_Vec(place.YDirection())));
  return BRepPrimAPI_MakeBox(gp_Ax2(corner, place.Direction(), place.XDirection()), 2 * reach, 2 * reach, reach)
      .Solid();
}

// Where another border of a flat face beside it turns into that face.
std::optional<EdgeAmongOthers::InnerCorner> EdgeAmongOthers::InnerCornerAt(const TopoDS_Shape& corner) const {
  if (!inwards[0].IsNormal(inwards[1], Precision::Angular())) return {};
  auto borderOf = [&](const Side& side, const TopoDS_Shape& one) {
    const BRepAdaptor_Curve line(TopoDS::Edge(one));
    const bool isFirst = corner.IsSame(TopExp::FirstVertex(TopoDS::Edge(one.Oriented(TopAbs_FORWARD))));
    return Border(line, PointOf(corner), -Along(one, corner),
                  side.InwardsAt(line, isFirst ? line.FirstParameter() : line.LastParameter()));
  };
  for (std::size_t i : {0, 1}) {
    if (!IsFlat(sides[i].face)) continue;
    for (auto& other : sides[i].around) {
      if (other.IsSame(edge) || !Has(PartsOf(other, TopAbs_VERTEX), corner)) continue;
      const InnerCorner found{borderOf(sides[i], edge), borderOf(Side(sides[i].face, other), other), inwards[1 - i],
                              other, PointOf(corner)};
      if (found.own.TurnsInto(found.next)) return found;
    }
  }
  return {};
}

// How the wall below a border of a flat face leads away from that. It leans where the border was cut or rounded before.
Slope EdgeAmongOthers::SlopeBelow(const TopoDS_Shape& border, const gp_Dir& down) const {
  const BRepAdaptor_Curve curve(TopoDS::Edge(border));
  gp_Pnt top;
  gp_Vec along;
  curve.D1(MiddleOf(curve), top, along);
  for (auto& face : all.facesOf.FindFromKey(border)) {
    if (IsFlat(face) && OutwardsOf(TopoDS::Face(face)).IsParallel(down, Precision::Angular())) continue;
    for (auto& line : PartsOf(BRepAlgoAPI_Section(face, gp_Pln(top, along)).Shape(), TopAbs_EDGE)) {
      const BRepAdaptor_Curve wall(TopoDS::Edge(line));
      const gp_Pnt first = wall.Value(wall.FirstParameter()), last = wall.Value(wall.LastParameter()),
                   middle = wall.Value(MiddleOf(wall));
      if (first.IsEqual(top, Resolution)) return {middle, last};
      if (last.IsEqual(top, Resolution)) return {middle, first};
    }
  }
  return {top, top};
}

TopoDS_Shape EdgeAmongOthers::RoomBehind(const InnerCorner& corner, bool isWhole) const {
  const double behind = isWhole ? corner.next.WayBehind(corner.own, width) : corner.next.WayInto(corner.own, width);
  return corner.next.Room(behind, width, corner.down, SlopeBelow(corner.other, corner.down));
}

// What will be cut along the other border there. Where that ends at one that nothing is cut along, its cut ends, too: a
// plate below overlapping bosses stays whole.
std::optional<EdgeAmongOthers::Turn> EdgeAmongOthers::TurnAt(const InnerCorner& corner, const Shapes& others,
                                                             const Shapes& cutLater) const {
  Turn turn{
      {}, {corner.other, {}}, corner.own.WayInto(corner.next, width), corner.next.IsJustReached(corner.own, width)};
  if (!Has(cutLater, corner.other)) return turn;
  const EdgeAmongOthers next(corner.other, all, size, isRound, runsAsKernel);
  if (!next.LiesBetweenStraightSides()) return {};
  const double beyond =
      next.curve.GetType() == GeomAbs_Circle ? next.Rest() / 2 : corner.next.WayBehind(corner.own, width) + 3 * width;
  const Wedge cut = next.Make(beyond, beyond);
  turn.taken = cut.solid;
  for (auto& end : PartsOf(next.edge, TopAbs_VERTEX))
    if (const auto last = next.InnerCornerAt(end); last && !Has(others, last->other))
      turn.taken = Combine<BRepAlgoAPI_Cut>(turn.taken, next.RoomBehind(*last))->Shape();
  turn.cut.face = cut.cut;
  return turn;
}

EdgeAmongOthers::Whole EdgeAmongOthers::WholeAmong(const Shapes& others) const {
  Whole whole{{}, {}, Length(), {}};
  for (auto& corner : PartsOf(edge, TopAbs_VERTEX)) {
    Whole::End& end = whole.ends[corner.Orientation() == TopAbs_REVERSED];
    end = {edge, corner};
    while (const auto next = PartAfter(end, others)) {
      if (Has(whole.rest, *next)) break;
      const Shapes corners = PartsOf(*next, TopAbs_VERTEX);
      const double length = DressedEdge(*next, all, size, isRound).Length();
      end = {*next, corners[corners.front().IsSame(end.corner)], end.way + length};
      whole.rest.push_back(*next);
      whole.length += length;
    }
  }
  whole.middle = Moved(from, (Length() + whole.ends[1].way - whole.ends[0].way) / 2 / Length());
  return whole;
}

std::optional<TopoDS_Shape> EdgeAmongOthers::PartAfter(const Whole::End& end, const Shapes& others) const {
  if (curve.GetType() != GeomAbs_Circle || !Front()) return {};
  for (auto& next : Front()->around) {
    if (next.IsSame(edge) || next.IsSame(end.part) || !Has(others, next) ||
        !Has(PartsOf(next, TopAbs_VERTEX), end.corner) || !GoesOnFrom(next))
      continue;
    const DressedEdge part(next, all, size, isRound);
    if (part.LiesBetweenStraightSides() &&
        std::abs(part.inwards[0].Angle(part.inwards[1]) - inwards[0].Angle(inwards[1])) < Precision::Angular())
      return next;
  }
  return {};
}

// A straight border goes on behind its end, where it may come out of the arc again, as at the corner of a plate.
bool EdgeAmongOthers::ComesOut(const Whole& whole, const InnerCorner& corner, double beyond) const {
  const BRepAdaptor_Curve line(TopoDS::Edge(corner.other));
  if (curve.GetType() != GeomAbs_Circle || line.GetType() != GeomAbs_Line) return false;
  const gp_Pnt middle = curve.Circle().Location();
  const gp_Vec end(middle, corner.place), along = line.Line().Direction();
  const gp_Vec again = end - 2 * (end * along) * along;  // on the circle
  return again.Angle({middle, whole.middle}) * curve.Circle().Radius() < whole.length / 2 + beyond;
}

// What stays behind the borders at the ends. Where one comes out again, each end has what lies on its side, as far as
// the border at the other end, which meets it within the arc. So it is where both lie on one line, but only one is cut.
Shapes EdgeAmongOthers::RoomsAt(const Whole& whole, const Corners& corners, const Turns& turns) const {
  Shapes rooms;
  const bool isOneCut = turns[0] && turns[1] && turns[0]->taken.IsNull() != turns[1]->taken.IsNull();
  for (std::size_t i : {0, 1}) {
    const auto& last = corners[1 - i];
    if (!turns[i] || (i == 1 && turns[0] && turns[0]->cut.edge.IsSame(turns[1]->cut.edge) &&
                      last->next.HasRoomAt(corners[i]->place, width)))
      continue;
    const bool comesOut = ComesOut(whole, *corners[i], -Resolution),
               meets = comesOut && last && corners[i]->next.MeetsWithin(corners[i]->own, last->next);
    TopoDS_Shape room = RoomBehind(*corners[i], meets);
    if (comesOut || (isOneCut && ComesOut(whole, *corners[i], Resolution))) {
      const gp_Pnt middle = curve.Circle().Location();
      const gp_Dir across = curve.Circle().Axis().Direction() ^ gp_Dir(gp_Vec(middle, whole.middle));
      const gp_Vec way = gp_Vec(middle, corners[i]->place) * gp_Vec(across) * gp_Vec(across);
      room = Combine<BRepAlgoAPI_Common>(room, HalfSpace(middle, way))->Shape();
      if (!meets && !turns[i]->taken.IsNull())  // it ends within the arc, as no border shows where it would come out
        room = Combine<BRepAlgoAPI_Common>(room, corners[i]->next.BeforeMiddle(corners[i]->own))->Shape();
    }
    if (meets) room = Combine<BRepAlgoAPI_Common>(room, last->next.AllBehind())->Shape();
    for (auto& turn : turns)
      if (turn && !turn->taken.IsNull() && (meets || &turn == &turns[i]))
        room = Combine<BRepAlgoAPI_Cut>(room, turn->taken)->Shape();
    rooms.push_back(room);
  }
  return rooms;
}

// What stays beyond the end, as the edge comes round to it again, goes too. Tells what is left of the pieces that the
// cut shows in.
bool EdgeAmongOthers::CutAt(const TopoDS_Shape& end, Wedge& wedge, Shapes& pieces) const {
  const auto rest = Combine<BRepAlgoAPI_Cut>(wedge.solid, end);
  Shapes solids = PartsOf(rest->Shape(), TopAbs_SOLID);
  std::erase_if(solids, [&](auto& solid) { return !Reaches(solid); });
  if (solids.size() != 1) return false;
  wedge.solid = solids.front();
  const Shapes left = PartsOf(wedge.solid, TopAbs_FACE);
  auto shownOf = [&](const TopoDS_Shape& face) {
    const TopTools_ListOfShape& modified = rest->Modified(face);
    Shapes shown(modified.begin(), modified.end());
    if (shown.empty()) shown.push_back(face);
    std::erase_if(shown, [&](auto& one) { return !Has(left, one); });
    return shown;
  };
  for (auto& piece : std::exchange(pieces, {})) {
    const Shapes shown = shownOf(piece);
    pieces.insert(pieces.end(), shown.begin(), shown.end());
  }
  for (auto& side : std::exchange(wedge.sides, {})) {
    const Shapes shown = shownOf(side);
    wedge.sides.insert(wedge.sides.end(), shown.begin(), shown.end());
  }
  return true;
}

std::optional<Wedge> EdgeAmongOthers::MakeBetween(const Shapes& ends, const std::array<double, 2>& beyond,
                                                  bool touches) const {
  Wedge wedge = Make(beyond[0], beyond[1], touches);
  Shapes pieces{wedge.cut};  // what one end takes out of the middle, the next one may take off to the end
  for (auto& end : ends)
    if (!CutAt(end, wedge, pieces)) return {};
  if (pieces.empty()) return {};
  wedge.cut = pieces.front();
  for (std::size_t i = 1; i < pieces.size(); ++i) wedge.others.push_back({edge, pieces[i]});
  return wedge;
}

// Whether it meets another one of those that are dressed at an inner corner, or an arc of other radius. The kernel
// rounds such corners off, takes something of what lies behind them, or finds nothing.
bool EdgeAmongOthers::TurnsIntoOther(const Shapes& dressed) const {
  return LiesBetweenStraightSides() && !TurnsWithin() &&
         std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
           const auto inner = InnerCornerAt(corner);
           return inner && (Has(dressed, inner->other) || inner->own.IsArcUnlike(inner->next));
         });
}

// A flat cut can go up to the middle where others go on at both ends: beyond, these meet.
bool EdgeAmongOthers::IsTurnedBy(const Shapes& others) const {
  return !isRound && std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
    return std::ranges::any_of(
        others, [&](auto& other) { return !other.IsSame(edge) && Has(PartsOf(other, TopAbs_VERTEX), corner); });
  });
}

std::optional<Wedge> EdgeAmongOthers::Find(const Shapes& others, const Shapes& later, bool needsRoom) const {
  if (!LiesBetweenStraightSides() || (TurnsWithin() && !IsTurnedBy(others)) || (needsRoom && !HasRoomAside()))
    return {};
  if (IsClosed()) return Checked(Make());
  if (const Shapes ring = RingWith(others); !ring.empty()) {
    Wedge all = MakeRound();
    all.rest = ring;
    return Checked(all);
  }
  if (CanGoRound(others)) {
    if (TakesOthersAllRound()) RaiseOperator("The edges leave no room");
    return Checked(Make(-Length() / 4, -Length() / 4)) ? std::optional(MakeRound()) : std::nullopt;
  }
  return FindBetweenEnds(others, later);
}

std::optional<Wedge> EdgeAmongOthers::FindBetweenEnds(const Shapes& others, const Shapes& later) const {
  Whole whole = WholeAmong(others);
  Corners corners;
  Turns turns;
  for (std::size_t i : {0, 1}) {
    const EdgeAmongOthers last(whole.ends[i].part, all, size, isRound);
    if (!last.LiesBetweenStraightSides()) return {};
    corners[i] = last.InnerCornerAt(whole.ends[i].corner);
    if (corners[i] && !(turns[i] = TurnAt(*corners[i], others, later))) return {};
  }
  const Shapes rooms = RoomsAt(whole, corners, turns);
  const bool touches =
      std::ranges::any_of(turns, [](auto& turn) { return turn && turn->taken.IsNull() && turn->isJustReached; });
  if (!touches) whole.rest.clear();  // else the kernel fails where one part ends in that place
  auto wedge = FindUpTo(whole, turns, rooms, others, touches);
  if (!wedge) return {};
  for (auto& face : PartsOf(wedge->solid, TopAbs_FACE)) {
    const auto own = std::ranges::find_if(turns, [&](auto& turn) {
      return turn && !turn->cut.face.IsNull() && SurfaceOf(face) == SurfaceOf(turn->cut.face);
    });
    if (own != turns.end()) wedge->others.push_back({(*own)->cut.edge, face});
  }
  return wedge;
}

// All along: a cutter may fall apart where it just reaches what ends it.
bool EdgeAmongOthers::LiesIn(const TopoDS_Shape& solid) const {
  return std::ranges::all_of(
      Samples, [&](double part) { return AreWithin(Resolution, BRepBuilderAPI_MakeVertex(Moved(from, part)), solid); });
}

std::optional<Wedge> EdgeAmongOthers::FindUpTo(const Whole& whole, const Turns& turns, Shapes ends,
                                               const Shapes& others, bool touches) const {
  std::array<double, 2> beyond{}, inside{};
  const double length = whole.rest.empty() ? Length() : whole.length,
               most =  // it runs round an arc no more than once
               curve.GetType() == GeomAbs_Circle ? M_PI * curve.Circle().Radius() - length / 2 : HUGE_VAL;
  for (std::size_t i : {0, 1}) {
    auto& [part, corner, way] = whole.ends[i];
    if (whole.rest.empty() && !part.IsSame(edge)) continue;
    beyond[i] = inside[i] = way;
    if (turns[i]) {
      beyond[i] += std::min(turns[i]->way, most);  // there it may leave the solid by right
      continue;
    }
    const EdgeAmongOthers last(part, all, size, isRound);
    const auto end = last.LiesBetweenStraightSides() ? last.EndAt(corner, others) : std::nullopt;
    if (!end) return {};
    if (end->Axis().IsParallel({{}, Along(part, corner)}, Precision::Angular())) {
      const double out = std::min(end->Distance(PointOf(corner)), most);
      beyond[i] += out;
      if (out > 0) inside[i] -= last.Length() / 4;  // near its end it leaves the solid by right
      continue;
    }
    ends.push_back(RoomBehind(*end));
    beyond[i] = inside[i] = way + std::min(3 * width, most);
  }
  auto wedge = MakeBetween(ends, inside, touches);
  if (wedge) wedge->rest = whole.rest;
  if (!wedge || !Checked(*wedge)) return {};
  if (inside != beyond) wedge = MakeBetween(ends, beyond, touches);
  if (!wedge || !LiesIn(wedge->solid)) return {};
  wedge->rest = whole.rest;
  const bool takesAll = std::ranges::all_of(whole.rest, [&](auto& one) {
    const EdgeAmongOthers part(one, all, size, isRound);
    return part.LiesBetweenStraightSides() && part.LiesIn(wedge->solid);
  });
  if (!takesAll) return {};
  // By itself it is so exact that the kernel may not find where the ends of its borders meet those of the solid.
  ShapeFix_ShapeTolerance().LimitTolerance(wedge->solid, 1e-5);
  return wedge;
}

bool EdgeAmongOthers::BendsAtEnds(const Shapes& others) const {
  return std::ranges::all_of(PartsOf(edge, TopAbs_VERTEX), [&](auto& corner) {
    return std::ranges::any_of(others, [&](auto& other) {
      return !other.IsSame(edge) && Has(PartsOf(other, TopAbs_VERTEX), corner) &&
             M_PI - Along(edge, corner).Angle(Along(other, corner)) > SmoothAngle;
    });
  });
}

// The others on its circle, when they are all the rest of it: where the ring touches something, it has corners.
Shapes EdgeAmongOthers::RingWith(const Shapes& others) const {
  if (curve.GetType() != GeomAbs_Circle || !Front()) return {};
  double length = Length();
  Shapes parts;
  for (auto& other : Front()->around)
    if (!other.IsSame(edge) && Has(others, other) && GoesOnFrom(other)) {
      parts.push_back(other);
      length += DressedEdge(other, all, size, isRound).Length();
    }
  return std::abs(length - 2 * M_PI * curve.Circle().Radius()) < Resolution ? parts : Shapes();
}

// Whether the rest of the circle runs through the open, as far down as the cutter reaches, and the whole rim is cut:
// so it is where bores overlap. Each place near the rim is then cut as the nearest wall asks for.
bool EdgeAmongOthers::CanGoRound(const Shapes& others) const {
  const Side* front = Front();
  if (curve.GetType() != GeomAbs_Circle || IsClosed() || !front || !BendsAtEnds(front->around) ||
      !std::ranges::all_of(front->around, [&](auto& one) { return Has(others, one); }))
    return false;
  constexpr double Ends = 0.01;  // of the rest, where it meets the solid
  const double rest = Rest() / Length(), start = 1 + Ends * rest;
  const TopoDS_Edge down = BRepBuilderAPI_MakeEdge(Moved(from, start), At(start, front == &sides[0]));
  BRepPrimAPI_MakeRevol way(down, curve.Circle().Axis(),
                            (1 - 2 * Ends) * rest * (curve.LastParameter() - curve.FirstParameter()));
  return !AreWithin(Precision::Confusion(), way.Shape(), all.solid);
}

// Whether a cutter that goes all round meets the front again where it is farthest from the edge.
// Such as a pin that stands in the other bore.
bool EdgeAmongOthers::TakesOthersAllRound() const {
  const TopoDS_Shape cutter = MakeRound().solid;
  Bnd_Box room;
  BRepBndLib::Add(cutter, room, false);
  TopTools_MapOfShape atFront;
  for (auto& border : PartsOf(Front()->face, TopAbs_EDGE))
    for (auto& face : all.facesOf.FindFromKey(border)) atFront.Add(face);
  return std::ranges::any_of(PartsOf(all.solid, TopAbs_FACE), [&](auto& face) {
    if (atFront.Contains(face)) return false;
    Bnd_Box own;
    BRepBndLib::Add(face, own, false);
    return !room.IsOut(own) && AreWithin(Precision::Confusion(), cutter, face);
  });
}

bool EdgeAmongOthers::IsFrontBehind() const {
  if (curve.GetType() != GeomAbs_Circle || IsClosed() || !Front()) return false;
  const gp_Pnt place = At(1 + Rest() / Length() / 2, Front() != &sides[0]);
  return BRepClass_FaceClassifier(Front()->face, place, Precision::Confusion()).State() == TopAbs_IN;
}

// Whether another bore reaches less far beyond this one than is taken. The kernel does not end the cuts well then.
bool EdgeAmongOthers::ReachesBeyond(const Shapes& others) const {
  return LiesBetweenStraightSides() && IsFrontBehind() && std::ranges::all_of(Front()->around, [&](auto& one) {
           const EdgeAmongOthers dressed(one, all, size, isRound);
           return dressed.LiesBetweenStraightSides() && dressed.CanGoRound(others);
         });
}
}  // namespace qor::kernel
