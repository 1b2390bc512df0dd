#include "geometry/rounding/apply_wedges.h"

#include <BOPTools_AlgoTools3D.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepGProp.hxx>
#include <Bnd_Box.hxx>
#include <GProp_GProps.hxx>
#include <IntTools_Context.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <set>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/seams.h"
#include "geometry/rounding/Dresser.h"
#include "geometry/rounding/descent.h"

namespace qor::kernel {
// What shows of a wedge is named by its edge, and not by its sides.
static void Tell(const std::vector<Wedge>& wedges, const QORGeoFactory_var& factory, QORZRKJournalList& cut,
                 QORZRKJournalList& journal) {
  std::set<const QORBaseUnknown*> sides;
  for (auto& wedge : wedges) {
    for (auto& face : PartsOf(wedge.solid, TopAbs_FACE)) sides.insert(CellOf(factory, face)->GetImpl());
    auto tell = [&](const TopoDS_Shape& edge, const TopoDS_Shape& face) {
      const QORCell_var cut = CellOf(factory, face);
      sides.erase(cut->GetImpl());
      journal.Report(JournalCreation, {CellOf(factory, edge)}, {cut});
    };
    tell(wedge.edge, wedge.cut);
    for (auto& [edge, face] : wedge.others) tell(edge, face);
  }
  for (auto& item : cut.items) {
    QORListValQORGeometry_var before;
    for (auto& cell : item.before)
      if (!sides.contains(cell->GetImpl())) before.Append(cell);
    if (!before.Size()) item.type = JournalCreation;
    item.before = before;
  }
  journal.InsertJournal(&cut);
}

static bool MayTouch(const Wedge& one, const Wedge& other) {
  Bnd_Box rooms[2];
  BRepBndLib::Add(one.solid, rooms[0]);
  BRepBndLib::Add(other.solid, rooms[1]);
  return !rooms[0].IsOut(rooms[1]);
}

// The kernel takes only bodies that do not touch.
static std::vector<std::vector<Wedge>> Apart(const std::vector<Wedge>& wedges) {
  std::vector<std::vector<Wedge>> groups;
  for (auto& wedge : wedges) {
    auto touches = [&](const Wedge& other) { return MayTouch(wedge, other); };
    auto free = std::ranges::find_if(groups, [&](auto& group) { return std::ranges::none_of(group, touches); });
    if (free == groups.end()) free = groups.insert(free, std::vector<Wedge>());
    free->push_back(wedge);
  }
  return groups;
}

// Their faces that show, and should lie on those of the body: something stands there, and would be cut under.
static QORListValQORCell_var UndercutSides(const std::vector<Wedge>& wedges, const QORGeoFactory_var& factory,
                                           const QORBody_var& rest, const QORZRKJournalList& cut) {
  QORListValQORCell_var shown;  // faces in pieces are gone in the end
  for (auto& wedge : wedges)
    for (auto& side : wedge.sides) FollowCell(CellOf(factory, side), cut, rest, shown);
  return shown;
}

static double AreaOf(const TopoDS_Shape& face) {
  GProp_GProps area;
  BRepGProp::SurfaceProperties(face, area);
  return area.Mass();
}

static bool LiesOn(const TopoDS_Shape& side, const TopoDS_Shape& face) {
  gp_Pnt place;
  gp_Pnt2d parameters;
  return !BOPTools_AlgoTools3D::PointInFace(TopoDS::Face(side), place, parameters, new IntTools_Context) &&
         AreWithin(Precision::Confusion(), BRepBuilderAPI_MakeVertex(place), face);
}

// Whether they just meet on the face, as on a wall that is rounded with half its width. Those that are wider would
// leave a ridge lower than the wall.
static bool Share(const std::vector<Wedge>& wedges, const TopoDS_Shape& face) {
  const double area = AreaOf(face);
  double taken = 0;
  for (auto& wedge : wedges)
    for (auto& side : PartsOf(wedge.solid, TopAbs_FACE))
      if (LiesOn(side, face)) taken += AreaOf(side);
  return std::abs(taken - area) < 1e-5 * area;
}

// Whether something is left of each face beside the edges, unless they take just that.
static bool LeaveSides(const std::vector<Wedge>& wedges, const QORGeoFactory_var& factory, const QORBody_var& body,
                       const QORBody_var& rest, const QORZRKJournalList& journal) {
  Shapes beside;
  for (auto& wedge : wedges)
    for (auto& face : FacesAt(OperandOf(body).shape, wedge.edge)) beside.push_back(face);
  auto isTaken = [&](const TopoDS_Shape& face) {
    return std::ranges::count_if(beside, [&](auto& one) { return one.IsSame(face); }) == 1 &&
           std::ranges::any_of(wedges, [&](auto& wedge) { return Has(wedge.taken, face); });
  };
  TopTools_MapOfShape seen;
  return std::ranges::all_of(beside, [&](auto& face) {
    if (!seen.Add(face)) return true;
    QORListValQORCell_var left;
    FollowCell(CellOf(factory, face), journal, rest, left);
    return left.Size() > 0 || isTaken(face) || Share(wedges, face);
  });
}

// Those that meet are turned as they will lie in the body, where the kernel would have put them. One alone stays as the
// cutter has it: parts were saved so.
static void PlaceFlatFaces(const Wedge& wedge, Combination combination, const QORGeoFactory_var& factory,
                           const PlaneOfSource& planeOf) {
  if (wedge.others.empty()) return PlaceFlatFace(TopoDS::Face(wedge.cut), planeOf(CellOf(factory, wedge.edge)));
  std::vector<Wedge::Cut> cuts = wedge.others;
  cuts.push_back({wedge.edge, wedge.cut});
  for (auto& face : PartsOf(wedge.solid, TopAbs_FACE))
    if (const auto own = std::ranges::find_if(cuts, [&](auto& cut) { return cut.face.IsSame(face); });
        own != cuts.end())
      PlaceFlatFace(TopoDS::Face(combination == Combination::Remove ? face.Reversed() : face),
                    planeOf(CellOf(factory, own->edge)));
}

QORBody_var ApplyWedges(const QORGeoFactory_var& factory, Combination combination, const QORBody_var& body,
                        const std::vector<Wedge>& wedges, QORZRKJournalList& journal, const PlaneOfSource& planeOf) {
  QORBody_var rest = body;
  QORListValQORCell_var undercut;
  for (auto& group : Apart(wedges)) {
    Shapes solids;
    for (auto& wedge : group) {
      if (planeOf) PlaceFlatFaces(wedge, combination, factory, planeOf);
      solids.push_back(wedge.solid);
    }
    const QORBody_var tool = MakeBody(factory, Together(solids)), before = rest;
    journal.keep(tool);
    QORZRKJournalList cut;
    rest = CombineBodies(factory, combination, before, tool, &cut);
    for (auto& side : UndercutSides(group, factory, rest, cut)) undercut.Append(side);
    Tell(group, factory, cut, journal);
    if (before != body) journal.keep(before);
  }
  QORListValQORCell_var left;  // a later group may have taken what stood there
  for (auto& side : undercut) FollowCell(side, journal, rest, left);
  if (!left.Size() && LeaveSides(wedges, factory, body, rest, journal)) return rest;
  journal.keep(rest);
  return {};
}
}  // namespace qor::kernel
