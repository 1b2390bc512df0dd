#include "geometry/operators/snapping.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRep_Tool.hxx>
#include <ElCLib.hxx>
#include <Geom_Circle.hxx>
#include <Precision.hxx>
#include <TopExp.hxx>
#include <algorithm>
#include <gp_Lin.hxx>
#include <set>

#include "geometry/operators/near_misses.h"

namespace qor::kernel {
namespace {
struct Corner {
  void Move(const TopoDS_Vertex& to, BRepTools_History& changes) {
    now = to;
    place = BRep_Tool::Pnt(to);
    changes.AddModified(drawn, now);
  }

  const Ways* figure;
  TopoDS_Vertex drawn, now;
  gp_Pnt place;
  bool isFixed;  // the end of a curve
};

class Corners {
 public:
  void Add(const Ways& figure) {
    for (auto& way : figure) {
      if (way.from.IsSame(way.to)) continue;
      for (auto& vertex : {way.from, way.to}) {
        auto known = std::ranges::find_if(all, [&](auto& corner) { return corner.drawn.IsSame(vertex); });
        if (known == all.end()) known = all.insert(known, {&figure, vertex, vertex, BRep_Tool::Pnt(vertex), false});
        known->isFixed |= !IsLine(way);
      }
    }
  }

  void Meet(BRepTools_History& changes) {
    std::ranges::stable_partition(all, &Corner::isFixed);
    for (auto corner = all.begin(); corner != all.end(); ++corner) {
      auto near = std::find_if(all.begin(), corner, [&](auto& other) {
        return other.figure != corner->figure && other.place.Distance(corner->place) < Typed;
      });
      if (near == corner || corner->isFixed || near->place.Distance(corner->place) < Precision::Confusion()) continue;
      corner->Move(near->now, changes);
    }
  }

  void MeetAxis(const gp_Lin& axis, BRepTools_History& changes) {
    for (auto& corner : all) {
      double distance = axis.Distance(corner.place);
      if (corner.isFixed || distance > Typed || distance < Precision::Confusion()) continue;
      gp_Pnt foot = ElCLib::Value(ElCLib::Parameter(axis, corner.place), axis);
      corner.Move(BRepBuilderAPI_MakeVertex(foot).Vertex(), changes);
    }
  }

  void Meet(const Walls& walls, const Ways& figure, BRepTools_History& changes) {
    std::vector<gp_Pnt> places;
    for (auto& corner : all) places.push_back(corner.isFixed ? corner.place : PlaceAt(walls, corner, figure));
    for (std::size_t i = 0; i < all.size(); ++i)
      if (const double way = places[i].Distance(all[i].place); way > Exact && way < 2 * Typed)
        all[i].Move(BRepBuilderAPI_MakeVertex(places[i]), changes);
  }

  // Lines that nearly run square to the axis, or along it, do so. What lies on the axis leads the others.
  void Level(const gp_Lin& axis, double leeway, const Ways& figure, BRepTools_History& changes) {
    auto isOn = [&](auto& corner) { return axis.Distance(corner.place) < Typed; };
    auto off = std::ranges::stable_partition(all, isOn);
    if (off.empty()) return;
    const gp_Pnt beside = off.begin()->place;
    std::ranges::stable_partition(all, &Corner::isFixed);
    Level({axis.Direction(), leeway, figure, changes});
    Level({gp_Vec(ElCLib::Value(ElCLib::Parameter(axis, beside), axis), beside), NearMiss, figure, changes});
  }

  // From one end of the line to the other; none when all lie on it as it was drawn.
  std::vector<Corner> Along(const Way& way, const Ways& figure) {
    if (!IsLine(way)) return {};
    const Corner &from = At(way.from), &to = At(way.to);
    const gp_Lin line(from.place, gp_Vec(from.place, to.place));
    const double length = from.place.Distance(to.place);
    auto reach = [&](auto& corner) { return ElCLib::Parameter(line, corner.place); };
    bool isOff = !from.now.IsSame(way.from) || !to.now.IsSame(way.to);
    std::vector<Corner> along;
    for (auto& corner : all) {
      double distance = line.Distance(corner.place);
      if (corner.figure == &figure || distance > Typed || reach(corner) < Typed || reach(corner) > length - Typed)
        continue;
      along.push_back(corner);
      isOff |= distance > Precision::Confusion();
    }
    if (!isOff) return {};
    std::ranges::sort(along, {}, reach);
    along.insert(along.begin(), from);
    along.push_back(to);
    auto areOne = [](auto& one, auto& other) { return one.place.Distance(other.place) < Typed; };
    along.erase(std::unique(along.begin(), along.end(), areOne), along.end());
    return along;
  }

 private:
  struct Levels {
    gp_Dir direction;
    double gap;
    const Ways& figure;
    BRepTools_History& changes;
    std::set<const Corner*> done = {};
  };

  void Level(Levels levels) {
    for (auto& corner : all)
      if (levels.done.insert(&corner).second) BringNeighbours(corner, levels);
  }

  void BringNeighbours(const Corner& corner, Levels& to) {
    for (auto& line : to.figure) {
      const bool isFrom = line.from.IsSame(corner.drawn);
      if (!IsLine(line) || (!isFrom && !line.to.IsSame(corner.drawn))) continue;
      Corner& other = At(isFrom ? line.to : line.from);
      double height = gp_Vec(other.place, corner.place).Dot(to.direction);
      if (other.isFixed || std::abs(height) > to.gap || !to.done.insert(&other).second) continue;
      if (std::abs(height) > Precision::Angular())
        other.Move(BRepBuilderAPI_MakeVertex(other.place.Translated(height * gp_Vec(to.direction))), to.changes);
      BringNeighbours(other, to);
    }
  }

  // A line that the corner shall lie on.
  struct Guide {
    gp_Vec normal;
    double distance;  // of the corner
  };

  gp_Pnt PlaceAt(const Walls& walls, const Corner& corner, const Ways& figure) {
    for (auto& edge : walls.edges)
      if (edge.Distance(corner.place) < NearMiss) return ElCLib::Value(ElCLib::Parameter(edge, corner.place), edge);
    std::vector<gp_Pnt> neighbours;
    for (auto& line : figure)
      if (IsLine(line) && (line.from.IsSame(corner.drawn) || line.to.IsSame(corner.drawn)))
        neighbours.push_back(At(line.from.IsSame(corner.drawn) ? line.to : line.from).place);
    std::vector<Guide> guides;
    for (auto& wall : walls.faces)
      if (wall.IsNear(corner.place) ||
          std::ranges::any_of(neighbours, [&](auto& place) { return wall.IsNear(corner.place, place); }))
        guides.push_back({wall.normal, wall.DistanceTo(corner.place)});
    if (guides.empty()) return corner.place;
    for (auto& place : neighbours) guides.push_back({gp_Dir(gp_Vec(corner.place, place)).Crossed(walls.along), 0});
    return Meeting(corner.place, guides);
  }

  // Where the first guide crosses the next one that does not nearly run along it.
  static gp_Pnt Meeting(const gp_Pnt& place, const std::vector<Guide>& guides) {
    const Guide& first = guides.front();
    for (auto& other : guides) {
      const double cosine = first.normal.Dot(other.normal), square = 1 - cosine * cosine;
      if (square < 0.01) continue;
      return place.Translated((cosine * other.distance - first.distance) / square * first.normal +
                              (cosine * first.distance - other.distance) / square * other.normal);
    }
    return place.Translated(-first.distance * first.normal);
  }

  // From one corner to another: damaged files hold some that end where they begin.
  static bool IsLine(const Way& way) {
    return !way.from.IsSame(way.to) && BRepAdaptor_Curve(way.edge).GetType() == GeomAbs_Line;
  }

  Corner& At(const TopoDS_Vertex& vertex) {
    return *std::ranges::find_if(all, [&](auto& corner) { return corner.drawn.IsSame(vertex); });
  }

  std::vector<Corner> all;
};
}  // namespace

double LeewayAlong(const gp_Dir& direction, const QORMathPlane* drawing) {
  constexpr double straight = 1e-6;  // radians: solved sketches may be off by that
  auto isAlong = [&](const QORMathVector& axis) { return direction.IsParallel(gp_Dir(Kernel(axis)), straight); };
  return drawing && (isAlong(drawing->GetFirstDirection()) || isAlong(drawing->GetSecondDirection())) ? NearMiss
                                                                                                      : Typed;
}

static bool HasDetails(const Ways& figure) {
  return std::ranges::any_of(figure, [](auto& way) {
    return !way.from.IsSame(way.to) && BRep_Tool::Pnt(way.from).Distance(BRep_Tool::Pnt(way.to)) < 10 * Typed;
  });
}

static Ways Snap(const Ways& figure, Corners& corners, BRepTools_History& changes) {
  Ways snapped;
  bool isChanged = false;
  for (auto& way : figure) {
    auto along = corners.Along(way, figure);
    if (along.empty()) snapped.push_back(way);
    for (std::size_t i = 1; i < along.size(); ++i) {
      snapped.emplace_back(BRepBuilderAPI_MakeEdge(along[i - 1].now, along[i].now).Edge());
      changes.AddModified(way.edge, snapped.back().edge);
      isChanged = true;
    }
  }
  return isChanged ? snapped : Ways();
}

std::vector<Ways> Snap(const std::vector<Ways>& figures, BRepTools_History& changes) {
  Corners corners;
  for (auto& figure : figures)
    if (!HasDetails(figure)) corners.Add(figure);
  corners.Meet(changes);
  std::vector<Ways> snapped;
  for (auto& figure : figures) snapped.push_back(HasDetails(figure) ? Ways() : Snap(figure, corners, changes));
  return snapped;
}

Ways SnapTo(const Walls& walls, const Ways& figure, BRepTools_History& changes) {
  if (HasDetails(figure)) return figure;
  Corners corners;
  corners.Add(figure);
  corners.Meet(walls, figure, changes);
  Ways snapped = Snap(figure, corners, changes);
  return snapped.empty() ? figure : snapped;
}

Ways BeginAway(const gp_Ax1& axis, const Ways& figure, BRepTools_History& changes) {
  constexpr double thin = 40;  // others are drawn at once, and pieces of them are told apart by where they begin
  Ways begun;
  for (auto& way : figure) {
    begun.push_back(way);
    const BRepAdaptor_Curve curve(way.edge);
    if (curve.GetType() != GeomAbs_Circle) continue;
    const gp_Circ circle = curve.Circle();
    const gp_Vec away(ElCLib::Value(ElCLib::Parameter(axis, circle.Location()), axis), circle.Location());
    const bool isRing = circle.Position().IsCoplanar(axis, Precision::Confusion(), Precision::Angular());
    if (!isRing || away.Magnitude() < thin * circle.Radius()) continue;
    const gp_Circ turned({circle.Location(), circle.Axis().Direction(), away}, circle.Radius());
    if (turned.XAxis().Direction().IsEqual(circle.XAxis().Direction(), Precision::Angular())) continue;
    const double first = curve.FirstParameter(), start = ElCLib::Parameter(turned, curve.Value(first));
    BRepBuilderAPI_MakeEdge maker(Handle(Geom_Curve)(new Geom_Circle(turned)), TopExp::FirstVertex(way.edge),
                                  TopExp::LastVertex(way.edge), start, start + curve.LastParameter() - first);
    if (!maker.IsDone()) continue;
    begun.back() = Way(maker.Edge().Oriented(way.edge.Orientation()));
    changes.AddModified(way.edge, begun.back().edge);
  }
  return begun;
}

Ways SnapTo(const gp_Ax1& axis, const QORMathPlane* drawing, const Ways& figure, BRepTools_History& changes) {
  if (HasDetails(figure)) return figure;
  Corners corners;
  corners.Add(figure);
  corners.MeetAxis(axis, changes);
  corners.Level(axis, LeewayAlong(axis.Direction(), drawing), figure, changes);
  Ways snapped = Snap(figure, corners, changes);
  return snapped.empty() ? figure : snapped;
}
}  // namespace qor::kernel
