#include "geometry/operators/reach.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRepBndLib.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <BndLib_Add3dCurve.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_Shell.hxx>
#include <TopoDS_Solid.hxx>
#include <gp_Lin.hxx>

#include "geometry/kernel/kernel.h"
#include "geometry/kernel/outer_wire.h"
#include "geometry/operators/fewest_left_out.h"
#include "geometry/operators/listing.h"

namespace qor::kernel {
static constexpr double Clear = 10 * Resolution;  // more than the kernel takes for touching

// Whether the surface of the face runs beside all of the room.
static bool IsBeside(const TopoDS_Face& face, const Bnd_Box& room) {
  const BRepAdaptor_Surface surface(face, false);
  const gp_Pnt low = room.CornerMin(), high = room.CornerMax();
  auto all = [&](auto&& isThere) {
    for (double x : {low.X(), high.X()})
      for (double y : {low.Y(), high.Y()})
        for (double z : {low.Z(), high.Z()})
          if (!isThere(gp_Pnt(x, y, z))) return false;
    return true;
  };
  if (surface.GetType() == GeomAbs_Plane) {
    const gp_Ax1 normal = surface.Plane().Axis();
    auto height = [&](const gp_Pnt& place) { return gp_Vec(normal.Location(), place).Dot(normal.Direction()); };
    return all([&](const gp_Pnt& place) { return height(place) > Clear; }) ||
           all([&](const gp_Pnt& place) { return height(place) < -Clear; });
  }
  if (surface.GetType() != GeomAbs_Cylinder) return false;
  const gp_Lin axis(surface.Cylinder().Axis());
  const double radius = surface.Cylinder().Radius(), half = low.Distance(high) / 2;
  const gp_Pnt middle = (low.XYZ() + high.XYZ()) / 2;
  return axis.Distance(middle) - half > radius + Clear ||
         all([&](const gp_Pnt& place) { return axis.Distance(place) < radius - Clear; });
}

// Straight edges reach no further than their ends.
static void AddBend(const TopoDS_Edge& edge, Bnd_Box& room) {
  TopLoc_Location place;
  double first, last;
  const Handle(Geom_Curve)& curve = BRep_Tool::Curve(edge, place, first, last);
  if (!curve.IsNull() && !curve->IsKind(STANDARD_TYPE(Geom_Line)))
    BndLib_Add3dCurve::Add(BRepAdaptor_Curve(edge), BRep_Tool::Tolerance(edge), room);
}

static Bnd_Box RoomOfBorder(const TopoDS_Shape& border) {
  Bnd_Box room;
  for (TopoDS_Iterator edge(border); edge.More(); edge.Next()) {
    AddBend(TopoDS::Edge(edge.Value()), room);
    for (TopoDS_Iterator end(edge.Value()); end.More(); end.Next())
      room.Add(BRep_Tool::Pnt(TopoDS::Vertex(end.Value())));
  }
  return room;
}

namespace {
// The faces of a solid in groups that share no corner, but for the holes of flat faces: what stands there is another
// group than that around it.
class Groups {
 public:
  struct Hole {
    std::size_t face;
    TopoDS_Shape border;
    int corner;
    Bnd_Box room;
  };

  explicit Groups(const TopoDS_Shape& solid);

  void KeepWhatMeets(const Bnd_Box& tool);

  bool IsCornerKept(int corner) const { return kept[std::size_t(GroupAt(corner))]; }

  bool IsFaceKept(std::size_t face) const { return IsCornerKept(cornerOf[face]); }

  std::vector<TopoDS_Face> faces;
  std::vector<Hole> holes;

 private:
  int Enter(const TopoDS_Shape& border);
  void Add(const TopoDS_Face&);
  bool IsCrossed(const Hole&);

  int GroupAt(int corner) const {
    while (groups[std::size_t(corner)] != corner) corner = groups[std::size_t(corner)];
    return corner;
  }

  TopTools_IndexedMapOfShape corners;
  TopTools_MapOfShape edges;
  std::vector<int> groups{0};                // for each corner another one of its group, or itself
  std::vector<int> cornerOf;                 // each face
  std::vector<Bnd_Box> rooms{1}, faceRooms;  // of groups, and of faces that are kept
  std::vector<bool> kept;                    // by group
};
}  // namespace

// Rooms are gathered at corners until it is known which of these belong together.
Groups::Groups(const TopoDS_Shape& solid) {
  for (TopExp_Explorer face(solid, TopAbs_FACE); face.More(); face.Next()) Add(TopoDS::Face(face.Current()));
  for (int corner = 1; corner <= corners.Extent(); ++corner)
    if (const int group = GroupAt(corner); group != corner) rooms[std::size_t(group)].Add(rooms[std::size_t(corner)]);
}

// All corners of the border become one group.
int Groups::Enter(const TopoDS_Shape& border) {
  int all = 0;
  for (TopoDS_Iterator edge(border); edge.More(); edge.Next()) {
    for (TopoDS_Iterator end(edge.Value()); end.More(); end.Next()) {
      const int corner = corners.Add(end.Value());
      if (std::size_t(corner) == groups.size()) {
        groups.push_back(corner);
        rooms.emplace_back().Add(BRep_Tool::Pnt(TopoDS::Vertex(end.Value())));
      }
      const int group = GroupAt(corner);
      if (all) groups[std::size_t(group)] = all;
      all = GroupAt(group);
    }
    if (edges.Add(edge.Value())) AddBend(TopoDS::Edge(edge.Value()), rooms[std::size_t(all)]);
  }
  return all;
}

// Flat faces, cylinders and cones reach no further than their borders.
void Groups::Add(const TopoDS_Face& face) {
  const GeomAbs_SurfaceType type = BRepAdaptor_Surface(face, false).GetType();
  const TopoDS_Shape outer = type == GeomAbs_Plane ? OuterWireOf(face) : TopoDS_Wire();
  int own = 0;
  for (TopoDS_Iterator border(face.Oriented(TopAbs_FORWARD)); border.More(); border.Next()) {
    const int group = Enter(border.Value());
    if (type == GeomAbs_Plane && !border.Value().IsSame(outer)) {
      holes.push_back({faces.size(), border.Value(), group, RoomOfBorder(border.Value())});
      continue;
    }
    if (own) groups[std::size_t(GroupAt(group))] = GroupAt(own);
    own = GroupAt(group);
  }
  if (type > GeomAbs_Cone) BRepBndLib::Add(face, rooms[std::size_t(own)], false);
  faces.push_back(face);
  cornerOf.push_back(own);
}

// Those around a hole in which something is kept stay, too, and so does what stands in one through which something
// passes: closed, that would cross it.
void Groups::KeepWhatMeets(const Bnd_Box& tool) {
  kept.resize(groups.size());
  for (std::size_t group = 1; group < groups.size(); ++group) kept[group] = !rooms[group].IsOut(tool);
  faceRooms.resize(faces.size());
  for (bool isChanged = true; std::exchange(isChanged, false);)
    for (auto& hole : holes) {
      const bool isInside = IsCornerKept(hole.corner), isAround = IsFaceKept(hole.face);
      if (isInside == isAround || (isAround && !IsCrossed(hole))) continue;
      kept[std::size_t(GroupAt(isAround ? hole.corner : cornerOf[hole.face]))] = isChanged = true;
    }
}

bool Groups::IsCrossed(const Hole& hole) {
  for (std::size_t i = 0; i < faces.size(); ++i) {
    if (i == hole.face || !IsFaceKept(i)) continue;
    if (faceRooms[i].IsVoid()) BRepBndLib::Add(faces[i], faceRooms[i], false);
    if (!faceRooms[i].IsOut(hole.room) && !IsBeside(faces[i], hole.room)) return true;
  }
  return false;
}

static TopoDS_Face WithBorders(const TopoDS_Face& face, const std::vector<TopoDS_Shape>& borders) {
  TopoDS_Shape made = face.Oriented(TopAbs_FORWARD).EmptyCopied();
  for (auto& border : borders) BRep_Builder().Add(made, border);
  return TopoDS::Face(made.Oriented(face.Orientation()));
}

// Of a border that meets none of the face, each place tells the same.
static bool LiesIn(const TopoDS_Face& face, const TopoDS_Shape& border) {
  const TopExp_Explorer corner(border, TopAbs_VERTEX);
  const gp_Pnt place = BRep_Tool::Pnt(TopoDS::Vertex(corner.Current()));
  return BRepClass_FaceClassifier(face, place, Precision::Confusion()).State() == TopAbs_IN;
}

static TopoDS_Shape ShellOf(const std::vector<TopoDS_Shape>& faces) {
  TopoDS_Shell shell;
  BRep_Builder().MakeShell(shell);
  for (auto& face : faces) BRep_Builder().Add(shell, face);
  shell.Closed(true);
  return shell;
}

static TopoDS_Shape SolidOf(const std::vector<TopoDS_Shape>& shells) {
  TopoDS_Solid solid;
  BRep_Builder().MakeSolid(solid);
  for (auto& shell : shells) BRep_Builder().Add(solid, shell);
  return solid;
}

static Bnd_Box RoomOf(const TopoDS_Shape& tool) {
  Bnd_Box room;
  BRepBndLib::Add(tool, room, false);
  room.Enlarge(Clear);
  return room;
}

Reach::Reach(const QORZRKBody& body, const TopoDS_Shape& tool) : Reach(body, RoomOf(tool)) {}

Reach::Reach(const QORZRKBody& body, const Bnd_Box& room) : Reach(body) {
  if (body.Table()[2].size() < fewestLeftOut || body.Table()[3].size() != 1 || PartsOf(shape, TopAbs_SHELL).size() != 1)
    return;
  Groups groups(shape);
  groups.KeepWhatMeets(room);
  std::vector<TopoDS_Shape> kept, closed, others;
  auto hole = groups.holes.begin();
  for (std::size_t i = 0; i < groups.faces.size(); ++i) {
    Host host{groups.faces[i], groups.faces[i], {}};
    for (; hole != groups.holes.end() && hole->face == i; ++hole)
      if (!groups.IsCornerKept(hole->corner)) host.holes.push_back(hole->border);
    if (!groups.IsFaceKept(i)) {
      others.push_back(host.face);
      continue;
    }
    if (!host.holes.empty()) {
      TopTools_MapOfShape left;
      for (auto& border : host.holes) left.Add(border);
      std::vector<TopoDS_Shape> borders = BordersOf(host.face);
      std::erase_if(borders, [&](auto& border) { return left.Contains(border); });
      host.closed = WithBorders(host.face, borders);
      hosts.push_back(host);
    }
    kept.push_back(host.face);
    closed.push_back(host.closed);
  }
  if (kept.empty() || others.size() < fewestLeftOut) return;
  shape = SolidOf({ShellOf(closed)});
  reached = Together(kept);
  rest = std::move(others);
  beginsWithRest = rest.front().IsSame(groups.faces.front());
}

[[noreturn]] static void RaiseLost() { RaiseOperator("What was left out has lost its place"); }

static std::vector<TopoDS_Shape> GoneFrom(const TopoDS_Face& face, BRepTools_History& history) {
  std::vector<TopoDS_Shape> gone = BordersOf(face);
  std::erase_if(gone, [&](auto& border) {
    return std::ranges::any_of(PartsOf(border, TopAbs_EDGE), [&](auto& edge) { return !history.IsRemoved(edge); });
  });
  return gone;
}

// By the faces as they are without, and tells in the history how it came to them.
TopTools_DataMapOfShapeShape Reach::OpenHoles(Handle(BRepTools_History) & history, bool isDressed) const {
  TopTools_DataMapOfShapeShape opened;
  Handle(BRepTools_History) closing = new BRepTools_History, opening = new BRepTools_History;
  for (auto& [face, closed, holes] : hosts) {
    if (history->IsRemoved(closed)) RaiseLost();
    closing->AddModified(face, closed);
    TopTools_ListOfShape parts = history->Modified(closed);
    if (parts.IsEmpty()) parts.Append(closed);
    std::size_t placed = 0;
    for (auto& part : parts) {
      const TopoDS_Face now = TopoDS::Face(part.Oriented(face.Orientation()));
      std::vector<TopoDS_Shape> own = holes;
      if (parts.Extent() > 1) std::erase_if(own, [&](auto& hole) { return !LiesIn(now, hole); });
      if (own.empty()) continue;
      if (BRep_Tool::Surface(now) != BRep_Tool::Surface(face)) RaiseLost();
      placed += own.size();
      opened.Bind(now,
                  now.IsSame(closed)
                      ? face
                      : WithBorders(now, isDressed ? BordersAsDressed(now, face, own)
                                                   : BordersAsCombined(now, face, own, GoneFrom(closed, *history))));
      opening->AddModified(now, opened(now));
    }
    if (placed != holes.size()) RaiseLost();
  }
  closing->Merge(history);
  closing->Merge(opening);
  history = closing;
  return opened;
}

// Where the kernel merged faces after its walk, those that it made stay in their order.
static void KeepOrder(const std::vector<TopoDS_Shape>& made, std::vector<TopoDS_Shape>& listed) {
  TopTools_MapOfShape kept;
  for (auto& face : made) kept.Add(face);
  auto next = made.begin();
  for (auto& face : listed)
    if (kept.Contains(face)) face = *next++;
}

// Null when none of the opened faces bounds the shell. All of them bound the same one, from the same side as before.
TopoDS_Shape Reach::Completed(const TopoDS_Shape& shell, const TopTools_DataMapOfShapeShape& opened,
                              bool isDressed) const {
  std::vector<TopoDS_Shape> faces;
  int found = 0;
  for (TopExp_Explorer face(shell, TopAbs_FACE); face.More(); face.Next()) {
    const TopoDS_Shape* whole = opened.Seek(face.Current());
    if (whole && whole->Orientation() != face.Current().Orientation()) RaiseLost();
    found += whole != nullptr;
    faces.push_back(whole ? *whole : face.Current());
  }
  if (!found) return {};
  if (found != opened.Extent()) RaiseLost();
  // The kernel walks over all from the first face of the body, or after a rounding or cut from the first that it
  // changed.
  const auto made = PartsOf(shell, TopAbs_FACE);
  const bool isFirst = !beginsWithRest || (isDressed && !Has(PartsOf(shape, TopAbs_FACE), made.front()));
  auto all = faces;
  all.insert(all.end(), rest.begin(), rest.end());
  auto listed = Walk(isFirst ? faces.front() : rest.front(), all);
  if (listed.size() != all.size()) RaiseLost();
  if (!AreWalked(made)) KeepOrder(faces, listed);
  return ShellOf(listed);
}

void Reach::Complete(TopoDS_Shape& result, const TopTools_DataMapOfShapeShape& opened, bool isDressed) const {
  std::vector<TopoDS_Shape> solids;
  bool isBack = false;
  for (auto& solid : PartsOf(result, TopAbs_SOLID)) {
    std::vector<TopoDS_Shape> shells;
    for (TopoDS_Iterator shell(solid); shell.More(); shell.Next()) {
      const TopoDS_Shape whole = Completed(shell.Value(), opened, isDressed);
      isBack = isBack || !whole.IsNull();
      shells.push_back(whole.IsNull() ? shell.Value() : whole);
    }
    solids.push_back(SolidOf(shells));
  }
  if (!isBack) RaiseLost();
  result = Together(solids);
}

void Reach::PutBack(TopoDS_Shape& result, Handle(BRepTools_History) & history) const {
  if (!IsAll()) Complete(result, OpenHoles(history, false), false);
}

// What became of a face lies on its surface still.
TopTools_DataMapOfShapeShape Reach::PutBack(TopoDS_Shape& result) const {
  Handle(BRepTools_History) history = new BRepTools_History;
  const auto faces = PartsOf(result, TopAbs_FACE);
  for (auto& host : hosts) {
    auto own = faces;
    std::erase_if(
        own, [&](auto& face) { return BRep_Tool::Surface(TopoDS::Face(face)) != BRep_Tool::Surface(host.closed); });
    if (own.empty()) RaiseLost();
    if (std::ranges::any_of(own, [&](auto& face) { return face.IsSame(host.closed); })) continue;
    for (auto& face : own) history->AddModified(host.closed, face);
  }
  TopTools_DataMapOfShapeShape opened = OpenHoles(history, true);
  Complete(result, opened, true);
  for (auto& host : hosts) opened.Bind(host.closed, host.face);
  return opened;
}
}  // namespace qor::kernel
