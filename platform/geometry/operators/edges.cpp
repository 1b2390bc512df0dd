// Rounding and cutting edges of bodies.
#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepGProp_Face.hxx>
#include <BRep_Tool.hxx>
#include <Bnd_Box.hxx>
#include <Geom_Plane.hxx>
#include <Precision.hxx>
#include <ShapeBuild_ReShape.hxx>
#include <ShapeFix_FixSmallFace.hxx>
#include <ShapeFix_Wire.hxx>
#include <ShapeFix_Wireframe.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <set>

#include "geometry/QORBodyOperations.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/patience.h"
#include "geometry/kernel/tolerances.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/rims.h"
#include "geometry/operators/seams.h"
#include "geometry/operators/soundness.h"
#include "geometry/operators/wedges.h"

namespace qor {
using namespace kernel;

using Shapes = std::vector<TopoDS_Shape>;

static constexpr double Strip = 1.1e-7;  // the kernel gives up on arcs below 1e-7, which it takes for points

// By itself the kernel draws the borders of a rounding only to a ten-thousandth. Two that meet at a flat angle then
// cross well before their common corner, which makes a right solid look faulty.
struct Rounding : BRepFilletAPI_MakeFillet {
  explicit Rounding(const TopoDS_Shape& solid) : BRepFilletAPI_MakeFillet(solid) { Draw(Precision::Approximation()); }

  void DrawRoughly() { Draw(1e-4); }

 private:
  void Draw(double gap) { SetParams(1e-2, 1e-4, 1e-5, gap, 1e-5, 1e-3); }  // the others are the kernel's own
};

static Shapes FacesAt(const TopoDS_Shape& solid, const TopoDS_Shape& edge) {
  Shapes faces = PartsOf(solid, TopAbs_FACE);
  std::erase_if(faces, [&](auto& face) {
    return std::ranges::none_of(PartsOf(face, TopAbs_EDGE), [&](auto& one) { return one.IsSame(edge); });
  });
  return faces;
}

// Whether the edge bends into a flat face so tightly that a cut of this width would meet itself there.
static bool BendsWithin(const TopoDS_Shape& solid, const TopoDS_Edge& edge, double width) {
  BRepAdaptor_Curve curve(edge);
  gp_Pnt place;
  gp_Vec along, bend;
  curve.D2((curve.FirstParameter() + curve.LastParameter()) / 2, place, along, bend);
  if (bend.CrossMagnitude(along) * width <= std::pow(along.Magnitude(), 3)) return false;
  return std::ranges::any_of(FacesAt(solid, edge), [&](auto& face) {
    if (!BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane))) return false;
    const Shapes border = PartsOf(face, TopAbs_EDGE);
    const bool isBack =
        std::ranges::find_if(border, [&](auto& one) { return one.IsSame(edge); })->Orientation() == TopAbs_REVERSED;
    gp_Vec outwards;
    BRepGProp_Face(TopoDS::Face(face)).Normal(0, 0, place, outwards);
    return ((outwards ^ along).Dot(bend) > 0) != isBack;
  });
}

// The kernel's maker, which gives up when a face has just the room that is taken from it, as an end whose corners are
// rounded with half its width, or makes a faulty solid. It is then left a strip, narrower than anybody can measure,
// which is closed afterwards.
template <class Maker>
class Dresser {
 public:
  // All edges at once, as corners need it.
  Dresser(const QORZRKBody& operand, const Shapes& edges, double size) {
    const TopoDS_Shape& solid = operand.shape;
    const bool isTight = RunRoundTighter(solid, edges, size);
    // The kernel closes a rounding there with a patch. For a cut it finds nothing, and may take minutes for it.
    const bool isPossible = !isTight || std::is_same_v<Maker, Rounding>;
    if (isPossible && Build(solid, edges, size) && IsSound(shape, {&operand})) return;
    if (!isPossible || !Build(solid, edges, size - Strip))
      RaiseOperator(isTight ? "The edges run round a corner of smaller radius, which can be rounded after them"
                            : "The edges leave no room");
    Shielded([&] { CloseStrips(); });
    RequireSound(shape, {&operand});
  }

  // Also those that go along with these, as they continue them without a bend. The kernel may follow these round and
  // round for ever, as where a boss touches a wall of equal height. Then only these count.
  static Shapes AllOf(const TopoDS_Shape& solid, const Shapes& edges, double size) {
    Dresser dresser;
    try {
      dresser.Begin(solid, edges, size);
    } catch (const Standard_Failure& failure) {
      if (!Patience::WasOver(failure)) throw;
      return edges;
    }
    return dresser.Dressed();
  }

  // The kernel drops without a word what stands wholly within the width, such as a pin at the foot of a wall.
  void RequireOthers(const TopoDS_Shape& solid) {
    TopTools_IndexedMapOfShape near, left;
    for (auto& edge : Dressed()) TopExp::MapShapes(edge, near);
    TopExp::MapShapes(shape, TopAbs_FACE, left);
    for (auto& face : PartsOf(solid, TopAbs_FACE))
      if (std::ranges::none_of(PartsOf(face, TopAbs_VERTEX), [&](auto& corner) { return near.Contains(corner); }) &&
          std::ranges::none_of(Modified(face), [&](auto& now) { return left.Contains(now); }))
        RaiseOperator("The edges leave no room");
  }

  const TopoDS_Shape& Shape() const { return shape; }

  Shapes Generated(const TopoDS_Shape& source) { return Present(maker->Generated(source)); }

  // What the maker has left alone stays, but closing may change it.
  Shapes Modified(const TopoDS_Shape& source) {
    TopTools_ListOfShape modified = maker->Modified(source);
    if (modified.IsEmpty()) modified.Append(source);
    return Present(modified);
  }

 private:
  Dresser() = default;

  // Whether edges that go along with these run round a corner of smaller radius.
  static bool RunRoundTighter(const TopoDS_Shape& solid, const Shapes& edges, double size) {
    return std::ranges::any_of(AllOf(solid, edges, size), [&](auto& edge) {
      return std::ranges::none_of(edges, [&](auto& one) { return one.IsSame(edge); }) &&
             BendsWithin(solid, TopoDS::Edge(edge), size - Strip);
    });
  }

  Shapes Dressed() const {
    Shapes all;
    for (int contour = 1; contour <= maker->NbContours(); ++contour)
      for (int i = 1; i <= maker->NbEdges(contour); ++i) all.push_back(maker->Edge(contour, i));
    return all;
  }

  bool Dresses(const TopoDS_Shape& edge) const { return maker->Contour(TopoDS::Edge(edge)); }

  void Begin(const TopoDS_Shape& solid, const Shapes& edges, double size) {
    maker = MakeAlgorithm<Maker>(solid);
    LessPatience toFollow(Patience::toFollow);
    for (auto& edge : edges)
      if (!Dresses(edge))  // else it goes with another and is there already
        Shielded([&] { maker->Add(size, TopoDS::Edge(edge)); });
  }

  bool IsFound() {
    Shielded([&] { maker->Build(); });
    return maker->IsDone();
  }

  // A right rounding is mostly found at once. Where there is no room, the kernel may draw exact borders for minutes
  // until it notices. With rough ones it does so soon: only if there are such is it worth while to wait.
  bool Search(const TopoDS_Shape& solid, const Shapes& edges, double size) {
    Begin(solid, edges, size);
    if (!std::ranges::all_of(edges, [&](auto& edge) { return Dresses(edge); })) return false;
    if constexpr (std::is_same_v<Maker, Rounding>) {
      try {
        LessPatience atFirst(Patience::atFirst);
        return IsFound();
      } catch (const Standard_Failure& failure) {
        if (!Patience::WasOver(failure)) throw;
        Begin(solid, edges, size);
        maker->DrawRoughly();
        if (!IsFound()) return false;
      }
      Begin(solid, edges, size);
    }
    return IsFound();
  }

  bool Build(const TopoDS_Shape& solid, const Shapes& edges, double size) {
    if (!Search(solid, edges, size)) return false;
    shape = maker->Shape();
    return true;
  }

  void CloseStrips() {
    closing = new ShapeBuild_ReShape;
    ShapeFix_FixSmallFace strips;
    strips.Init(shape);
    strips.SetContext(closing);
    strips.SetPrecision(Closed);
    strips.Perform();
    shape = strips.Shape();
    CloseTips();
  }

  // A cut as wide as its corner is round ends there in the tip of a cone, on which the strip leaves a tiny arc.
  void CloseTips() {
    ShapeFix_Wireframe arcs(shape);
    arcs.SetContext(closing);
    arcs.SetPrecision(Closed);
    arcs.SetMaxTolerance(Closed);
    arcs.ModeDropSmallEdges() = true;
    if (!arcs.FixSmallEdges()) return;
    for (auto& face : PartsOf(arcs.Shape(), TopAbs_FACE))
      for (auto& wire : PartsOf(face, TopAbs_WIRE)) {
        ShapeFix_Wire border(TopoDS::Wire(wire), TopoDS::Face(face.Oriented(TopAbs_FORWARD)), Closed);
        if (border.FixDegenerated()) closing->Replace(wire, border.Wire());  // cones need an edge at their tip
      }
    shape = closing->Apply(arcs.Shape());
  }

  Shapes Present(const TopTools_ListOfShape& made) const {
    Shapes present;
    for (auto& one : made)
      if (TopoDS_Shape now = closing ? closing->Apply(one) : one; !now.IsNull()) present.push_back(now);
    return present;
  }

  static constexpr double Closed = 4 * Strip;  // between two cuts, or half round a tip

  Algorithm<Maker> maker;
  TopoDS_Shape shape;
  Handle(ShapeBuild_ReShape) closing;  // null when there was nothing to close
};

static Shapes ShapesOf(const QORListValQORCell_var& edges, const QORZRKBody& operand) {
  Shapes shapes;
  for (auto& handle : edges) {
    auto* edge = Behind<QORZRKEdge>(handle);
    if (!edge || !operand.Holds(edge)) RaiseForeignCell();
    shapes.push_back(edge->Shape());
  }
  return shapes;
}

// The faces that are there in place of edges and corners, and for each its edge or corner.
struct Dressing {
  Shapes faces;
  std::vector<QORCell_var> sources;
};

template <class Maker>
static Dressing MadeBy(Maker& maker, const QORZRKBody& operand) {
  Dressing made;
  for (int dimension : {1, 0})
    for (auto& cell : operand.Table()[dimension])
      for (auto& face : maker.Generated(cell->shape)) {
        if (face.ShapeType() != TopAbs_FACE) continue;
        made.faces.push_back(face);
        made.sources.push_back(HandleOf<QORCell>(+cell));
      }
  return made;
}

static void PlaceFlatFaces(const TopoDS_Shape& solid, const Dressing& made, const PlaneOfSource& planeOf) {
  for (auto& face : PartsOf(solid, TopAbs_FACE)) {  // turned as they lie in the solid
    bool isFlat = BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane));
    auto own = std::ranges::find_if(made.faces, [&](auto& one) { return one.IsSame(face); });
    if (isFlat && own != made.faces.end())
      PlaceFlatFace(TopoDS::Face(face), planeOf(made.sources[std::size_t(own - made.faces.begin())]));
  }
}

template <class Maker>
static QORBody_var DressOnce(const QORGeoFactory_var& factory, const QORBody_var& body,
                             const QORListValQORCell_var& edges, double size, QORZRKJournalList* journal,
                             const PlaneOfSource& planeOf) {
  auto& operand = OperandOf(body);
  return Run([&] {
    Dresser<Maker> maker(operand, ShapesOf(edges, operand), size);
    maker.RequireOthers(operand.shape);
    Dressing made = MadeBy(maker, operand);
    RequireRoom(maker.Shape(), made.faces);
    double volume = VolumeOf(operand) + Growth(operand.shape, maker.Shape());
    if (!operand.Table()[3].empty() && !(volume > 0)) RaiseOperator("Nothing would be left of the body");
    if (planeOf) PlaceFlatFaces(maker.Shape(), made, planeOf);
    QORBody_var result = MakeResult(factory, maker.Shape());
    OperandOf(result).volume = volume;
    if ((journal = JournalOr(journal))) {
      Origins origins;
      origins.Ask(maker, operand);
      origins.Write(*journal, OperandOf(result));
    }
    return result;
  });
}

static bool Has(const QORListValQORGeometry_var& list, const QORCell_var& cell) {
  return std::ranges::any_of(list, [&](auto& one) { return one->GetImpl() == cell->GetImpl(); });
}

static bool Holds(const QORBody_var& body, const QORCell_var& cell) {
  return OperandOf(body).Holds(Behind<QORZRKCell>(cell));
}

// What became of the cell in the body, which the journal may reach in several steps.
static void Follow(const QORCell_var& cell, const QORZRKJournalList& journal, const QORBody_var& body,
                   QORListValQORCell_var& found) {
  if (Holds(body, cell)) {
    found.Append(cell);
    return;
  }
  for (auto& item : journal.items)
    if (item.type == JournalModification && Has(item.before, cell))
      for (auto& next : item.after) Follow(next, journal, body, found);
}

static QORCell_var SourceOf(const QORCell_var& cell, const QORZRKJournalList& journal, const QORBody_var& body) {
  if (Holds(body, cell)) return cell;
  for (auto& item : journal.items)
    if (item.type == JournalModification && Has(item.after, cell))
      return SourceOf(item.before.begin()[0], journal, body);
  return cell;
}

// With round faces in pieces beside all that is dressed while the kernel works.
template <class Maker>
static QORBody_var DressParted(const QORGeoFactory_var& factory, const QORBody_var& body,
                               const QORListValQORCell_var& edges, const Shapes& all, double size,
                               QORZRKJournalList* given, const PlaneOfSource& planeOf) {
  QORZRKJournalList parting, journal;
  QORBody_var parted = PartedBeside(all, 2 * size, factory, body, parting);
  if (parted != body) parting.keep(parted);
  QORListValQORCell_var pieces;
  for (auto& edge : edges) Follow(edge, parting, parted, pieces);
  PlaneOfSource planeOfPiece;
  if (planeOf) planeOfPiece = [&](const QORCell_var& piece) { return planeOf(SourceOf(piece, parting, body)); };
  journal.InsertJournal(&parting);
  QORBody_var dressed = DressOnce<Maker>(factory, parted, pieces, size, &journal, planeOfPiece),
              result = MergePieces(factory, dressed, body, journal);
  if (auto* wanted = JournalOr(given)) wanted->InsertJournal(&journal);
  return result;
}

// Where an edge ends on the line where a round face begins, the kernel finds nothing, or a wrong solid. Where it ends
// beside that line, the kernel mostly does well, and else finds nothing.
template <class Maker>
static QORBody_var DressBesideSeams(const QORGeoFactory_var& factory, const QORBody_var& body,
                                    const QORListValQORCell_var& edges, double size, QORZRKJournalList* journal,
                                    const PlaneOfSource& planeOf) {
  auto& operand = OperandOf(body);
  const Shapes all = Run([&] { return Dresser<Maker>::AllOf(operand.shape, ShapesOf(edges, operand), size); });
  auto endWithin = [&](double distance) { return Run([&] { return EndAtSeams(all, operand.shape, distance); }); };
  if (endWithin(Resolution)) return DressParted<Maker>(factory, body, edges, all, size, journal, planeOf);
  QORBody_var result;
  QORError* error = Guard([&] { result = DressOnce<Maker>(factory, body, edges, size, journal, planeOf); });
  if (!error) return result;
  if (error->IsAKindOf(QOROperatorError::ClassName()) && endWithin(2 * size))
    Flush(Guard([&] { result = DressParted<Maker>(factory, body, edges, all, size, journal, planeOf); }));
  if (!result) Raise(error);
  Flush(error);
  return result;
}

// What shows of a wedge is named by its edge, and not by its sides.
static void Tell(const std::vector<Wedge>& wedges, const QORGeoFactory_var& factory, QORZRKJournalList& cut,
                 QORZRKJournalList& journal) {
  std::set<const QORBaseUnknown*> sides;
  for (auto& wedge : wedges) {
    for (auto& face : PartsOf(wedge.solid, TopAbs_FACE))
      if (!face.IsSame(wedge.cut)) sides.insert(CellOf(factory, face)->GetImpl());
    journal.Report(JournalCreation, {CellOf(factory, wedge.edge)}, {CellOf(factory, wedge.cut)});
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

// Whether faces of them show that should lie on those of the body: something stands there, and would be cut under.
static bool Undercut(const std::vector<Wedge>& wedges, const QORGeoFactory_var& factory, const QORZRKJournalList& cut) {
  auto shows = [&](const TopoDS_Shape& side) {
    const QORCell_var cell = CellOf(factory, side);
    return std::ranges::any_of(cut.items, [&](auto& item) { return item.after.Size() && Has(item.before, cell); });
  };
  return std::ranges::any_of(wedges, [&](auto& wedge) { return std::ranges::any_of(wedge.sides, shows); });
}

// Whether something is left of each face beside the edges, unless one of them takes just that.
static bool LeaveSides(const std::vector<Wedge>& wedges, const QORGeoFactory_var& factory, const QORBody_var& body,
                       const QORBody_var& rest, const QORZRKJournalList& journal) {
  const TopoDS_Shape& solid = OperandOf(body).shape;
  auto isBeside = [&](const Wedge& wedge, const TopoDS_Shape& face) {
    return std::ranges::any_of(FacesAt(solid, wedge.edge), [&](auto& one) { return one.IsSame(face); });
  };
  auto isTaken = [&](const Wedge& wedge, const TopoDS_Shape& face) {
    return std::ranges::any_of(wedge.taken, [&](auto& one) { return one.IsSame(face); }) &&
           std::ranges::count_if(wedges, [&](auto& one) { return isBeside(one, face); }) == 1;
  };
  return std::ranges::all_of(wedges, [&](auto& wedge) {
    return std::ranges::all_of(FacesAt(solid, wedge.edge), [&](auto& face) {
      QORListValQORCell_var left;
      Follow(CellOf(factory, face), journal, rest, left);
      return left.Size() > 0 || isTaken(wedge, face);
    });
  });
}

// Those that go along with them, too.
template <class Maker>
static Shapes WithOthers(const TopoDS_Shape& solid, const Shapes& edges, double size) {
  Shapes all = edges;
  for (auto& edge : Dresser<Maker>::AllOf(solid, edges, size))
    if (std::ranges::none_of(edges, [&](auto& one) { return one.IsSame(edge); })) all.push_back(edge);
  return all;
}

using WedgeSearch = decltype(FindWedges);

// By what is removed or added. Empty when more would have to go or come, or nothing of that kind.
template <class Maker>
static QORBody_var DressByWedges(const QORGeoFactory_var& factory, const QORBody_var& body,
                                 const QORListValQORCell_var& edges, double size, QORZRKJournalList& journal,
                                 const PlaneOfSource& planeOf, Combination combination, const WedgeSearch& find) {
  constexpr bool isRound = std::is_same_v<Maker, Rounding>;
  auto& operand = OperandOf(body);
  const Shapes all = WithOthers<Maker>(operand.shape, ShapesOf(edges, operand), size);
  const std::vector<Wedge> wedges = find(all, operand.shape, size, isRound);
  if (wedges.empty()) return {};
  QORBody_var rest = body;
  for (auto& group : Apart(wedges)) {
    Shapes solids;
    for (auto& wedge : group) {
      if (planeOf && !isRound) PlaceFlatFace(TopoDS::Face(wedge.cut), planeOf(CellOf(factory, wedge.edge)));
      solids.push_back(wedge.solid);
    }
    const QORBody_var tool = MakeBody(factory, Together(solids)), before = rest;
    journal.keep(tool);
    QORZRKJournalList cut;
    rest = CombineBodies(factory, combination, before, tool, &cut);
    const bool isUndercut = Undercut(group, factory, cut);
    Tell(group, factory, cut, journal);
    if (before != body) journal.keep(before);
    if (isUndercut) {
      journal.keep(rest);
      return {};
    }
  }
  if (!LeaveSides(wedges, factory, body, rest, journal)) {
    journal.keep(rest);
    return {};
  }
  QORListValQORCell_var others;
  for (auto& edge : edges)
    if (std::ranges::none_of(wedges, [&](auto& wedge) { return wedge.edge.IsSame(ShapeOf(edge)); }))
      Follow(edge, journal, rest, others);
  if (!others.Size()) return rest;
  journal.keep(rest);
  return DressBesideSeams<Maker>(factory, rest, others, size, &journal, planeOf);
}

// Those that share a corner, or an edge that goes along with them, belong together.
template <class Maker>
static std::vector<QORListValQORCell_var> GroupsOf(const QORBody_var& body, const QORListValQORCell_var& edges,
                                                   double size) {
  struct Group {
    QORListValQORCell_var edges;
    TopTools_MapOfShape parts;
  };

  const TopoDS_Shape& solid = OperandOf(body).shape;
  std::vector<Group> groups;
  for (auto& edge : edges) {
    Group group{{edge}, {}};
    for (auto& corner : PartsOf(ShapeOf(edge), TopAbs_VERTEX)) group.parts.Add(corner);
    for (auto& one : Run([&] { return Dresser<Maker>::AllOf(solid, {ShapeOf(edge)}, size); })) group.parts.Add(one);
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
static QORListValQORCell_var LeftOf(const QORCell_var& edge, const QORBody_var& body, const QORGeoFactory_var& factory,
                                    const QORBody_var& rest, const QORZRKJournalList& journal) {
  QORListValQORCell_var sides, left;
  for (auto& face : FacesAt(OperandOf(body).shape, ShapeOf(edge))) Follow(CellOf(factory, face), journal, rest, sides);
  Follow(edge, journal, rest, left);
  const bool isThere = std::ranges::all_of(left, [&](auto& now) {
    return std::ranges::all_of(FacesAt(OperandOf(rest).shape, ShapeOf(now)),
                               [&](auto& face) { return sides.Locate(CellOf(factory, face)) != 0; });
  });
  return isThere ? left : QORListValQORCell_var();
}

template <class Maker>
static QORBody_var Dress(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double size, QORZRKJournalList* given, const PlaneOfSource& planeOf);

// Groups of edges without common corners one after another: the kernel cannot make cuts that meet at once, and each may
// need another way. Empty when there is only one, or one leaves nothing of another.
template <class Maker>
static QORBody_var DressGroups(const QORGeoFactory_var& factory, const QORBody_var& body,
                               const QORListValQORCell_var& edges, double size, QORZRKJournalList& journal,
                               const PlaneOfSource& planeOf) {
  const auto groups = GroupsOf<Maker>(body, edges, size);
  if (groups.size() < 2) return {};
  PlaneOfSource planeOfPiece;
  if (planeOf) planeOfPiece = [&](const QORCell_var& piece) { return planeOf(SourceOf(piece, journal, body)); };
  QORBody_var rest = body;
  for (auto& group : groups) {
    QORListValQORCell_var pieces;
    for (auto& edge : group) {
      const auto left = LeftOf(edge, body, factory, rest, journal);
      if (!left.Size()) return {};
      for (auto& piece : left) pieces.Append(piece);
    }
    const QORBody_var before = rest;
    if (before != body) journal.keep(before);
    rest = Dress<Maker>(factory, before, pieces, size, &journal, planeOfPiece);
  }
  return rest;
}

template <class Maker>
static QORBody_var Dress(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double size, QORZRKJournalList* given, const PlaneOfSource& planeOf) {
  if (!edges.Size()) RaiseInput("Nothing to round or to cut");
  RequireLength(size);
  ShapesOf(edges, OperandOf(body));  // refuses those of other bodies
  // What fails leaves no trace.
  const Tolerances usual(OperandOf(body).shape);
  auto restore = [&](const QORBody_var& result) { usual.Restore(result ? OperandOf(result).shape : TopoDS_Shape()); };
  auto attempt = [&](auto&& dress) {
    QORZRKJournalList journal;
    QORBody_var result;
    if (QORError* error = Guard([&] { result = dress(journal); })) Flush(error);
    restore(result);
    if (auto* wanted = JournalOr(given); result && wanted) wanted->InsertJournal(&journal);
    return result;
  };
  auto byWedges = [&](Combination combination, const WedgeSearch& find) {
    return attempt([&](auto& journal) {
      return Run([&] { return DressByWedges<Maker>(factory, body, edges, size, journal, planeOf, combination, find); });
    });
  };
  if (QORBody_var result = byWedges(Combination::Remove, FindNeededWedges)) return result;
  QORBody_var result;
  QORError* error = Guard([&] { result = DressBesideSeams<Maker>(factory, body, edges, size, given, planeOf); });
  restore(result);
  if (!error) return result;
  result = byWedges(Combination::Remove, FindWedges);
  if (!result) result = byWedges(Combination::Add, FindFeet);
  if (!result)
    result = attempt([&](auto& journal) { return DressGroups<Maker>(factory, body, edges, size, journal, planeOf); });
  if (!result) Raise(error);
  Flush(error);
  return result;
}

QORBody_var FilletEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                        double radius, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  return Dress<Rounding>(factory, body, edges, radius, journal, planeOf);
}

QORBody_var ChamferEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double length, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  return Dress<BRepFilletAPI_MakeChamfer>(factory, body, edges, length, journal, planeOf);
}
}  // namespace qor
