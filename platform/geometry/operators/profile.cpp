#include "geometry/operators/profile.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <BRepLib_FindSurface.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <array>
#include <gp_Lin.hxx>
#include <gp_Pln.hxx>
#include <unordered_map>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/snapping.h"
#include "system/errors.h"

namespace qor::kernel {
SweptProfile::SweptProfile(const TopoDS_Shape& shape, Changes changes, bool isJoined)
    : shape(shape), changes(std::move(changes)), isJoined(isJoined) {
  TopExp::MapShapes(shape, used);
}

std::vector<TopoDS_Shape> SweptProfile::PiecesOf(const QORZRKCell& cell) const {
  std::vector<TopoDS_Shape> pieces{cell.shape};
  for (auto& step : changes)
    for (std::size_t i = 0, before = pieces.size(); i < before; ++i)
      for (auto& piece : step->Modified(pieces[i])) pieces.push_back(piece);
  std::erase_if(pieces, [&](auto& piece) { return !used.Contains(piece); });
  return pieces;
}

int SideOf(const TopoDS_Shape& face, const gp_Ax1& axis) {
  Handle(Geom_Plane) plane = Handle(Geom_Plane)::DownCast(BRep_Tool::Surface(TopoDS::Face(face)));
  if (plane.IsNull() || !plane->Pln().Contains(gp_Lin(axis), Resolution, SmoothAngle)) return 0;
  gp_Trsf seen;
  seen.SetTransformation(gp_Ax3(axis.Location(), plane->Pln().Axis().Direction(), axis.Direction()));
  Bnd_Box extent;
  BRepBndLib::AddOptimal(face.Moved(seen), extent, false, false);
  bool isBelow = extent.CornerMin().Y() < -Resolution;
  if (isBelow && extent.CornerMax().Y() > Resolution) RaiseOperator("The profile crosses the axis");
  return isBelow ? -1 : 1;
}

namespace {
class Planes {
 public:
  explicit Planes(const QORMathPlane* given) {
    if (given) shared = new Geom_Plane(Kernel(*given));
  }

  // Wires in one plane share it, so that they run alike. Null for one that is not flat.
  Handle(Geom_Surface) Of(const TopoDS_Wire& wire) {
    if (!shared.IsNull()) return shared;
    BRepLib_FindSurface search(wire, -1, true);
    if (!search.Found()) return {};
    Handle(Geom_Plane) plane = Handle(Geom_Plane)::DownCast(search.Surface()->Transformed(search.Location()));
    for (auto& known : planes)
      if (known->Pln().Distance(plane->Location()) < Precision::Confusion() &&
          known->Axis().IsParallel(plane->Axis(), Precision::Angular()))
        return known;
    gp_Pln frame = plane->Pln();
    TurnAlong(frame, wire);
    planes.push_back(new Geom_Plane(frame));
    return planes.back();
  }

 private:
  // The frame must not jump when the profile moves: the first direction runs along the first edge, and the wire runs
  // counterclockwise.
  static void TurnAlong(gp_Pln& plane, const TopoDS_Wire& wire) {
    gp_Vec along, area;
    for (auto& part : PartsOf(wire, TopAbs_EDGE)) {
      BRepAdaptor_Curve curve(TopoDS::Edge(part));
      double from = curve.FirstParameter(), step = (curve.LastParameter() - from) / 4;
      if (part.Orientation() == TopAbs_REVERSED) {
        from = curve.LastParameter();
        step = -step;
      }
      for (int i = 0; i < 4; ++i) {
        gp_Vec start(plane.Location(), curve.Value(from + i * step)),
            end(plane.Location(), curve.Value(from + (i + 1) * step));
        area += start ^ end;
        if (along.Magnitude() < Precision::Confusion()) along = end - start;
      }
    }
    gp_Dir normal = plane.Axis().Direction();
    if (area * normal < 0) normal.Reverse();
    plane = gp_Pln(gp_Ax3(plane.Location(), normal, along));
  }

  Handle(Geom_Surface) shared;
  std::vector<Handle(Geom_Plane)> planes;
};

// --- Lines that can be read in more than one way ---
// Two rounds that share two places are two others as well, which go over from one to the other there.

using Reading = std::array<Ways, 2>;

// From one place to the other, and back.
Reading PartsBetween(Ways round, const TopoDS_Vertex& place, const TopoDS_Vertex& other) {
  auto beginsAt = [](const TopoDS_Vertex& from) { return [&from](auto& way) { return way.from.IsSame(from); }; };
  std::ranges::rotate(round, std::ranges::find_if(round, beginsAt(place)));
  auto middle = std::ranges::find_if(round, beginsAt(other));
  return {Ways(round.begin(), middle), Ways(middle, round.end())};
}

std::vector<Reading> OtherReadings(const Ways& one, const Ways& other) {
  std::vector<TopoDS_Vertex> shared;
  for (auto& way : one)
    if (std::ranges::any_of(other, [&](auto& its) { return its.from.IsSame(way.from); })) shared.push_back(way.from);
  std::vector<Reading> readings;
  for (std::size_t i = 0; i < shared.size(); ++i)
    for (std::size_t j = i + 1; j < shared.size(); ++j) {
      Reading own = PartsBetween(one, shared[i], shared[j]), its = PartsBetween(other, shared[i], shared[j]);
      for (int first : {0, 1}) {
        Reading parts = own;
        for (int k : {0, 1}) parts[k].insert(parts[k].end(), its[k ^ first].begin(), its[k ^ first].end());
        auto rounds = RoundsOf(parts[0]), others = RoundsOf(parts[1]);
        if (rounds.size() != 1 || others.size() != 1) continue;
        if (!IsFlat(rounds[0]) && !IsFlat(others[0])) readings.push_back({rounds[0], others[0]});
      }
    }
  return readings;
}

// What was drawn there and back is a side that two figures have in common. False when none is left that can be given.
bool GiveSide(std::vector<Ways>& rounds) {
  for (Ways& flat : rounds)
    for (Ways& round : rounds) {
      if (!IsFlat(flat) || IsFlat(round)) continue;
      auto readings = OtherReadings(flat, round);
      if (readings.empty()) continue;
      flat = readings[0][0];
      round = readings[0][1];
      return true;
    }
  return false;
}

// Closed wires that can be compared: in one plane, and on one side of the axis.
struct Region {
  Handle(Geom_Surface) plane;
  int side;
  Loops loops = {};
};

class Regions {
 public:
  Regions(const QORMathPlane* given, const gp_Ax1* axis, const Walls* walls)
      : planes(given), given(given), axis(axis), walls(walls) {}

  bool Add(const Ways& figure, BRepTools_History& changes) {  // false when it is not flat
    TopoDS_Wire wire = WireOf(axis    ? BeginAway(*axis, SnapTo(*axis, given, figure, changes), changes)
                              : walls ? SnapTo(*walls, figure, changes)
                                      : figure);
    Handle(Geom_Surface) plane = planes.Of(wire);
    if (plane.IsNull()) return false;
    TopoDS_Face face = FaceWithin(wire, plane);
    int side = axis ? SideOf(face, *axis) : 0;
    auto found = std::ranges::find_if(all, [&](auto& known) { return known.plane == plane && known.side == side; });
    if (found == all.end()) found = all.insert(found, {plane, side});
    found->loops.Add(face);
    return true;
  }

  // Figures that share corners are one domain, but people draw one after the other. None when some end is open.
  std::vector<Ways> FiguresOf(Ways drawn) {
    auto figures = TakeRows(drawn);
    auto others = RoundsOf(drawn);
    if (others.empty() && !drawn.empty()) return {};
    for (bool gives = true; gives;) gives = GiveSide(others);
    auto left = std::ranges::stable_partition(others, [](auto& round) { return !IsFlat(round); });
    flats.insert(flats.end(), left.begin(), left.end());
    others.erase(left.begin(), others.end());
    NeedClear(others);
    figures.insert(figures.end(), others.begin(), others.end());
    return figures;
  }

  std::vector<Region> all;
  std::vector<Ways> flats;  // along which figures touch

 private:
  // Nobody can tell which figures were meant when others would cross.
  void NeedClear(const std::vector<Ways>& figures) const {
    for (auto& one : figures)
      for (auto* other = figures.data(); other != &one; ++other)
        for (auto& reading : OtherReadings(one, *other))
          if (Cross(reading))
            RaiseOperator("Some lines of the profile may be figures that cross each other: draw one after the other");
  }

  bool Cross(const Reading& reading) const {
    Planes tried = planes;
    Loops loops;
    Changes unused;
    QORError* error = Guard([&] {
      for (auto& figure : reading)
        if (auto plane = tried.Of(WireOf(figure)); !plane.IsNull()) loops.Add(FaceWithin(WireOf(figure), plane));
    });
    const bool areFigures = !error;
    if (areFigures) error = Guard([&] { loops.Join(unused); });
    const bool cross = areFigures && error;
    Flush(error);
    return cross;
  }

  Planes planes;
  const QORMathPlane* given;
  const gp_Ax1* axis;
  const Walls* walls;
};

std::vector<TopoDS_Shape> MembersOf(const QORZRKDomain& domain) {
  std::vector<TopoDS_Shape> members;
  for (auto& member : domain.members)
    members.push_back(member.cell->shape.Oriented(member.orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD));
  return members;
}
}  // namespace

SweptProfile SweptShapeOf(const QORZRKBody& profile, const QORMathPlane* plane, const gp_Ax1* axis,
                          const Walls* walls) {
  std::vector<TopoDS_Shape> parts;
  std::unordered_map<const TopoDS_TShape*, std::size_t> order;
  for (auto& edge : profile.Table()[1]) order.emplace(edge->shape.TShape().get(), order.size());
  Changes changes{new BRepTools_History};
  Regions regions(plane, axis, walls);
  for (auto& domain : profile.domains) {
    if (domain->dimension != 1 && domain->dimension != 2) RaiseInput("No profile to sweep");
    auto members = MembersOf(*domain);
    if (domain->dimension == 2) {
      parts.insert(parts.end(), members.begin(), members.end());
      continue;
    }
    Ways ways(members.begin(), members.end()), drawn = ways;
    std::ranges::sort(drawn, {}, [&](auto& way) { return order.at(way.edge.TShape().get()); });
    auto rounds = regions.FiguresOf(drawn);
    if (rounds.empty()) parts.push_back(WireOf(ways));
    for (auto& round : rounds)
      if (!regions.Add(round, *changes.front())) parts.push_back(WireOf(round));
  }
  bool isJoined = !regions.flats.empty();
  for (auto& region : regions.all) {
    for (auto& flat : regions.flats) region.loops.NeedClear(flat);
    isJoined |= region.loops.Join(changes);
    region.loops.AddFaces(parts);
  }
  return {Together(parts), changes, isJoined};
}
}  // namespace qor::kernel
